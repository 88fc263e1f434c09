import { PAGE_W } from './page.ts'

/** Narrower margins, as on a phone with browser bars, are not worth drawing the scene twice; CSS pixels. */
const MIN_MARGIN = 64

/** The page's size and the canvas' margin on either side, in pixels of the screen. */
type ScreenSize = readonly [w: number, h: number, margin: number]

/** Where a page of this height lies in the window, CSS pixels. */
export function layoutOf(pageH: number) {
  const { clientWidth, clientHeight } = document.documentElement
  const scale = Math.min(clientWidth / PAGE_W, clientHeight / pageH)
  const [w, h] = [PAGE_W * scale, pageH * scale]
  const [left, top] = [(clientWidth - w) / 2, (clientHeight - h) / 2]
  const margin = left < MIN_MARGIN ? 0 : left
  const ratio = devicePixelRatio
  const size: ScreenSize = [Math.round(w * ratio), Math.round(h * ratio), margin * ratio]
  return { scale, w, h, left, top, margin, size }
}

/** Fits the page into the window: as large as possible and centred. In a wide window the canvas goes on beside it. */
export class View {
  /** CSS pixels to a page unit. */
  scale = 1
  left = 0
  top = 0

  constructor(
    readonly canvas: HTMLCanvasElement,
    readonly h: number,
    readonly onSize: (...size: ScreenSize) => void,
  ) {
    addEventListener('resize', () => this.fit())
    this.fit()
  }

  fit() {
    const { scale, w, h, left, top, margin, size } = layoutOf(this.h)
    this.scale = scale
    this.left = left
    this.top = top
    Object.assign(this.canvas.style, {
      left: `${this.left - margin}px`,
      top: `${this.top}px`,
      width: `${w + 2 * margin}px`,
      height: `${h}px`,
    })
    this.onSize(...size)
  }

  /** Page units of a point in the window. */
  pageOf({ clientX, clientY }: { clientX: number; clientY: number }) {
    return { x: (clientX - this.left) / this.scale, y: (clientY - this.top) / this.scale }
  }
}
