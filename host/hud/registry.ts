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
  /** True for fades. `item.fadeIn` and `item.fadeOut` run the item's first one. */
  readonly fades?: boolean
  /** The item to which the animation is attached; the item sets it. */
  attachedItem: HudItem | null
  /** Adds the animation's part to the drawn pose. Call `item.poseChanged()` whenever that part has changed. */
  addTo(pose: Pose): void
  /** Called when the animation is removed from its item: it ends without its callback. */
  detached(): void
  /** Called when a script has shown or hidden the item. */
  displaySet?(on: boolean): void
}

/** Content that scrolls with a finger. Distances are in the item's own units. */
export interface Scrollable {
  /** True for content that scrolls sideways, false for up and down. */
  readonly horizontal: boolean
  /** Whether the content can scroll at all, so that a touch on its free area hits it. */
  canScroll(): boolean
  /** Called when a finger goes down anywhere inside: stops the coasting. */
  grab(): void
  /** Called when the finger has moved by this distance since the last call. */
  by(tween: number): void
  /** Called when the finger lifts, with its speed in units a tick: the content coasts, springs back or snaps. */
  endGesture(speed: number): void
}

interface ItemKind {
  new (world: World, desc: ItemDesc): HudItem
  /** Fields that the host reads in descriptions of this type. */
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
  /** Starts a UV animation on the drawable's item, by `getTexUVWH` and `setTexUVWH`, and returns it. */
  animateUv(drawable: HudDrawable, tween: UvTween): Animation
}
