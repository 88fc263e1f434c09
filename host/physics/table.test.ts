/*
 * Plays whole shots on the full pool table and checks what a script would notice: contacts,
 * speeds, lengths and rest reports. Each test lays out balls, hangs a listener on the field,
 * strikes the cue ball and runs ticks, then judges what the listener gathered. The break tests
 * take means over a hundred slightly different breaks, so they have tolerances, while the tests of
 * single shots compare ticks, order or fingerprints.
 */
import { expect, test } from 'vitest'
import { near } from './fixture/near.ts'
import { layout, poolTable, rack } from './fixture/pool.ts'
import { fingerprint, playOut, shoot } from './fixture/strokes.ts'
import { addTrigger, type Field, speedOf, strike, tick } from './index.ts'

/** Everything that scripts hear, as text. */
function listen(f: Field, names: Record<number, string>): string[] {
  // Each line begins with the tick number, so that a test can read the time with parseInt and pick
  // out events by how the line ends. A body without a name is listed as a ball.
  const heard: string[] = []
  const name = (id: number) => names[id] ?? `ball ${id}`
  f.listener = {
    contact: (a, b) => heard.push(`${f.tick} ${name(a)}, ${name(b)}`),
    touch() {},
    struck() {},
    rest: n => heard.push(`${f.tick} rest ${n}`),
  }
  return heard
}

/** A break: cushions after the first hit, counted as the rules count them, pots, and its length. */
function breakOff(k: number, speed: number) {
  const table = poolTable()
  // The cue ball starts elsewhere for each k, from (40, 48) for 0 to (41.98, 51.96) for 99, which
  // makes the hundred breaks differ.
  const [x, y] = [40 + 0.02 * k, 48 + 0.04 * k]
  rack(table, x, y)
  const last: number[] = []
  let hit = false
  let cushions = 0
  let pots = 0
  table.listener = {
    contact(a, b) {
      if (b === table.pockets) pots++
      else if (table.kind[b] === 1) hit = true
      else if (hit && b !== table.floor) {
        // Contacts of a ball within 3 ticks of its last one count as the same cushion. On a ball's
        // first contact last[a] is undefined, the difference is NaN and NaN <= 3 is false, so the
        // contact counts; written as > 3 it would be lost.
        if (!(table.tick - last[a] <= 3)) cushions++
        last[a] = table.tick
      }
    },
    touch() {},
    struck() {},
    rest() {},
  }
  // Aims from the cue ball at the apex of the rack, (57, 50). For k = 0 that is atan2(2, 17),
  // about 6.7 degrees.
  shoot(table, table.balls[0], speed, (Math.atan2(50 - y, 57 - x) / Math.PI) * 180)
  const seconds = playOut(table) / 60
  return { cushions, pots, seconds }
}

test('a hard break is legal every time, pots every other time and lasts as long as a real one', () => {
  const breaks = Array.from({ length: 100 }, (_, k) => breakOff(k, 22))
  const mean = (value: (b: (typeof breaks)[0]) => number) =>
    breaks.reduce((sum, b) => sum + value(b), 0) / 100
  near(
    mean(b => b.cushions),
    18.5,
    3,
  )
  // The share of breaks with at least one pot, however many balls fall in each: 0.37 to 0.71
  // passes.
  near(
    mean(b => (b.pots > 0 ? 1 : 0)),
    0.54,
    0.17,
  )
  near(
    mean(b => b.seconds),
    7,
    0.8,
  )
  // Looks at the worst break, since a mean would hide a single one below six cushions. The soft
  // break is held to the same limit from the other side.
  expect(Math.min(...breaks.map(b => b.cushions))).toBeGreaterThanOrEqual(6)
})

test('a soft break is never legal', () => {
  const cushions = Array.from({ length: 100 }, (_, k) => breakOff(k, 5).cushions)
  expect(Math.max(...cushions)).toBeLessThan(6)
})

