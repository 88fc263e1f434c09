import type { ARReading, ARTracker } from '../scene/ar/tracker.ts'
import { openCamera } from './camera.browser.ts'
import type { OpenWay, Way } from './way.ts'
import { openXRSession } from './webxr.browser.ts'

/** Tries WebXR, then the camera with the device's orientation; when neither works, the room is drawn. */
export class BrowserTracker implements ARTracker {
  readonly #canvas: HTMLCanvasElement
  readonly #log: (text: string) => void
  /** Aborting it frees the camera or the session of the present attempt. */
  #attempt: AbortController | null = null
  #way: Way | 'starting' | 'drawn' = 'drawn'

  constructor(canvas: HTMLCanvasElement, log: (text: string) => void) {
    this.#canvas = canvas
    this.#log = log
  }

  start() {
    document.addEventListener('visibilitychange', this.#onVisibility)
    void this.#tryWays([openXRSession, openCamera])
  }
  stop() {
    document.removeEventListener('visibilitychange', this.#onVisibility)
    this.#release()
  }
  read(): ARReading {
    return typeof this.#way === 'string' ? { way: this.#way } : this.#way.read()
  }

  /**
   * A hidden page gives up its camera or session. When it shows again, only the camera is tried: a new WebXR session
   * would need a tap, and have another origin.
   */
  readonly #onVisibility = () => {
    if (document.hidden) this.#release()
    else void this.#tryWays([openCamera])
  }

  #release() {
    this.#attempt?.abort()
    this.#attempt = null
    this.#way = 'drawn'
  }

  async #tryWays([open, ...rest]: readonly OpenWay[]): Promise<void> {
    this.#release()
    if (!open) return
    const attempt = new AbortController()
    const { signal } = attempt
    this.#attempt = attempt
    this.#way = 'starting'
    const fallBack = (reason: unknown) => {
      if (signal.aborted) return
      this.#log(`AR falls back: ${reason}`)
      void this.#tryWays(rest)
    }
    try {
      const way = await open(this.#canvas, signal, fallBack)
      if (!signal.aborted) this.#way = way
    } catch (error) {
      fallBack(error)
    }
  }
}
