import type { ItemDesc } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import { onTap } from '../../css/layers.ts'
import { BESIDE_W, uiFormPage } from '../../forms/uiFormPage.ts'

/** Seconds until another code may be asked for. */
const COOL_DOWN = 60
const MAX_LENGTH = 40

/** A form with a phone number, the code that was sent to it, and a button that asks for one. */
export abstract class SmsForm extends uiFormPage {
  #timer: Handle = 0

  protected abstract sendCode(): void

  protected get phone() {
    return this.textOf('EdPhone').trim()
  }
  protected get code() {
    return this.textOf('EdCode').trim()
  }
  protected smsFields(): ItemDesc[] {
    const { uiBindingPhone: txt } = this.txt
    const beside = {
      css: this.css.stdBtnCancel([0, 0], 'BtnCode', BESIDE_W, txt.获取验证码),
      ...onTap(() => this.sendCode()),
    }
    return [
      this.field('EdPhone', txt.输入手机号, { kind: 'phone', limit: MAX_LENGTH }),
      this.field('EdCode', txt.输入验证码, { kind: 'code', limit: MAX_LENGTH, beside }),
    ]
  }

  /** Makes the code button count down, without taking taps meanwhile. 0 ends the countdown. */
  protected countDown(seconds = COOL_DOWN) {
    if (this.deadOut) return
    const { form } = this.appEnv
    const button = this.uiBox.findItemById('BtnCode')
    button?.setEnable(!seconds)
    button?.setText(seconds ? this.txt.time.m秒(seconds) : this.txt.uiBindingPhone.获取验证码)
    form.clearTimeout(this.#timer)
    if (seconds) this.#timer = form.setTimeout(1000, () => this.countDown(seconds - 1), this)
  }
}
