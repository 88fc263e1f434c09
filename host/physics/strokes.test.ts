/*
 * Plays pool strokes in bulk to check that the simulation gives the same bits on each run and that
 * shots come to an end. The first test compares one number with a stored constant. The second
 * plays each stroke on the game's own table, on a copy and on a table rebuilt by restore, and
 * compares the fingerprints. The third gives the strokes lift and checks where the balls lie
 * afterwards.
 */
import { expect, test } from 'vitest'
import { ballDef, poolTable, rack } from './fixture/pool.ts'
import {
  fingerprint,
  isDown,
  playGames,
  playOut,
  randomStroke,
  type Stroke,
  seededRandom,
  thousandStrokes,
} from './fixture/strokes.ts'
import { addBall, type BallDef, copyField, type Field, makeField, strike } from './index.ts'

/** Changes only when the behaviour of balls is meant to change. */
const THOUSAND = 1649056043

test('a thousand strokes end in the same bits as on every other machine', () => {
  expect(thousandStrokes()).toBe(THOUSAND)
})

/** Copies a table by way of a text that holds the balls in play. */
function restore(f: Field): Field {
  // Balls that are down are left out and the others are numbered anew from 0. The cue ball
  // therefore has to be the first one still in play, as ballDef gives only number 0 the cue ball's
  // group.
  const balls = Array.from(f.balls.subarray(0, f.ballCount))
    .filter(id => !isDown(f, id))
    .map((id, k) => ({
      ...ballDef(k, 0, 0),
      pos: [f.x[id], f.y[id], f.z[id]],
      rot: Array.from(f.q.subarray(id * 4, id * 4 + 4)),
    }))
  const fresh = poolTable()
  for (const def of JSON.parse(JSON.stringify(balls)) as BallDef[]) addBall(fresh, def)
  return fresh
}

test('a stroke does the same on a table played on, on one restored from text and on a copy', () => {
  const copy = makeField(15)
  let ends: number[] = []
  let heard = 0
  const end = (f: Field, cue: number, stroke: Stroke) => {
    strike(f, cue, stroke.speed, stroke.trq)
    playOut(f)
    return fingerprint(f)
  }
  playGames(
    300,
    (f, cue, stroke) => {
      f.listener = { contact: () => heard++, touch() {}, struck() {}, rest() {} }
      copyField(copy, f)
      const fresh = restore(f)
      ends = [end(copy, cue, stroke), end(fresh, fresh.balls[0], stroke)]
    },
    f => expect(ends).toEqual([fingerprint(f), fingerprint(f)]),
  )
  // Equal fingerprints would mean little if the strokes hit nothing, so a least number of contacts
  // is required.
  expect(heard).toBeGreaterThan(3_000)
})

test('a shot always ends, also when balls fly', () => {
  const start = poolTable()
  rack(start)
  const cue = start.balls[0]
  const f = makeField(15)
  const draw = seededRandom(11)
  for (let n = 0; n < 400; n++) {
    if (n % 8 === 0 || isDown(f, cue)) copyField(f, start)
    const { speed, trq } = randomStroke(draw)
    strike(f, cue, [speed[0] * 1.4, speed[1] * 1.4, 20 * draw()], trq)
    playOut(f)
    for (const id of f.balls.subarray(0, f.ballCount)) {
      // The heights are compared exactly: a ball of radius 0.55 rests at 0.55 on the cloth and at
      // -5 + 0.55 = -4.45 on the floor.
      const onTable = Math.abs(f.x[id] - 50) < 17 && Math.abs(f.y[id] - 50) < 9 && f.z[id] === 0.55
      expect(onTable || f.z[id] === -4.45, `ball ${id} at ${f.x[id]}, ${f.y[id]}, ${f.z[id]}`).toBe(true)
    }
  }
})
