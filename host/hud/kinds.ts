import type { HudItem } from './item.ts'
import type { Look } from './look.ts'
import type { Pose } from './pose.ts'
import type { Animation, AnimationDesc, DrawableDesc, ItemDesc } from './types.ts'
import type { World } from './world.ts'

/**
 * An animation as its item sees it; scripts get the same object. `motion/index.ts` exports the table of them as
 * `motionKinds`.
 */
export interface Motion extends Animation {
  /** Fades: `item.fadeIn` and `item.fadeOut` are those of its first one. */
  readonly fades?: boolean
  /** The item that carries it; the item sets it. Scripts hang members of their own on animations. */
  carrier: HudItem | null
  /** Adds its part to the drawn pose. Call `item.posed()` whenever that part has changed. */
  addTo(pose: Pose): void
  /** Taken off its item: it ends without a report. */
  detached(): void
  /** A script has shown or hidden the item. */
  displaySet?(on: boolean): void
}

/** Content that follows a finger. Ways are in the item's own units. */
export interface Slide {
  /** True: to the right; false: downwards. */
  readonly across: boolean
  /** Whether it would move at all, so that a touch on free area hits it. */
  canSlide(): boolean
  /** Finger down anywhere inside: stops a glide. */
  grab(): void
  /** The finger has moved by this way since the last call. */
  by(way: number): void
  /** Finger up, with its speed in units a tick: glides, springs back, snaps. */
  letGo(speed: number): void
}

interface ItemKind {
  new (world: World, desc: ItemDesc): HudItem
  /** Fields of its descriptions that the host reads. */
  readonly fields: ReadonlySet<string>
}
type MotionKind = (world: World, desc: AnimationDesc) => Motion
type LookKind = new (world: World, desc: DrawableDesc) => Look

/** A run of a picture's window: from the present one when `from` is missing, which is [u, v, w, h] as `to` is. */
export interface WindowWay {
  from?: readonly number[]
  to: readonly number[]
  curve: number
  time: number
  count: number
  every: number
}

/** What descriptions may name as `type`. */
export interface Kinds {
  items: Readonly<Record<string, ItemKind>>
  motions: Readonly<Record<string, MotionKind>>
  looks: Readonly<Record<string, LookKind>>
  /** Starts it on the look's item, by `getTexUVWH` and `setTexUVWH`, and returns the animation. */
  slideWindow(look: Look, way: WindowWay): Animation
}
