/*
 * Checks that what is drawn agrees with what the scenes use: cushion fronts against their
 * collision shapes, and mesh names against the painter's catalogue. For the cushions, rays go out
 * from three points in every whole degree, and the place where each one stops is measured against
 * the drawn lines. Drawn coordinates count from the table's centre, which lies at (50, 50) in the
 * scene.
 */
import { expect, test } from 'vitest'
import { kindOf } from '#host/paint/scene/catalogue.ts'
import { PROPS } from '#host/paint/scene/props.ts'
import { poolLayout, snookerLayout, type TableLayout } from '#host/paint/scene/tableLayouts.ts'
import { backgroundScene } from '#pool/ixo/Pool/game/scenes/backgroundScene.ts'
import { setting } from '#pool/ixo/Pool/game/scenes/fixture.ts'
import { poolScene } from '#pool/ixo/Pool/game/scenes/poolScene.ts'
import { snookerScene } from '#pool/ixo/Pool/game/scenes/snookerScene.ts'
import { openTable } from './fixture.ts'

/** Cushions, jaws and blocks. */
const WALLS = 2
/** Largest gap between a drawn cushion and its collision shape. */
const TOLERANCE = 0.12

/** Fronts of all six cushions, as drawn. */
function cushionFronts(f: TableLayout) {
  const mirror = (list: TableLayout['endFar'], sx: number, sy: number) =>
    list.map(([x, y]) => [x * sx, y * sy])
  return [
    mirror(f.longFar, 1, 1),
    mirror(f.longFar, -1, 1),
    mirror(f.longNear, 1, -1),
    mirror(f.longNear, -1, -1),
    mirror(f.endFar, 1, 1),
    mirror(f.endNear, -1, 1),
  ]
}

function distance(x: number, y: number, line: number[][]) {
  // Takes the nearest point of each segment, held to its ends by `t`: from (5, 3) to the segment
  // (0, 0) to (4, 0), `t` is cut from 1.25 to 1 and the distance is 3.16. Neighbouring points must
  // differ, or the division gives NaN.
  let least = Infinity
  for (let i = 1; i < line.length; i++) {
    const [[ax, ay], [bx, by]] = [line[i - 1], line[i]]
    const [dx, dy] = [bx - ax, by - ay]
    const t = Math.min(1, Math.max(0, ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy)))
    least = Math.min(least, Math.hypot(x - ax - dx * t, y - ay - dy * t))
  }
  return least
}

test.each([
  ['standard', poolLayout, 0.55],
  ['snooker', snookerLayout, 0.395],
] as const)('balls of the %s table turn back where its cushions are drawn', (kind, frame, radius) => {
  const { ball } = openTable(kind)
  const cue = ball(6, 50, 50)
  const lines = cushionFronts(frame)
  const wrong: string[] = []
  let met = 0
  for (const [x, y] of [
    [0, 0],
    [-12, 3],
    [9, -5],
  ]) {
    for (let i = 0; i < 360; i++) {
      // A length of 40 crosses the whole table from each of the three starts.
      const way = [Math.cos((i * Math.PI) / 180) * 40, Math.sin((i * Math.PI) / 180) * 40]
      const share = cue.rayTest(
        [50 + x, 50 + y, radius],
        [50 + x + way[0], 50 + y + way[1], radius],
        0,
        WALLS,
      )
      const at = [x + way[0] * share, y + way[1] * share]
      // Through a pocket's mouth it would leave the table.
      if (share >= 1 || Math.abs(at[0]) > 16.6 || Math.abs(at[1]) > 8.6) continue
      met++
      // The ray follows the ball's centre, which stops one radius before the front: 0.6 away with
      // a radius of 0.55 is off by 0.05.
      const off = Math.min(...lines.map(line => distance(at[0], at[1], line))) - radius
      if (Math.abs(off) > TOLERANCE) wrong.push(`${at.map(n => n.toFixed(2))} off by ${off.toFixed(2)}`)
    }
  }
  // Of 1080 rays most must count, or skipping them would hollow out the test.
  expect(met).toBeGreaterThan(900)
  expect(wrong).toEqual([])
})

test('the painter knows every mesh that a scene names', () => {
  const scenes = [
    poolScene(setting('standard')),
    snookerScene(setting('snooker')),
    backgroundScene(setting('standard')),
  ]
  const files = scenes.flatMap(scene => scene.anis ?? []).map(({ x3d }) => x3d)
  expect(files.length).toBeGreaterThan(60)
  expect(files.filter(file => !kindOf(file, PROPS))).toEqual([])
})
