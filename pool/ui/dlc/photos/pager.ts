import type { DragBox, Item } from '#host/hud/types.ts'
import { PictureFrame } from './pictureFrame.ts'

export interface Paging {
  /** Space between two pictures. */
  gap: number
  /** Speed above which a drag turns the page, however short it was, in units a tick. */
  flick: number
  /** Largest zoom at which a picture comes to rest; `maxPinch` is the most that fingers can reach. */
  maxScale: number
  maxPinch: number
}
interface Pictures {
  count: number
  addresses(index: number): readonly [picture: string, thumbnail: string]
  /** Called when the pager has come to rest on this picture. */
  shown(index: number): void
}

const NO_LIMIT = 100_000
const ZOOM_PER_NOTCH = 1.25
const clamp = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value))

/** Pages through any number of pictures with three frames, and zooms the middle one. */
export class Pager {
  /** Index of the current picture; -1 until the first one is set. */
  curPicIdx = -1
  /** The frames of the left, the current and the right picture. */
  picFrames: readonly [PictureFrame, PictureFrame, PictureFrame]
  /** While the frames move: the step from the current picture to the next one. Null at rest. */
  #step: -1 | 0 | 1 | null = null
  #pinched = false
  readonly #box: DragBox
  readonly #w: number
  readonly #h: number

  constructor(
    parent: Item,
    readonly paging: Paging,
    readonly pictures: Pictures,
  ) {
    this.#w = parent.getW()
    this.#h = parent.getH()
    this.#box = parent.appendNewChild<DragBox>({
      type: 'dragbox',
      w: 'FW',
      h: 'FH',
      drag_gap_x: 20,
      drag_gap_y: 20,
      limit_spring: 0.3,
      min_scale: 1,
      max_scale: paging.maxPinch,
      allow_pinch: 1,
      ui_event: 0,
      OnDragStart: () => this.onDragStart(),
      OnDraging: () => this.#placeNeighbours(),
      OnPinchStart: () => this.onPinchStart(),
      OnDragEnd: () => this.onDragEnd(),
      OnWheel: (x, y, notches) => this.onWheel(x, y, notches),
    })
    const frame = () => new PictureFrame(parent, [this.#w, this.#h], moved => this.onMovAniDone(moved))
    this.picFrames = [frame(), frame(), frame()]
  }

  get current() {
    return this.picFrames[1]
  }
  get isMoving() {
    return this.#step !== null
  }
  #has(step: number) {
    const index = this.curPicIdx + step
    return index >= 0 && index < this.pictures.count
  }

  setPicIdx(index: number) {
    if (index < 0 || index >= this.pictures.count) return
    this.curPicIdx = index
    for (const step of [0, 1, -1] as const) {
      const frame = this.picFrames[step + 1]
      if (this.#has(step)) frame?.setPic(...this.pictures.addresses(index + step))
    }
    this.current.item.setDisplay(1)
    this.#placeNeighbours()
    this.#box.setDragObj(this.current.item)
    this.#box.setUIEvent(1)
    this.pictures.shown(index)
  }
  #placeNeighbours() {
    const [left, current, right] = this.picFrames
    const { x, w } = current.pose
    left.put(x - this.#w - this.paging.gap)
    right.put(x + w + this.paging.gap)
    left.item.setDisplay(this.#has(-1) && !this.#pinched)
    right.item.setDisplay(this.#has(1) && !this.#pinched)
  }

  onDragStart() {
    const box = this.#box
    const { w, h } = this.current.pose
    box.setMaxObjX(this.#has(-1) ? NO_LIMIT : w)
    box.setMinObjX(this.#has(1) ? -NO_LIMIT : this.#w - w)
    box.setMinObjY(this.#h - h)
    box.setMaxObjY(h)
    box.setFactorYY(h > this.#h ? 1 : 0)
  }
  onPinchStart() {
    const box = this.#box
    this.#pinched = true
    this.#placeNeighbours()
    // The drag's limits are for the size before the pinch.
    box.setMinObjX(-NO_LIMIT)
    box.setMaxObjX(NO_LIMIT)
    box.setMinObjY(-NO_LIMIT)
    box.setMaxObjY(NO_LIMIT)
    box.setFactorYY(1)
  }
  onDragEnd() {
    const [left, current, right] = this.picFrames
    const { gap } = this.paging
    const step = this.#chooseStep()
    this.#step = step
    this.#pinched = false
    this.#box.setUIEvent(0)
    const rest = step
      ? { x: -step * (this.#w + gap), y: 0, scale: 1 }
      : this.#zoomed(1, this.#w / 2, this.#h / 2)
    left.moveTo(rest.x - this.#w - gap)
    right.moveTo(rest.x + this.#w * rest.scale + gap)
    current.moveTo(rest.x, rest.y, rest.scale)
  }
  #chooseStep() {
    const { x, w } = this.current.pose
    const [speed = 0] = this.#box.getDragSpeed()
    const { flick } = this.paging
    if (this.#pinched) return 0
    if ((x > this.#w / 2 || speed > flick) && this.#has(-1)) return -1
    return (x + w < this.#w / 2 || speed < -flick) && this.#has(1) ? 1 : 0
  }
  onMovAniDone(frame: PictureFrame) {
    const [left, current, right] = this.picFrames
    const step = this.#step
    if (frame !== current || step === null) return
    this.#step = null
    if (step) {
      this.picFrames = step > 0 ? [current, right, left] : [right, left, current]
      this.current.put(0)
    }
    this.setPicIdx(this.curPicIdx + step)
  }

  onWheel(pointerX: number, pointerY: number, notches: number) {
    const { x, y, scale } = this.#zoomed(ZOOM_PER_NOTCH ** -notches, pointerX, pointerY)
    this.current.put(x, y, scale)
    this.#placeNeighbours()
  }
  /**
   * Pose of the current frame after a zoom about a point of the page. It covers the page and keeps to the zoom's range.
   */
  #zoomed(factor: number, aboutX: number, aboutY: number) {
    const { x, y, w, h, scale: before } = this.current.pose
    const scale = clamp(before * factor, 1, this.paging.maxScale)
    const share = scale / before
    return {
      x: clamp(aboutX + (x - aboutX) * share, this.#w - w * share, 0),
      y: clamp(aboutY + (y - aboutY) * share, this.#h - h * share, 0),
      scale,
    }
  }
}
