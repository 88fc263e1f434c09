import type { Motion } from './kinds.ts'
import { combine, type Mutable, Pose, placeMatrix } from './pose.ts'
import type { Color, ItemDesc, Matrix } from './types.ts'

/** Where an item stands in its parent, and where its animations have it drawn. */
export abstract class Posed {
  abstract readonly parent: Posed | null
  readonly motions: Motion[] = []

  /** Own pose. Scale and rotation work about the anchor point. */
  x = 0
  y = 0
  sx = 1
  sy = 1
  rot: number
  alpha: number
  /** Where a list has put it, added to its place. */
  slotX = 0
  slotY = 0
  /** Scale about its middle, of pressed keys and raised rows. */
  squeeze = 1
  /** Size before scale; below 0 it is drawn mirrored. */
  w = 0
  h = 0
  readonly anchorH: number
  readonly anchorV: number
  readonly mirrorX: boolean
  readonly mirrorY: boolean
  #pose = new Pose()
  #matrix: Mutable = [1, 0, 0, 1, 0, 0]
  #posed = true

  constructor(desc: ItemDesc) {
    this.rot = desc.rot ?? 0
    this.alpha = desc.alpha ?? 1
    this.anchorH = desc.anchor_h ?? 0
    this.anchorV = desc.anchor_v ?? 0
    this.mirrorX = !!desc.mirror_x
    this.mirrorY = !!desc.mirror_y
  }

  /** Something that the picture shows has changed here. */
  abstract mark(): void

  /** The drawn pose has changed: own numbers, or what an animation adds. */
  posed() {
    this.#posed = true
    this.mark()
  }

  #settlePose() {
    if (!this.#posed) return
    this.#posed = false
    const pose = this.#pose
    pose.reset()
    for (const motion of this.motions) motion.addTo(pose)
    placeMatrix(this.#matrix, this, pose)
  }

  /** From points counted from this item's anchor point to such points of the parent. Read it, don't keep it. */
  get matrix(): Matrix {
    this.#settlePose()
    return this.#matrix
  }
  /** From points counted from the anchor point to the page. */
  pageMatrix(): Mutable {
    const out: Mutable = [...this.matrix]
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
  /** An animation keeps it out of sight. */
  protected get hidden() {
    this.#settlePose()
    return this.#pose.hidden
  }
  get drawnAlpha() {
    this.#settlePose()
    return this.alpha * this.#pose.alpha
  }
  get tint(): Color | null {
    this.#settlePose()
    return this.#pose.tint
  }
}
