import { PAGE_W } from './page.ts'

/** Narrower margins, as on a phone with browser bars, are not worth drawing the scene twice; CSS pixels. */
const MIN_MARGIN = 64

/** Fits the page into the window: as large as possible and centred. In a wide window the canvas goes on beside it. */
export class View {
  /** CSS pixels to a page unit. */
  scale = 1
  left = 0
  top = 0

  constructor(
    readonly canvas: HTMLCanvasElement,
    readonly h: number,
    /** Takes the page's size and the canvas' margin on either side, in pixels of the screen. */
    readonly onSize: (w: number, h: number, margin: number) => void,
  ) {
    addEventListener('resize', () => this.fit())
    this.fit()
  }

  fit() {
    const { clientWidth, clientHeight } = document.documentElement
    this.scale = Math.min(clientWidth / PAGE_W, clientHeight / this.h)
    const [w, h] = [PAGE_W * this.scale, this.h * this.scale]
    this.left = (clientWidth - w) / 2
    this.top = (clientHeight - h) / 2
    const margin = this.left < MIN_MARGIN ? 0 : this.left
    Object.assign(this.canvas.style, {
      left: `${this.left - margin}px`,
      top: `${this.top}px`,
      width: `${w + 2 * margin}px`,
      height: `${h}px`,
    })
    this.onSize(Math.round(w * devicePixelRatio), Math.round(h * devicePixelRatio), margin * devicePixelRatio)
  }

  /** Page units of a point in the window. */
  pageOf({ clientX, clientY }: { clientX: number; clientY: number }) {
    return { x: (clientX - this.left) / this.scale, y: (clientY - this.top) / this.scale }
  }
}
