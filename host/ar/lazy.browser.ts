import type { ARTracker } from '../scene/ar/tracker.ts'

/**
 * A tracker whose code is fetched when an AR scene is applied, so that it is there when a tap starts AR: browsers allow
 * AR only within a tap. Without the code, the room is drawn.
 */
export function lazyTracker(
  canvas: HTMLCanvasElement,
  log: (text: string) => void,
  loadCode: <T>(name: string, get: () => Promise<T>) => Promise<T>,
): ARTracker {
  let tracker: ARTracker | null = null
  let loading = true
  let started = false
  loadCode('tracker.browser', () => import('./tracker.browser.ts'))
    .then(({ BrowserTracker }) => {
      tracker = new BrowserTracker(canvas, log)
      if (started) tracker.start()
    })
    .catch(error => log(`AR falls back: ${error}`))
    .finally(() => {
      loading = false
    })
  return {
    start() {
      started = true
      tracker?.start()
    },
    stop() {
      started = false
      tracker?.stop()
    },
    read: () => tracker?.read() ?? { way: loading ? 'starting' : 'drawn' },
  }
}