test.each([
  { speed: 22, away: 14, enters: 20.6 },
  { speed: 18, away: 5, enters: 17.15 },
])('a straight pot with $speed from $away away enters with $enters', ({ speed, away, enters }) => {
  // Gives the place d before (66, 58) on the diagonal that leads on to the pocket's centre at (67,
  // 59). With the cue ball 4 further back on the same line, a shot at 45 degrees is straight.
  const from = (d: number): [number, number] => [66 - d * Math.SQRT1_2, 58 - d * Math.SQRT1_2]
  const { table, cue, ids } = layout([from(away + 4), from(away)])
  let entered = 0
  table.listener = {
    contact(a, b) {
      if (a === ids[1] && b === table.pockets) entered = speedOf(table, a)
    },
    touch() {},
    struck() {},
    rest() {},
  }
  shoot(table, cue, speed, 45)
  playOut(table)
  near(entered, enters, 0.15)
})

test('a potted ball takes the coin on its way, sinks, and one rest report ends the shot', () => {
  const { table, cue, ids } = layout([
    [60, 52],
    [62, 54],
  ])
  // The coin lies on the line from the second ball to the pocket, and its mask 516 = 512 + 4 takes
  // in the groups of the cue ball and the other balls.
  const coin = addTrigger(table, {
    pos: [66.5, 58.5, 0.55],
    sim: { cld_grp: 1024, cld_msk: 516, shape: { type: 'ball', r: 0.7 } },
  })
  const names = {
    [coin]: 'coin',
    [table.pockets]: 'pocket',
    [table.floor]: 'floor',
    [table.cushions]: 'cushion',
  }
  const heard = listen(table, names)
  shoot(table, cue, 2.6, 45)
  playOut(table)
  // Goes on for a second after the shot, so that a second rest report or a late contact would show
  // up in the last checks.
  for (let n = 0; n < 60; n++) tick(table)
  const ball = `ball ${ids[1]}`
  const only = (what: string) => heard.filter(line => line.endsWith(what))
  const pocket = Number.parseInt(only(`${ball}, pocket`)[0], 10)
  expect(Number.parseInt(only(`${ball}, coin`)[0], 10)).toBeLessThanOrEqual(pocket)
  expect(only(`${ball}, pocket`)).toHaveLength(1)
  expect(only(`${ball}, floor`)).toEqual([`${pocket + 17} ${ball}, floor`])
  // Says two things at once: there is exactly one such report, and nothing is heard after it.
  expect(only('rest 0')).toEqual([heard[heard.length - 1]])
})

test.each([230, 280, 330, 380])(
  'a jump stroke with a pull of %i clears the fence and hits the 8 first',
  pull => {
    const { table, cue, ids } = layout([
      [35, 43],
      [65.5, 57.5],
      [34.5, 47],
      [36, 46.5],
      [39, 42.5],
      [38.5, 44],
      [37.5, 45.5],
    ])
    // A pull of 380 gives the full speed of 22, one of 230 about 11.5.
    const v = (pull / 380) ** 1.3 * 22
    const [up, round] = [0.85, -2.707]
    const first: number[] = []
    table.listener = {
      contact: (a, b) => first.push(a, b),
      touch() {},
      struck() {},
      rest() {},
    }
    // The minus sign turns the stroke round: -2.707 + π is about 0.435 rad or 25 degrees, which is
    // the way from (35, 43) towards (65.5, 57.5).
    const flat = -Math.cos(up) * v
    strike(table, cue, [flat * Math.cos(round), flat * Math.sin(round), Math.sin(up) * v], [0, 0, 0])
    playOut(table)
    expect(first.slice(0, 2)).toEqual([cue, ids[1]])
  },
)

test('balls laid in each other or in a cushion lie still without a report', () => {
  // The last three balls overlap: their centres are about 1.08 apart, while two radii make 1.1.
  const { table } = layout([
    [34.5, 42.5],
    [50, 57.5],
    [55, 50],
    [56.08, 50],
    [55.54, 50.94],
  ])
  const heard = listen(table, {})
  const before = fingerprint(table)
  for (let n = 0; n < 600; n++) tick(table)
  expect(fingerprint(table)).toBe(before)
  expect(heard).toEqual([])
})

test('a stroke that moves nothing ends on the next tick', () => {
  const { table, cue } = layout([[50, 50]])
  const heard = listen(table, {})
  shoot(table, cue, 0, 0)
  for (let n = 0; n < 10; n++) tick(table)
  // Even a stroke without speed sets restPending, so the script gets its end report although no
  // ball was ever reported as moving.
  expect(heard).toEqual(['1 rest 0'])
})
