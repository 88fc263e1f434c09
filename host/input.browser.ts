import type { InputEvent } from './input.ts'
import type { View } from './view.browser.ts'

/** Key codes by physical key (`KeyboardEvent.code`). */
const KEYS: Readonly<Record<string, number>> = {
  Enter: 13,
  NumpadEnter: 13,
  Escape: 27,
  Space: 32,
  ArrowLeft: 37,
  ArrowUp: 38,
  ArrowRight: 39,
  ArrowDown: 40,
  Delete: 46,
  Backspace: 46,
}
/** The right button's bit in `PointerEvent.buttons`. */
const RIGHT_BUTTON = 2
/** One notch of a mouse wheel, CSS pixels. */
const NOTCH = 100
/** A trackpad pinch ends after this long without an event, ms. */
const PINCH_TIMEOUT = 200

function keyOf(code: string): number | undefined {
  const [, letter, digit] = /^(?:Key([A-Z])|Digit(\d))$/.exec(code) ?? []
  return (letter ?? digit)?.charCodeAt(0) ?? KEYS[code]
}

/** Forwards pointer, wheel and key events to the game. `tickNow` runs a tick at once. */
export function listen(view: View, push: (event: InputEvent) => void, tickNow: () => void) {
  const { canvas } = view
  /** Active pointers: the browser's pointer id to our lowest free id. */
  const pens = new Map<number, number>()
  const penOf = (id: number) => {
    let pen = 0
    while ([...pens.values()].includes(pen)) pen++
    pens.set(id, pen)
    return pen
  }
  const forward = (kind: 'move' | 'lift' | 'cancel') => (event: PointerEvent) => {
    const pen = pens.get(event.pointerId)
    if (pen === undefined) return
    if (kind !== 'move') pens.delete(event.pointerId)
    push({ kind, pen, ...view.pageOf(event) })
    // Keyboards and file pickers open only inside a user gesture.
    if (kind === 'lift') tickNow()
  }

  canvas.addEventListener('pointerdown', event => {
    if (event.button !== 0) return
    event.preventDefault()
    canvas.setPointerCapture(event.pointerId)
    push({ kind: 'press', pen: penOf(event.pointerId), ...view.pageOf(event) })
  })
  canvas.addEventListener('pointermove', forward('move'))
  canvas.addEventListener('pointermove', ({ buttons, movementX, movementY }) => {
    if (buttons === RIGHT_BUTTON)
      push({ kind: 'walk', dx: movementX / view.scale, dy: movementY / view.scale })
  })
  canvas.addEventListener('pointerup', forward('lift'))
  canvas.addEventListener('pointercancel', forward('cancel'))
  canvas.addEventListener('contextmenu', event => event.preventDefault())
  // A phone call can hide the page without a `pointercancel`.
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) return
    for (const pen of pens.values()) push({ kind: 'cancel', pen, x: 0, y: 0 })
    pens.clear()
  })

  let pinchEnd: ReturnType<typeof setTimeout> | undefined
  canvas.addEventListener(
    'wheel',
    event => {
      event.preventDefault()
      const at = view.pageOf(event)
      const unit = event.deltaMode === 0 ? NOTCH : 3
      if (event.ctrlKey) {
        push({ kind: 'pinch', ...at, factor: Math.exp(-event.deltaY / NOTCH), state: 1 })
        clearTimeout(pinchEnd)
        pinchEnd = setTimeout(push, PINCH_TIMEOUT, { kind: 'pinch', ...at, factor: 1, state: 2 })
        return
      }
      const sideways = Math.abs(event.deltaX) > Math.abs(event.deltaY)
      const notches = (sideways ? event.deltaX : event.deltaY) / unit
      push({ kind: 'wheel', ...at, notches, sideways, shift: event.shiftKey })
    },
    { passive: false },
  )

  const key = (released: boolean) => (event: KeyboardEvent) => {
    const code = keyOf(event.code)
    const typing = event.target instanceof Element && event.target.matches('input, textarea, dialog *')
    if (code === undefined || typing || event.ctrlKey || event.metaKey || event.altKey) return
    // Keeps the browser from scrolling.
    event.preventDefault()
    push({ kind: 'key', message: released ? 1 : event.repeat ? 2 : 0, key: code })
  }
  addEventListener('keydown', key(false))
  addEventListener('keyup', key(true))
}

/** Time in which a second press of the back key leaves the game, ms. */
const DOUBLE_PRESS_TIME = 2000

/**
 * The browser's back button acts as Escape. If no script handles it, a second press leaves. Returns a function
 * that removes the guard and restores the history.
 */
export function guardBackKey(push: (event: InputEvent) => void): () => Promise<void> {
  let last = Number.NEGATIVE_INFINITY
  const guard = () => history.pushState('game', '')
  const onBack = () => {
    const now = performance.now()
    if (now - last < DOUBLE_PRESS_TIME) {
      history.back()
      return
    }
    guard()
    const done = (taken: boolean) => {
      if (!taken) last = now
    }
    push({ kind: 'key', message: 0, key: 27, done })
  }
  if (history.state !== 'game') guard()
  addEventListener('popstate', onBack)
  return () => {
    removeEventListener('popstate', onBack)
    return new Promise(done => {
      addEventListener('popstate', () => done(), { once: true })
      setTimeout(done, 500)
      history.back()
    })
  }
}
