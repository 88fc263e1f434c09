import type { HudDrawable } from './drawable.ts'
import type { HudItem } from './item.ts'
import type { Pose } from './pose.ts'
import type { Animation, AnimationDesc, DrawableDesc, ItemDesc } from './types.ts'
import type { World } from './world.ts'

/**
 * An animation as its item sees it; scripts get the same object. `animation/index.ts` exports the table of them as
 * `animationKinds`.
 */
export interface ItemAnimation extends Animation {
  /** Fades: `item.fadeIn` and `item.fadeOut` are those of its first one. */
  readonly fades?: boolean
  /** The item that carries it; the item sets it. Scripts add their own members to animations. */
  attachedItem: HudItem | null
  /** Adds its part to the drawn pose. Call `item.poseChanged()` whenever that part has changed. */
  addTo(pose: Pose): void
  /** Taken off its item: it ends without a report. */
  detached(): void
  /** A script has shown or hidden the item. */
  displaySet?(on: boolean): void
}

/** Content that scrolls with a finger. Distances are in the item's own units. */
export interface Scrollable {
  /** True: to the right; false: downwards. */
  readonly horizontal: boolean
  /** Whether it would move at all, so that a touch on free area hits it. */
  canScroll(): boolean
  /** Finger down anywhere inside: stops the coasting. */
  grab(): void
  /** The finger has moved by this distance since the last call. */
  by(tween: number): void
  /** Finger up, with its speed in units a tick: coasts, springs back, snaps. */
  endGesture(speed: number): void
}

interface ItemKind {
  new (world: World, desc: ItemDesc): HudItem
  /** Fields of its descriptions that the host reads. */
  readonly fields: ReadonlySet<string>
}
type AnimationKind = (world: World, desc: AnimationDesc) => ItemAnimation
type DrawableKind = new (world: World, desc: DrawableDesc) => HudDrawable

/** An animation of a picture's UV rectangle, [u, v, w, h]; without `from` it starts at the current one. */
export interface UvTween {
  from?: readonly number[]
  to: readonly number[]
  curve: number
  time: number
  count: number
  every: number
}

/** What descriptions may name as `type`. */
export interface TypeRegistry {
  items: Readonly<Record<string, ItemKind>>
  animations: Readonly<Record<string, AnimationKind>>
  drawables: Readonly<Record<string, DrawableKind>>
  /** Starts it on the drawable's item, by `getTexUVWH` and `setTexUVWH`, and returns the animation. */
  animateUv(drawable: HudDrawable, tween: UvTween): Animation
}
