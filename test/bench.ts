import { text } from 'node:stream/consumers'
import { getHeapSnapshot } from 'node:v8'
import { createHeadless, type Headless } from '#host/headless.ts'
import { TICK } from '#host/tick.ts'
import type { StartVO } from '#pool/ixo/Pool/game/screen.ts'
import { scripts } from '#pool/scripts.ts'
import { median, startsInBrowser } from './browser/bench.ts'
import { openMatch, playToResult } from './match/fixture.ts'

/** Ticks of an hour. */
const HOUR = 216_000
/** Ticks of warm-up before it, in which caches fill. */
const WARM_UP = HOUR / 2
/** Page units to a pixel of the browser's window. */
const UNITS = 2
/** Ticks between two taps of an impatient player. */
const TAP_TICKS = 6
const RULE: StartVO = { rule: { aimAid: 2, ai: 2, dizzy: 0.01, codeName: 'difnormal' } }

/** From the opened page to a table that is ready for the break, by tapping the first button that starts a game. */
async function starts() {
  const h = await createHeadless({ scripts })
  const { appEnv } = h.page
  let ticks = 0
  let place = [0, 0]
  const isReady = () => {
    const { ixo } = h.page.appEnv.getTopAppUI() as { ixo?: { curState: unknown; stAim: unknown } }
    return !!ixo?.curState && ixo.curState === ixo.stAim
  }
  for (; !(appEnv.getTopAppUI() && isReady()); ticks++) {
    const button = ticks % TAP_TICKS ? null : appEnv.getTopAppUI()?.uiBox.findItemById('BtnSolo')
    const [x, y] = button?.local2Scr([0, 0]) ?? []
    if (x !== undefined && y !== undefined) {
      place = [x, y]
      h.input({ kind: 'press', pen: 0, x, y })
      h.tick()
      h.input({ kind: 'lift', pen: 0, x, y })
      ticks++
    }
    h.tick()
    if (ticks > 3600) throw new Error('a minute of taps leads to no table')
  }
  const [x, y] = place.map(n => n / UNITS) as [number, number]
  return [
    { name: 'first-shot', value: ticks * TICK, unit: 'ms from the opened page to the break', atMost: 4000 },
    ...(await startsInBrowser({ x, y })),
  ]
}

/** Heap size, kB. Compiled code does not count: the JIT keeps adding to it for a long time. */
async function retainedMemory(): Promise<number> {
  const { snapshot, nodes } = JSON.parse(await text(getHeapSnapshot())) as {
    snapshot: { meta: { node_fields: string[]; node_types: [string[]] } }
    nodes: number[]
  }
  const { node_fields: fields, node_types: types } = snapshot.meta
  const [type, size] = [fields.indexOf('type'), fields.indexOf('self_size')]
  const isCode = types[0].map(name => name === 'code' || name === 'hidden')
  let sum = 0
  for (let i = 0; i < nodes.length; i += fields.length)
    if (!isCode[nodes[i + type]!]) sum += nodes[i + size]! / 1000
  return sum
}

/** Ticks of matches, one after the other on one page, for an hour of play. */
async function matches() {
  const times = new Float64Array((WARM_UP + HOUR) * 2)
  let ticks = 0
  const games: number[] = []
  const timed = (h: Headless) => {
    const tick = h.tick.bind(h)
    h.tick = (n = 1) => {
      for (let i = 0; i < n; i++) {
        const start = performance.now()
        tick()
        times[ticks++] = performance.now() - start
      }
    }
  }
  const first = await openMatch('8Ball', RULE)
  const { h } = first
  timed(h)
  let { ixo } = first
  let before = 0
  while (ticks < WARM_UP + HOUR) {
    const start = performance.now()
    playToResult(h, ixo)
    games.push(performance.now() - start)
    h.tick(60)
    ixo.stOverXS.OnHomeClick()
    h.tick(120)
    h.takeSounds()
    before ||= ticks < WARM_UP ? 0 : await retainedMemory()
    h.page.match.start('8Ball', RULE)
    h.until(() => h.page.match.screen()?.ixo?.curState, 10_000)
    ixo = h.page.match.ixo()
  }
  const quarter = ticks >> 2
  const [all, early, late] = [
    [0, ticks],
    [quarter, quarter * 2],
    [ticks - quarter, ticks],
  ].map(part => median(times.subarray(...part)))
  return [
    { name: 'match-tick', value: all!, unit: 'ms a tick', atMost: 2 },
    { name: 'match-game', value: median(games), unit: 'ms for a whole game' },
    { name: 'match-growth', value: (await retainedMemory()) - before, unit: 'kB more memory after an hour' },
    {
      name: 'match-slowing',
      value: late! / early!,
      unit: 'times as long a tick after an hour',
      atMost: 1.25,
    },
  ]
}

export const benches = [starts, matches]
