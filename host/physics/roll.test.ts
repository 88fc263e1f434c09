/*
 * Checks the motion of a single ball against expected distances, times and speeds, within
 * tolerances. The tests shoot the cue ball along x and then either play the shot out or tick until
 * the ball stops slipping.
 */
import { describe, test } from 'vitest'
import { near, ROLL } from './fixture/near.ts'
import { layout } from './fixture/pool.ts'
import { playOut, shoot } from './fixture/strokes.ts'
import { type Field, speedOf, tick } from './index.ts'

/** Speed of the lowest point over the cloth. */
const slip = (f: Field, i: number) => Math.abs(f.vx[i] - f.r[i] * f.wy[i])

describe('a ball alone on the cloth', () => {
  test.each([
    { x: 40, speed: 2, hy: 0, way: [11.95, 0.1], ticks: [234, 4] },
    { x: 36, speed: 2, hy: ROLL, way: [23.7, 0.2], ticks: [336, 4] },
  ])('struck with $speed from $x at $hy it stops where a real one does', ({ x, speed, hy, way, ticks }) => {
    const { table, cue } = layout([[x, 50]])
    shoot(table, cue, speed, 0, 0, hy)
    near(playOut(table), ticks[0], ticks[1])
    near(table.x[cue] - x, way[0], way[1])
  })

  test('it slides first and rolls with five sevenths of its speed', () => {
    const { table, cue } = layout([[36, 50]])
    shoot(table, cue, 10, 0)
    let ticks = 0
    do {
      tick(table)
      ticks++
    } while (slip(table, cue) > 0.01)
    near(ticks, 30, 1)
    // Sliding friction turns part of the speed into spin until the slip is gone: 10 * 5 / 7 is
    // about 7.14.
    near(speedOf(table, cue), 7.14, 0.03)
    near(table.x[cue] - 36, 17.1, 0.2)
  })

  test('a lag comes back from the far cushion', () => {
    const { table, cue } = layout([[42, 50]])
    shoot(table, cue, 5, 0)
    near(playOut(table) / 60, 7.6, 0.2)
    near(table.x[cue], 39, 0.4)
  })

  test('the hardest flat stroke runs almost six lengths', () => {
    const { table, cue } = layout([[42, 50]])
    shoot(table, cue, 22, 0)
    let way = 0
    let x = 42
    const ticks = playOut(table, () => {
      // The path is summed tick by tick, because the ball reverses at the cushions and its final x
      // would not show the distance covered.
      way += Math.abs(table.x[cue] - x)
      x = table.x[cue]
    })
    // One length is 31.3343 here, so 5.8 lengths are about 182 units of travel.
    near(way / (65.6765 - 34.3422), 5.8, 0.15)
    near(ticks / 60, 10.4, 0.3)
  })
})
