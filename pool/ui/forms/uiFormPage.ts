import type { Edit, Item, ItemDesc } from '#host/hud/types.ts'
import { MID, onTap } from '../css/layers.ts'
import { GOLD, ROUND_FONT, UI } from '../css/style.ts'
import { uiPadUIPage } from '../frames/uiPadUIPage.ts'
import { NOTE, textBlock, textLine } from '../lists/rowParts.ts'
import { FIELD_TEXT, fieldFrame, LENGTH_W, lengthText, usedLength } from './fieldLook.ts'

/** Settings for each kind of text: the on-screen keyboard, and what the browser offers to fill in. */
const KINDS = {
  text: {},
  search: { return_key_type: 4 },
  account: { autocomplete: 'username' },
  password: { password: 1, autocomplete: 'current-password' },
  newPassword: { password: 1, autocomplete: 'new-password' },
  phone: { input_mode: 'tel', autocomplete: 'tel' },
  code: { input_mode: 'numeric', autocomplete: 'one-time-code' },
} as const

interface FieldOptions {
  kind?: keyof typeof KINDS
  text?: string
  /** Longest text, in UTF-16 units. */
  limit?: number
  /** True shows how much of the limit is used. */
  counts?: boolean
  /** True adds a button that clears the field. */
  clears?: boolean
  /** A button at the right of the field, `BESIDE_W` wide. */
  beside?: ItemDesc
}

/** Space between a form and each side of the page. */
const MARGIN = 40
const FIELD_H = 96
const ROW_H = 120
export const BESIDE_W = 240
/** Space that stays free between the field in use and the keyboard. */
const CLEARANCE = 50

/**
 * A screen with fields and one main button. Tab and Enter lead from field to field, Enter in the last one submits, and
 * the field in use stays above the on-screen keyboard.
 */
export abstract class uiFormPage<V extends object = object> extends uiPadUIPage<V> {
  /** Ids of the fields, from top to bottom. */
  readonly #fields: string[] = []
  /** Limits of the fields that show their length. */
  readonly #limits = new Map<string, number>()
  #submitId = ''

  protected abstract submit(): void
  /** Whether the form can be submitted. If not, the main button is disabled. */
  protected canSubmit() {
    return true
  }
  /** Called after each change by typing. */
  protected edited() {}

  protected override _OnUICreated() {
    this.#changed()
  }
  override _OnFrmHide() {
    this.#endTyping()
  }

  protected edit(id: string) {
    return this.uiBox.requireItem<Edit>(id)
  }
  protected textOf(id: string) {
    return this.edit(id).getText()
  }
  protected setText(id: string, text: string) {
    this.edit(id).setText(text)
    this.#changed()
  }
  /** Ends the typing and submits, if the form allows it. */
  protected trySubmit() {
    if (!this.canSubmit()) return
    this.#endTyping()
    this.submit()
  }

  // -------------------------------------------------------------------------------------------------- rows

