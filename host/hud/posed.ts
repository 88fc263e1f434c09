import { combine, type MutableMatrix, Pose, placeMatrix } from './pose.ts'
import type { ItemAnimation } from './registry.ts'
import type { Color, ItemDesc, Matrix } from './types.ts'

/** Where an item stands in its parent, and where its animations have it drawn. */
export abstract class Posed {
  abstract readonly parent: Posed | null
  readonly animations: ItemAnimation[] = []

  /** The item's own pose, without animations. Scale and rotation work about the anchor point. */
  x = 0
  y = 0
  sx = 1
  sy = 1
  rot: number
  alpha: number
  /** Offset that a list gives to its rows, added to `x` and `y`. */
  slotX = 0
  slotY = 0
  /** Scale of pressed keys and raised rows, about the item's middle. */
  pressScale = 1
  /** Size before scaling. An item with a negative size is drawn mirrored. */
  w = 0
  h = 0
  readonly anchorH: number
  readonly anchorV: number
  readonly mirrorX: boolean
  readonly mirrorY: boolean
  #pose = new Pose()
  #matrix: MutableMatrix = [1, 0, 0, 1, 0, 0]
  #poseDirty = true

  constructor(desc: ItemDesc) {
    this.rot = desc.rot ?? 0
    this.alpha = desc.alpha ?? 1
    this.anchorH = desc.anchor_h ?? 0
    this.anchorV = desc.anchor_v ?? 0
    this.mirrorX = !!desc.mirror_x
    this.mirrorY = !!desc.mirror_y
  }

  /** Has the item drawn again. */
  abstract markDirty(): void

  /** Call this after a change of the item's own pose, or of what an animation adds to it. */
  poseChanged() {
    this.#poseDirty = true
    this.markDirty()
  }

  #updatePose() {
    if (!this.#poseDirty) return
    this.#poseDirty = false
    const pose = this.#pose
    pose.reset()
    for (const animation of this.animations) animation.addTo(pose)
    placeMatrix(this.#matrix, this, pose)
  }

  /** Matrix from this item's anchor point to that of its parent. Read it at once: the list is used again. */
  get matrix(): Matrix {
    this.#updatePose()
    return this.#matrix
  }
  /** Matrix from the item's anchor point to the page. */
  pageMatrix(): MutableMatrix {
    const out: MutableMatrix = [...this.matrix]
    for (let item = this.parent; item; item = item.parent) combine(out, item.matrix, out)
    return out
  }
  /** Left and top edge, seen from the anchor point. */
  get left() {
    return (-this.anchorH / 2) * Math.abs(this.w)
  }
  get top() {
    return (-this.anchorV / 2) * Math.abs(this.h)
  }
  /** Whether an animation hides the item. */
  protected get hidden() {
    this.#updatePose()
    return this.#pose.hidden
  }
  get drawnAlpha() {
    this.#updatePose()
    return this.alpha * this.#pose.alpha
  }
  get tint(): Color | null {
    this.#updatePose()
    return this.#pose.tint
  }
}
