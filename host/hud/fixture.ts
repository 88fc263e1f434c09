import { createHud } from './index.ts'
import type { FormDesc, Hud, HudForm, HudPorts, Item, ItemDesc, Layer, Measures } from './types.ts'

/** Sizes as simple as they can be: letters half as wide as high, Chinese ones square, sprites 40 by 20. */
export const plainMeasures: Measures = {
  sprite: (sheet, name) =>
    name === 'absent' ? null : { w: 40, h: 20, frames: sheet.startsWith('moving') ? 4 : 1, speed: 0.5 },
  sprites: () => ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'i', 'j', 'k'],
  image: url => (url.startsWith('images/') ? { w: 100, h: 60 } : null),
  advance: (_face, _bold, char) => (char === ' ' ? 0.25 : char.codePointAt(0)! > 0x2e80 ? 1 : 0.5),
}

interface OpenHud {
  hud: Hud
  form: HudForm
  base: Layer
  /** Every request to the ports: loads, videos, sounds. */
  log: string[]
  errors: string[]
  /** n ticks of 1/60 s; pictures load and clips answer in the next one. */
  run(n?: number): void
}

const LAYERS: FormDesc['layers'] = [
  { name: '3DScene', sort: 2, event: 1 },
  { name: 'base', sort: 0, event: 1 },
  { name: 'dialog', sort: 0, event: 1 },
  { name: 'hoverdlg', sort: 0, event: 1 },
  { name: 'hud', sort: 0, event: 0 },
  { name: 'tip', sort: 0, event: 0 },
]

/** An interface without a screen, with the app's own layers. */
export function openHud(measures = plainMeasures): OpenHud {
  const log: string[] = []
  const errors: string[] = []
  let now = 1_000_000
  let seed = 1
  let answers: (() => void)[] = []
  const ports: HudPorts = {
    measures,
    load(url) {
      log.push(`load ${url}`)
      answers.push(() => hud.loaded(url, !url.includes('absent'), 100, 60))
    },
    openVideo: (key, url) => {
      log.push(`video ${url}`)
      answers.push(() => hud.videoLoaded(key, false, 0))
    },
    playSound: (address, volume = 256) =>
      log.push(`sound ${address}${volume === 256 ? '' : ` at volume ${volume}`}`),
    report: (error, where) => errors.push(`${where}: ${error instanceof Error ? error.message : error}`),
    now: () => now,
    random: () => {
      seed = (seed * 16807) % 2147483647
      return seed / 2147483647
    },
  }
  const hud = createHud(ports, 750, 1334)
  const form = hud.addForm({ type: '3dform', id: 'app-form', layers: LAYERS })
  form.setDisplay(1)
  return {
    hud,
    form,
    base: form.getLayer('base'),
    log,
    errors,
    run(n = 1) {
      for (let i = 0; i < n; i++) {
        now += 1000 / 60
        const due = answers
        answers = []
        for (const answer of due) answer()
        hud.tick()
      }
    },
  }
}

/** A page whose items record their clicks: "a0 a1" is a press and a click on the item "a". */
export function openTouches() {
  const page = openHud()
  const events: string[] = []
  const tracked = (desc: ItemDesc): ItemDesc => ({
    OnClick(this: Item, msg: number, code: number) {
      events.push(`${this.id}${msg}${code ? `/${code}` : ''}`)
    },
    ...desc,
  })
  const { hud } = page
  return {
    ...page,
    events,
    tracked,
    /** The events since the last call. */
    take: () => events.splice(0).join(' '),
    tap(x: number, y: number) {
      const taken = hud.press(0, x, y)
      hud.lift(0, x, y)
      return taken
    },
    /** Moves a finger along these points, one a tick. */
    swipe(...points: [number, number][]) {
      const [first, ...rest] = points
      hud.press(0, ...first)
      for (const point of rest) {
        page.run()
        hud.move(0, ...point)
      }
    },
  }
}
