import { PAGE_W } from './page.ts'

/** Fits the page into the window: as large as possible, centred, letterboxed. */
export class View {
  /** CSS pixels to a page unit. */
  scale = 1
  left = 0
  top = 0

  constructor(
    readonly canvas: HTMLCanvasElement,
    readonly h: number,
    /** Takes the size in pixels of the screen. */
    readonly onSize: (w: number, h: number) => void,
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
    Object.assign(this.canvas.style, {
      left: `${this.left}px`,
      top: `${this.top}px`,
      width: `${w}px`,
      height: `${h}px`,
    })
    this.onSize(Math.round(w * devicePixelRatio), Math.round(h * devicePixelRatio))
  }

  /** Page units of a point in the window. */
  pageOf({ clientX, clientY }: { clientX: number; clientY: number }) {
    return { x: (clientX - this.left) / this.scale, y: (clientY - this.top) / this.scale }
  }
}
