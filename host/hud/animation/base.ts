import type { Steppable } from '../clock.ts'
import type { HudItem } from '../item.ts'
import type { Pose } from '../pose.ts'
import type { ItemAnimation } from '../registry.ts'
import type { AnimationDesc, Color, Item, SceneCamera, Vec } from '../types.ts'
import type { World } from '../world.ts'
import { share } from './curves.ts'

const OWN_TIME = 10

/** Fields of descriptions that the host reads; all others become members of the animation. */
const fields = new Set(
  (
    'type id play_mode ani_time ani_mode ani_spring ani_gap pos_mode fade_pos fade_scale fade_alpha tgt_pos ' +
    'tgt_scale tgt_alpha mode value color speed play spring bc_speed bc_start_speed bc_acc_speed bc_speed_lose ' +
    'bc_count'
  ).split(' '),
)

/**
 * Base of all animations: timing, delays and repeats. Subclasses say what moves.
 * One started in tick n shows its first step in n + 1, and ends and calls back in n + time.
 */
export abstract class BaseAnimation implements ItemAnimation, Steppable {
  readonly type: string
  readonly id?: string
  attachedItem: HudItem | null = null
  declare OnAniDone?: () => void
  declare OnFadeDone?: (show: 0 | 1) => void
  protected readonly ownTime: number

  #running = false
  /** Tick of the last start. `#from` is the tick from which the current run counts. */
  #called = -1
  #from = 0
  #time = 0
  #curve: number | undefined
  #begun = false
  /** True during the pause before the first run. */
  #waiting = false
  #pause = 0
  #repeats = 0
  #every = 0
  /** Tick in which `setRepeat` was called; -1 when its repeats are for the next start. */
  #repeatsSet = 0
  /** True during the pause between two runs. */
  #resting = false
  /** Goes up with each start and stop, so that a queued end callback can tell it is stale. */
  #stops = 0

  constructor(
    readonly world: World,
    desc: AnimationDesc,
  ) {
    this.type = desc.type
    this.id = desc.id
    this.ownTime = desc.ani_time ?? OWN_TIME
    const own = this as unknown as Record<string, unknown>
    for (const name in desc) if (!fields.has(name)) own[name] = desc[name as keyof AnimationDesc]
  }

  /** Keeps animations out of JSON. */
  toJSON() {}

  get owner(): Item | null {
    return this.attachedItem?.api ?? null
  }

  // --------------------------------------------------------------------------------------- for subclasses

  /** Called when the first run begins to move, so that a subclass can remember from where. */
  protected begins() {}
  /** Shows the animation at this progress, 0 to 1. True when it has arrived before its time. */
  protected abstract show(share: number, tick: number): boolean | undefined
  /** Called at the end of the last run. Returns the callback that tells the script. */
  protected ended(): () => void {
    return () => this.world.call(this, 'OnAniDone')
  }
  addTo(_pose: Pose) {}

  /** Starts a run that takes `time` ticks, by default `ownTime`. When both are 0, it jumps to its end. */
  protected startRun(time: number | undefined, curve: number | undefined) {
    const now = this.world.clock.tick
    this.#stops++
    this.#called = now
    this.#from = now + this.#pause
    this.#pause = 0
    this.#waiting = this.#from > now
    this.#time = time && time > 0 ? time : this.ownTime
    this.#curve = curve
    this.#begun = this.#resting = false
    if (this.#repeatsSet !== -1 && this.#repeatsSet !== now) this.#repeats = 0
    if (this.#repeatsSet === -1) this.#repeatsSet = now
    this.#running = true
    this.world.clock.start(this)
    if (this.#time === 0 && this.#from === now) this.#show(0)
  }
  /** Stops the animation where it is, without its end callback. */
  protected halt() {
    this.#stops++
    this.#running = this.#resting = this.#waiting = false
    this.world.clock.stop(this)
  }
  protected get running() {
    return this.#running
  }
  protected get waiting() {
    return this.#waiting
  }

  #show(tick: number) {
    this.#waiting = false
    if (!this.#begun) {
      this.#begun = true
      this.begins()
    }
    return this.show(share(this.#curve, tick, this.#time), tick)
  }

  step() {
    const now = this.world.clock.tick
    const tick = now - this.#from
    if (tick < 0) return
    this.#resting = false
    const early = this.#show(tick)
    if (!early && tick < Math.max(this.#time, 1)) return
    if (this.#repeats === 0) {
      this.#finish()
      return
    }
    if (this.#repeats > 0) this.#repeats--
    this.#from = Math.max(this.#from + this.#every, now)
    this.#resting = this.#from > now
  }

  #finish() {
    this.#running = this.#resting = false
    this.world.clock.stop(this)
    const tell = this.ended()
    const stops = this.#stops
    this.world.clock.report(this.attachedItem?.api ?? null, `end of ${this.id || this.type}`, () => {
      // The end is still reported after a new start, but not after a stop.
      if (this.#stops === stops || this.#running) tell()
    })
  }

  // ---------------------------------------------------------------------------------------- for scripts

  setPause(ticks: number) {
    const now = this.world.clock.tick
    if (!this.#running || this.#called !== now) {
      this.#pause = Math.max(0, ticks)
      return
    }
    if (this.#begun) this.show(0, 0)
    this.#begun = false
    this.#from = now + Math.max(0, ticks)
    this.#waiting = this.#from > now
    this.attachedItem?.poseChanged()
  }
  setRepeat(count: number, every: number) {
    // The current run counts as the first one.
    this.#repeats = count > 0 ? count - 1 : count
    this.#every = every
    this.#repeatsSet = this.#running ? this.world.clock.tick : -1
    if (this.#repeats === 0 && this.#resting) this.#finish()
  }
  stop() {
    this.halt()
  }
  /** Animations are garbage-collected, so reference counting does nothing. */
  hold() {}
  release() {}
  alloc() {}

  detached() {
    this.stop()
  }

  // Operations of other kinds do nothing.
  fadeIn(_time?: number, _curve?: number) {}
  fadeOut(_time?: number, _curve?: number) {}
  playFadeIn() {}
  playFadeOut() {}
  setFadeInPos(_pos: Vec) {}
  setFadeOutPos(_pos: Vec) {}
  setFadePos(_offset: Vec) {}
  isFading(): 0 | 1 | 2 {
    return 0
  }
  startAniEx(
    _target: Vec | null | undefined,
    _scale: number | Vec,
    _alpha: number,
    _time?: number,
    _curve?: number,
  ) {}
  setAniSpring(_spring: number) {}
  startPlay() {}
  setAniTgtPos(_pos: Vec) {}
  startAni(_kindOrTarget: unknown, _value?: unknown, _ticks?: unknown) {}
  setCurValue(_value: Vec) {}
  getCurValue(): number[] {
    return []
  }
  setFilter(_filter: number | string) {}
  setMinLimit(_channel: 0, _value: Vec) {}
  setMaxLimit(_channel: 0, _value: Vec) {}
  startFlash(_color: Color) {}
  setCamera(_camera: SceneCamera | null, _w?: number, _h?: number, _offset?: Vec) {}
  setSpring(_share: number) {}
  setMinPos(_pos: Vec) {}
  setMaxPos(_pos: Vec) {}
  startSize(_w: number, _h: number, _time: number, _curve?: number) {}
}

export const between = (from: number, to: number, part: number) => from + (to - from) * part

/** Reads a scale, which is one number or one for each axis. */
export const axes = (scale: number | Vec): [number, number] =>
  typeof scale === 'number' ? [scale, scale] : [scale[0] ?? 1, scale[1] ?? 1]
