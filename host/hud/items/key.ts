import { ItemFace, itemOf } from '../face.ts'
import { HudItem } from '../item.ts'
import type { Look } from '../look.ts'
import type { Flag, ItemDesc, Key } from '../types.ts'
import type { World } from '../world.ts'

class KeyFace extends ItemFace implements Key {
  getChecked(): 0 | 1 {
    return (itemOf(this) as KeyItem).checked ? 1 : 0
  }
  setChecked(on: Flag) {
    ;(itemOf(this) as KeyItem).check(!!on)
  }
}

const STATES = ['state_up', 'state_down', 'state_disabled', 'state_checked'] as const
/** Ticks below this difference count as arrived. */
const ARRIVED = 0.002

/** "key": a button. A missing look shows the up look. */
export class KeyItem extends HudItem {
  static override readonly Face = KeyFace
  static override readonly fields = new Set([
    ...[...HudItem.fields].filter(name => name !== 'obj'),
    ...STATES,
    ...'kind checked down_scale down_scale_speed audio_down audio_up'.split(' '),
  ])

  checked: boolean
  readonly #flips: boolean
  readonly #downScale: number
  readonly #downSpeed: number
  readonly #audioDown: string | undefined
  readonly #audioUp: string | undefined
  /** Up, down, disabled, checked. */
  readonly #states: (Look | null)[] = []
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
  override dress(desc: ItemDesc) {
    for (const state of STATES) {
      const look = desc[state] ? this.world.look(desc[state]) : null
      this.#states.push(look)
      if (!look) continue
      look.item = this
      look.hang()
    }
    this.setLook(this.#states[0])
    this.sized()
  }

  override looks() {
    return this.#states.filter(look => look !== null)
  }
  override ownLook() {
    return this.#states.find(look => look !== null) ?? null
  }
  override shownLook() {
    const [up, down, disabled, checked] = this.#states
    if (!this.enabled) return disabled ?? up
    if (this.#down) return down ?? up
    return (this.checked && checked) || up
  }
  protected override sized() {
    for (const look of this.#states) look?.place(0, 0, Math.abs(this.w), Math.abs(this.h))
  }

  check(on: boolean) {
    this.checked = on
    this.mark()
  }

  override get handles() {
    return true
  }
  override pressed(on: boolean) {
    if (on && this.#audioDown) this.world.ports.playSound(this.#audioDown)
    this.#down = on
    this.mark()
    if (this.#downScale !== 1) this.world.clock.start(this)
  }
  override clicked(_x: number, _y: number): number | null {
    if (this.#audioUp) this.world.ports.playSound(this.#audioUp)
    if (!this.#flips) return 0
    this.check(!this.checked)
    return this.checked ? 1 : 0
  }

  /** Shrinks while pressed, and back. */
  step() {
    const target = this.#down ? this.#downScale : 1
    const gap = target - this.squeeze
    if (Math.abs(gap) < ARRIVED) {
      this.squeeze = target
      this.world.clock.stop(this)
    } else this.squeeze += gap * this.#downSpeed
    this.posed()
  }
  override free() {
    this.world.clock.stop(this)
    super.free()
  }
}
