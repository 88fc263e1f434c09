/*
 * Draws a button from up to four drawables and picks one by whether it is enabled, pressed and
 * checked. `pressed` and `clicked` change that state, play sounds and mark the key dirty, so the
 * next picture shows the right drawable. A key with a `down_scale` also joins the clock, and
 * `step` moves its scale until it arrives and then leaves the clock again.
 */
import type { HudDrawable } from '../drawable.ts'
import { HudItem } from '../item.ts'
import { ItemApi, itemOf } from '../itemApi.ts'
import type { Flag, ItemDesc, Key } from '../types.ts'
import type { World } from '../world.ts'

class KeyApi extends ItemApi implements Key {
  getChecked(): 0 | 1 {
    return (itemOf(this) as KeyItem).checked ? 1 : 0
  }
  setChecked(on: Flag) {
    ;(itemOf(this) as KeyItem).check(!!on)
  }
}

/**
 * The order matters: `shownDrawable` takes the drawables apart by position, and the first is the
 * one set at creation.
 */
const STATES = ['state_up', 'state_down', 'state_disabled', 'state_checked'] as const
/** A scale this close to its target counts as arrived. */
const ARRIVED = 0.002

/** "key": a button. A missing drawable falls back to the up state's. */
export class KeyItem extends HudItem {
  static override readonly Api = KeyApi
  static override readonly fields = new Set([
    ...[...HudItem.fields].filter(name => name !== 'obj'),
    ...STATES,
    ...'kind checked down_scale down_scale_speed audio_down audio_up'.split(' '),
  ])

  checked: boolean
  readonly #flips: boolean
  readonly #downScale: number
  /**
   * The share of the remaining distance that each step covers, 0.5 by default.
   */
  readonly #downSpeed: number
  readonly #audioDown: string | undefined
  readonly #audioUp: string | undefined
  /** Drawables of the states up, down, disabled and checked. */
  readonly #states: (HudDrawable | null)[] = []
  #down = false

  constructor(world: World, desc: ItemDesc) {
    super(world, { ...desc, ui_event: desc.ui_event ?? 1 })
    this.checked = !!desc.checked
    this.#flips = desc.kind === 2
    this.#downScale = desc.down_scale ?? 1
    this.#downSpeed = desc.down_scale_speed ?? 0.5
    this.#audioDown = desc.audio_down
    this.#audioUp = desc.audio_up
  }
  /**
   * Fills a private field that exists only once `super()` has returned, so this must not run from
   * the constructor of a base class. A state without a description keeps a null, so that the
   * positions still match `STATES`.
   */
  override createDrawables(desc: ItemDesc) {
    for (const state of STATES) {
      const drawable = desc[state] ? this.world.createDrawable(desc[state]) : null
      this.#states.push(drawable)
      if (!drawable) continue
      drawable.item = this
      drawable.attach()
    }
    this.setDrawable(this.#states[0])
    this.sized()
  }

  override drawables() {
    return this.#states.filter(drawable => drawable !== null)
  }
  override ownDrawable() {
    return this.#states.find(drawable => drawable !== null) ?? null
  }
  /**
   * Disabled goes before pressed, and pressed before checked: a checked key shows its down
   * drawable while a finger is on it.
   */
  override shownDrawable() {
    const [up, down, disabled, checked] = this.#states
    if (!this.enabled) return disabled ?? up
    if (this.#down) return down ?? up
    return (this.checked && checked) || up
  }
  protected override sized() {
    for (const drawable of this.#states) drawable?.place(0, 0, Math.abs(this.w), Math.abs(this.h))
  }

  /**
   * Changes the state without a sound or a callback, for scripts as well as for `clicked`.
   */
  check(on: boolean) {
    this.checked = on
    this.markDirty()
  }

  override get handles() {
    return true
  }
  override pressed(on: boolean) {
    if (on && this.#audioDown) this.world.ports.playSound(this.#audioDown)
    this.#down = on
    this.markDirty()
    if (this.#downScale !== 1) this.world.clock.start(this)
  }
  /**
   * Returns the code that `OnClick` receives: 0 for a plain key, or the new checked state, 1 or 0,
   * for one of kind 2.
   */
  override clicked(_x: number, _y: number): number | null {
    if (this.#audioUp) this.world.ports.playSound(this.#audioUp)
    if (!this.#flips) return 0
    this.check(!this.checked)
    return this.checked ? 1 : 0
  }

  /** Animates the scale of the key, which shrinks while it is pressed. */
  step() {
    const target = this.#down ? this.#downScale : 1
    const gap = target - this.pressScale
    // Each step only covers a share of the gap, so the scale would come ever closer without
    // arriving; it is set to the target and the clock released. From 1 to 0.5 at speed 0.5 it goes
    // 0.75, 0.625 and so on.
    if (Math.abs(gap) < ARRIVED) {
      this.pressScale = target
      this.world.clock.stop(this)
    } else this.pressScale += gap * this.#downSpeed
    this.poseChanged()
  }
  override free() {
    this.world.clock.stop(this)
    super.free()
  }
}
