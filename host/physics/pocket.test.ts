/*
 * Measures how wide a band of parallel paths drops a rolling ball into a pocket, and compares it
 * with expected widths for pool and snooker tables. For each path the table is copied afresh, the
 * ball is shot towards the pocket and the drops are counted.
 */
import { test } from 'vitest'
import { near, ROLL } from './fixture/near.ts'
import { ballDef, poolTable } from './fixture/pool.ts'
import { RADIUS, snookerTable } from './fixture/snooker.ts'
import { shoot } from './fixture/strokes.ts'
import { addBall, copyField, type Field, makeField, resetPose, tick } from './index.ts'

/** Width of the band of paths on which a rolling ball drops, in ball diameters. */
function width(table: Field, r: number, x: number, y: number, heading: number): number {
  const def = ballDef(1, 50, 50)
  const ball = addBall(table, { ...def, sim: { ...def.sim, shape: { type: 'ball', r } } })
  const f = makeField(table.gravity)
  const [ux, uy] = [Math.cos((heading / 180) * Math.PI), Math.sin((heading / 180) * Math.PI)]
  let drops = 0
  for (let aside = -1.5; aside <= 1.5; aside += 0.01) {
    copyField(f, table)
    // The ball starts 6 units short of the aim, shifted at right angles to its heading: at 90
    // degrees, an aside of 0.5 starts it at x - 0.5, y - 6.
    resetPose(f, ball, [x - 6 * ux - aside * uy, y - 6 * uy + aside * ux, r])
    shoot(f, ball, 6, heading, 0, ROLL)
    for (let n = 0; n < 90 && f.z[ball] === r; n++) tick(f)
    if (f.z[ball] < r) drops++
  }
  // Paths lie 0.01 apart, so 97 drops with r = 0.55 give 0.97 / 1.1, about 0.88 diameters.
  return (drops * 0.01) / (2 * r)
}

test.each([
  { table: 'pool', pocket: [66, 58], heading: 45, wide: 0.88 },
  { table: 'pool', pocket: [66, 58], heading: 15, wide: 0.72 },
  { table: 'pool', pocket: [50, 58], heading: 90, wide: 1.2 },
  { table: 'pool', pocket: [50, 58], heading: 45, wide: 0.48 },
  { table: 'snooker', pocket: [66, 58], heading: 45, wide: 0.82 },
  { table: 'snooker', pocket: [66, 58], heading: 15, wide: 0.32 },
  { table: 'snooker', pocket: [50, 58], heading: 90, wide: 1.1 },
  { table: 'snooker', pocket: [50, 58], heading: 45, wide: 0.4 },
])(
  'a $table pocket takes a ball that comes at $heading° across $wide diameters',
  ({ table, pocket: [x, y], heading, wide }) => {
    const made =
      table === 'pool'
        ? width(poolTable(), 0.55, x, y, heading)
        : width(snookerTable(), RADIUS, x, y, heading)
    near(made, wide, 0.05)
  },
)