  protected field(id: string, hint: string, options: FieldOptions = {}): ItemDesc {
    const { kind = 'text', text = '', limit, counts, clears, beside } = options
    const isCounted = counts && limit !== undefined
    if (isCounted) this.#limits.set(id, limit)
    const index = this.#fields.push(id) - 1
    const w = this.css.scrW - 2 * MARGIN - (beside ? BESIDE_W + 10 : 0)
    const light = (on: boolean) => this.uiBox.requireItem(`${id}Focus`).setDisplay(on)
    const edit: ItemDesc = {
      type: 'edit',
      id,
      pos: [28, 0],
      w: w - (isCounted ? LENGTH_W + 56 : clears ? 110 : 56),
      h: FIELD_H,
      text,
      hint,
      limit,
      ...FIELD_TEXT,
      align_v: 1,
      ...KINDS[kind],
      OnEdit: () => {
        this.#changed()
        this.edited()
      },
      OnEditStart: () => light(true),
      OnEditEnd: () => this.deadOut || light(false),
      OnEditUpdate: () => this.#focus(index + 1) || this.trySubmit(),
      OnEditTab: step => this.#focus(index + step),
      OnShowKeyBoard: height => this.#keepAbove(id, height),
      OnKeyBoardSize: height => this.#keepAbove(id, height),
      OnHideKeyBoard: () => this.deadOut || this.listBox.setBottomSpace(this.footSpace, 10),
    }
    const clear: ItemDesc = {
      type: 'key',
      id: `${id}Clear`,
      pos: [w - 46, FIELD_H / 2],
      w: 80,
      h: FIELD_H,
      ...MID,
      children: [
        { type: 'icon', w: 48, h: 48, ...MID, obj: { type: 'image', spl: UI, image: 'ui_ebtn_clear' } },
      ],
      ...onTap(() => this.setText(id, '')),
    }
    const parts: ItemDesc[] = [
      fieldFrame(w, FIELD_H),
      { ...fieldFrame(w, FIELD_H, 3, 1), id: `${id}Focus`, display: 0 },
      edit,
      ...(clears ? [clear] : []),
      ...(isCounted ? [lengthText(`${id}Length`, [w - 24, FIELD_H / 2], text, limit)] : []),
    ]
    return {
      w: 'FW',
      h: ROW_H,
      children: [
        { pos: [MARGIN, (ROW_H - FIELD_H) / 2], w, h: FIELD_H, children: parts },
        ...(beside ? [{ css: beside, pos: [`FW-${MARGIN + BESIDE_W / 2}`, ROW_H / 2] }] : []),
      ],
    }
  }
  protected submitButton(id: string, text: string): ItemDesc {
    this.#submitId = id
    return this.button(id, text, () => this.trySubmit())
  }
  protected button(id: string, text: string, tap: () => void, look: 'main' | 'plain' = 'main'): ItemDesc {
    const { css } = this
    const args = [['FW/2', 'FH/2'], id, css.scrW - 2 * MARGIN + 10, text] as const
    const button = look === 'main' ? css.stdBtnSure(...args) : css.stdBtnCancel(...args)
    return { id: `${id}Row`, w: 'FW', h: ROW_H, children: [{ css: button, ...onTap(tap) }] }
  }
  protected link(id: string, text: string, tap: () => void): ItemDesc {
    const obj = {
      type: 'text',
      text,
      color: GOLD,
      font_size: 30,
      style: 'u',
      align_h: 1,
      align_v: 1,
    } as const
    const key = {
      type: 'key',
      id,
      pos: ['FW/2', 'FH/2'],
      w: 360,
      h: 90,
      ...MID,
      down_scale: 0.95,
      state_up: obj,
    }
    return { w: 'FW', h: 100, children: [{ ...key, ...onTap(tap) }] }
  }
  protected heading(text: string, id = ''): ItemDesc {
    const style = { size: 40, font: ROUND_FONT, align: 1, shrink: true } as const
    return { w: 'FW', h: 100, children: [textLine(id, [MARGIN, 50], `FW-${2 * MARGIN}`, text, style)] }
  }
  /** A row of small print, as high as the text needs. */
  protected note(text: string, align: 0 | 1 = 0): ItemDesc {
    const w = this.css.scrW - 2 * MARGIN - 20
    // The measured height lacks the space between the lines.
    const h = Math.ceil(this.appEnv.getTextSize(text, NOTE.size, 1, w).h * 1.4)
    return {
      w: 'FW',
      h: h + 24,
      children: [textBlock('', [MARGIN + 10, 20], w, h, text, { ...NOTE, align })],
    }
  }
  /** A large sprite above a form or a message. */
  protected emblem(spl: string, image: string): ItemDesc {
    const picture: ItemDesc = {
      type: 'icon',
      pos: ['FW/2', 130],
      w: 160,
      h: 160,
      ...MID,
      obj: { type: 'image', spl, image },
    }
    return { w: 'FW', h: 240, children: [picture] }
  }

  // ------------------------------------------------------------------------------------------------ typing

  #changed() {
    for (const [id, limit] of this.#limits)
      this.uiBox.requireItem(`${id}Length`).setText(usedLength(this.textOf(id), limit))
    if (this.#submitId) this.uiBox.findItemById(this.#submitId)?.setEnable(this.canSubmit())
  }
  /** Begins typing in the field at this index. Returns false when there is no such field. */
  #focus(index: number) {
    const id = this.#fields[index]
    if (id) this.edit(id).startEdit(0, 1)
    return !!id
  }
  #endTyping() {
    for (const id of this.#fields) this.uiBox.findItemById<Edit>(id)?.endEdit()
  }
  #keepAbove(id: string, keyboardH: number) {
    const { listBox } = this
    const field: Item = this.edit(id)
    listBox.setBottomSpace(this.footSpace + keyboardH, 0)
    const [, bottom = 0] = field.local2Scr([0, FIELD_H])
    const covered = bottom + CLEARANCE - (this.css.scrH - keyboardH)
    if (covered > 0) listBox.setShowPos(listBox.pos - covered, 0)
  }
}
