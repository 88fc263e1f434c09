/*
 * Keeps an item at the place of a target, which is another item or a 3D object seen through a
 * camera. `startAni` sets the target and puts the link on the clock; `step` then closes a share of
 * the remaining distance in each tick. The target's page position is converted to the coordinates
 * of the item's parent, shifted by the offset and limited before it is used. A 3D target has no
 * effect until `setCamera` was called.
 */
import type { HudItem } from '../item.ts'
import { ItemApi, itemOf } from '../itemApi.ts'
import { apply, applyInverse, type Pose } from '../pose.ts'
import type { AnimationDesc, Item, SceneCamera, Vec } from '../types.ts'
import type { World } from '../world.ts'
import { BaseAnimation } from './base.ts'

/** The part of a 3D scene object that links need. */
interface Placed {
  getPos(out?: number[]): readonly number[]
}

/** "link": the item follows another one, or the point where a 3D object stands on the page. */
export class Link extends BaseAnimation {
  #target: HudItem | Placed | null = null
  #offset: Vec = [0, 0]
  #camera: SceneCamera | null = null
  #cameraW = 0
  #cameraH = 0
  #cameraOffset: Vec = [0, 0]
  #spring: number
  #min: Vec | null = null
  #max: Vec | null = null
  #started = false
  #hidden = false

  constructor(world: World, desc: AnimationDesc) {
    super(world, desc)
    this.#spring = desc.spring ?? 1
  }

  override startAni(target: unknown, offset?: unknown) {
    if (!target || typeof target !== 'object') return
    this.#target = target instanceof ItemApi ? itemOf(target as Item) : (target as Placed)
    this.#offset = offset ? [...(offset as Vec)] : [0, 0]
    this.world.clock.start(this)
    // The first start jumps to the target at once. Later ones, also after `stop`, pass 0:
    // visibility is updated, but the item stays put and glides from there.
    this.#follow(this.#started ? 0 : 1)
    this.#started = true
  }
  override stop() {
    this.world.clock.stop(this)
    this.#target = null
    this.#hide(false)
  }
  override setCamera(camera: SceneCamera | null, w = this.world.pageW, h = this.world.pageH, offset?: Vec) {
    this.#camera = camera
    this.#cameraW = w
    this.#cameraH = h
    this.#cameraOffset = offset ? [...offset] : [0, 0]
  }
  override setSpring(share: number) {
    this.#spring = share
  }
  override setMinPos(pos: Vec) {
    this.#min = pos && [...pos]
  }
  override setMaxPos(pos: Vec) {
    this.#max = pos && [...pos]
  }

  override step() {
    this.#follow(this.#spring)
    // Moves this link behind all other animations, so that it sees where they have put their items in this tick.
    this.world.clock.start(this)
  }
  protected override show(): undefined {}

  #follow(share: number) {
    const { attachedItem: item } = this
    const target = this.#target
    if (!item || !target) return
    // Tells the two kinds of target apart, as script objects in a scene have no `pageMatrix`.
    const isItem = 'pageMatrix' in target
    this.#hide(isItem && !displayed(target))
    // The item has been hidden by now if the freed target has no parent; its position stays as it
    // was.
    if (isItem && target.freed) return
    const point = isItem ? apply(target.pageMatrix(), 0, 0) : this.#project(target)
    const at = point && item.parent ? applyInverse(item.parent.pageMatrix(), ...point) : point
    if (!at) return
    const to = [0, 1].map(i => {
      const aim = at[i] + (this.#offset[i] ?? 0)
      // The upper limit is applied last, so it wins if the two contradict each other. An aim of
      // 120 with limits 0 and 100 gives 100.
      return Math.min(this.#max?.[i] ?? aim, Math.max(this.#min?.[i] ?? aim, aim))
    })
    // With a spring of 0.25 and 100 units to go, the first tick moves 25 and the next 18.75, so
    // the item slows down as it gets near.
    item.setPos([item.x + (to[0] - item.x) * share, item.y + (to[1] - item.y) * share])
  }
  #project(thing: Placed): [number, number] | null {
    if (!this.#camera) return null
    // `space2Screen` writes its result into the array it gets, so it works on a copy of the
    // object's position.
    const point = [...thing.getPos()]
    this.#camera.space2Screen(point)
    return [
      point[0] * this.#cameraW + (this.#cameraOffset[0] ?? 0),
      point[1] * this.#cameraH + (this.#cameraOffset[1] ?? 0),
    ]
  }

  #hide(on: boolean) {
    if (on === this.#hidden) return
    this.#hidden = on
    this.attachedItem?.poseChanged()
  }
  override addTo(pose: Pose) {
    if (this.#hidden) pose.hidden = true
  }
}

/**
 * True if the item and its ancestors are all visible. An item without a parent counts as not
 * displayed.
 */
function displayed(target: HudItem) {
  if (!target.parent) return false
  for (let item: HudItem | null = target; item; item = item.parent) if (!item.visible) return false
  return true
}
