import type { Events } from './events.ts'
import type { Hud } from './hud/types.ts'
import type { Scenes } from './scene/types.ts'

/** Touches, keys and the wheel as they arrive, in page units. */
export type InputEvent =
  | { kind: 'press' | 'move' | 'lift' | 'cancel'; pen: number; x: number; y: number }
  | { kind: 'wheel'; x: number; y: number; notches: number; sideways: boolean; shift?: boolean }
  /** A drag with the right mouse button. */
  | { kind: 'walk'; dx: number; dy: number }
  | { kind: 'pinch'; x: number; y: number; factor: number; state: 1 | 2 }
  /** 0 pressed, 1 released, 2 repeated. `done` gets whether a script handled it. */
  | { kind: 'key'; message: 0 | 1 | 2; key: number; done?: (taken: boolean) => void }

/** Dispatches each event to the HUD first, and to the 3D game if the HUD doesn't take it. */
export class Input {
  #queue: InputEvent[] = []
  /** The pointer that the 3D game has captured. */
  #scenePen: number | null = null

  constructor(
    readonly hud: Hud,
    readonly scenes: Scenes,
    readonly events: Events,
  ) {}

  push(event: InputEvent) {
    this.#queue.push(event)
  }

  /** Step 2 of a tick. */
  deliver() {
    if (!this.#queue.length) return
    const events = this.#queue
    this.#queue = []
    for (const event of events) if (!this.events.calls.closed) this.#dispatch(event)
  }

  #dispatch(event: InputEvent) {
    const { hud, scenes } = this
    if (event.kind === 'key') {
      const taken = this.events.emit('key', event.message, event.key, 1, 0)
      event.done?.(taken)
      return
    }
    const walking = scenes.walkControls()
    if (event.kind === 'walk') {
      walking?.walk(event.dx, event.dy)
      return
    }
    const { x, y } = event
    if (event.kind === 'wheel') {
      const { notches, sideways, shift } = event
      if (!hud.wheel(x, y, notches, sideways))
        walking?.wheel(notches, shift ? 'height' : sideways ? 'sideways' : 'ahead')
    } else if (event.kind === 'pinch') hud.pinch(x, y, event.factor, event.state)
    else if (event.kind === 'press') {
      this.events.emit('retry')
      if (walking?.isDragging) walking.press(event.pen, x, y)
      else if (!hud.press(event.pen, x, y) && this.#scenePen === null) {
        this.#scenePen = event.pen
        if (!scenes.press(x, y)) walking?.press(event.pen, x, y)
      }
    } else {
      const onScene = event.pen === this.#scenePen
      if (event.kind === 'cancel') hud.cancel(event.pen)
      else hud[event.kind](event.pen, x, y)
      const taken = event.kind === 'move' && hud.holds(event.pen)
      if (event.kind === 'move' && !taken) walking?.move(event.pen, x, y)
      else walking?.lift(event.pen)
      if (!onScene) return
      scenes[taken ? 'cancel' : event.kind](x, y)
      if (taken || event.kind !== 'move') this.#scenePen = null
    }
  }
}
