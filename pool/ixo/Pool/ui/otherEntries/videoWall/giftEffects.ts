import type { Item } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'

/** Indexes in the app's list of effects. */
const SPARKLE = 0
const BOUNCE = 2
const BOUNCE_EVERY = 100

type Running = { id: number; tag: number } | null

/** The effects of a gift button: a sparkle behind it, and its icon that jumps. */
export class GiftEffects {
  #sparkle: Running = null
  #bounce: Running = null
  #timer: Handle | null = null

  constructor(
    readonly appEnv: AppEnv,
    readonly button: Item,
  ) {}

  #start(effect: number, on: string, offset?: number[]): Running {
    const { effects } = this.appEnv
    const id = effects.addEffectOn(effect, this.button.requireItem(on), offset)
    return { id, tag: effects.getEffectTag(id) }
  }
  #end(running: Running) {
    if (running) this.appEnv.effects.endEffect(running.id, running.tag)
  }

  showEffect() {
    this.#sparkle ??= this.#start(SPARKLE, 'BtnBg')
  }
  hideEffect() {
    this.#end(this.#sparkle)
    this.#sparkle = null
  }
  /** Lets the icon jump again and again. The timer ends when the button is freed. */
  playJump() {
    this.stopJump()
    this.#bounce = this.#start(BOUNCE, 'BtnIcon', [0, -50, 0])
    this.#timer = this.appEnv.form.setFrameout(BOUNCE_EVERY, () => this.playJump(), this.button)
  }
  stopJump() {
    this.appEnv.form.clearTimeout(this.#timer)
    this.#end(this.#bounce)
    this.#timer = this.#bounce = null
  }
}
