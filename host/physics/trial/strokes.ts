import { type Field, movingCount, putIn, resetField, resetPose, strike, takeOut, tick } from '../index.ts'
import { poolTable, rack } from './pool.ts'

/** No shot on a pool table lasts as long. */
const LONGEST = 1000

export interface Stroke {
  speed: number[]
  trq: number[]
}

/** Numbers from 0 to 1, the same on every machine. */
export function draws(seed: number): () => number {
  let s = seed
  return () => {
    s = (Math.imul(s, 1103515245) + 12345) >>> 0
    return (s >>> 8) / 16777216
  }
}

/** A stroke of any direction, pace and hit point, made without a cosine: engines differ in it. */
export function anyStroke(draw: () => number): Stroke {
  let x = 0
  let y = 0
  let l = 0
  while (l < 0.1 || l > 1) {
    x = 2 * draw() - 1
    y = 2 * draw() - 1
    l = Math.sqrt(x * x + y * y)
  }
  const v = 2 + 20 * draw()
  return hitAt((v * x) / l, (v * y) / l, v, 2 * draw() - 1, 2 * draw() - 1)
}

/** A level stroke with the cue at (hx, hy) of the ball's face: side, and draw where hy is above 0. */
const hitAt = (vx: number, vy: number, v: number, hx: number, hy: number): Stroke => ({
  speed: [vx, vy, 0],
  trq: [1.5 * vy * hy, -1.5 * vx * hy, hx * v],
})

/** Strikes a ball at a heading in degrees from +x. */
export function shoot(f: Field, id: number, speed: number, heading: number, hx = 0, hy = 0): void {
  const a = (heading / 180) * Math.PI
  const stroke = hitAt(speed * Math.cos(a), speed * Math.sin(a), speed, hx, hy)
  // The spin that a hit gives grows with the ball.
  const k = (f.r[id] / 0.55) * (f.r[id] / 0.55)
  strike(
    f,
    id,
    stroke.speed,
    stroke.trq.map(t => t * k),
  )
}

/** Ticks until all rest; throws when a shot does not end. */
export function playOut(f: Field, each?: () => void): number {
  for (let n = 1; n <= LONGEST; n++) {
    tick(f)
    each?.()
    if (movingCount(f) === 0) return n
  }
  throw new Error(`balls still move after ${LONGEST} ticks`)
}

/** Before a stroke the game takes everything out and puts it back, so that nothing of the last one is left. */
function seatAnew(f: Field): void {
  const fixed = [...f.fixed.subarray(0, f.fixedCount)]
  const balls = [...f.balls.subarray(0, f.ballCount)].filter(id => !isDown(f, id)).sort((a, b) => a - b)
  for (const id of [...fixed, ...balls]) takeOut(f, id)
  resetField(f)
  for (const id of [...fixed, ...balls]) putIn(f, id)
  for (const id of balls) resetPose(f, id, [f.x[id], f.y[id], f.r[id]])
}

/** Below the cloth lie only balls that dropped or left the table. */
export const isDown = (f: Field, id: number) => f.z[id] < 0

/** FNV-1a over the bytes of all places and rotations of the balls in play, in their order. */
export function fingerprint(f: Field, hash = 0x811c9dc5): number {
  const pose = new Float64Array(7)
  const bytes = new Uint8Array(pose.buffer)
  for (const id of f.balls.subarray(0, f.ballCount)) {
    if (isDown(f, id)) continue
    pose.set([f.x[id], f.y[id], f.z[id]])
    pose.set(f.q.subarray(id * 4, id * 4 + 4), 3)
    for (const b of bytes) hash = Math.imul(hash ^ b, 0x01000193)
  }
  return hash >>> 0
}

/** Plays strokes in games of up to 8, each begun with a rack, and tells of every stroke before it is made. */
export function playGames(
  strokes: number,
  before?: (f: Field, cue: number, stroke: Stroke) => void,
  after?: (f: Field) => void,
) {
  const draw = draws(7)
  let f = poolTable() as Field
  let cue = -1
  let hash = 0x811c9dc5
  for (let n = 0; n < strokes; n++) {
    if (n % 8 === 0 || isDown(f, cue)) {
      f = poolTable()
      rack(f, 40 + draw(), 49 + 2 * draw())
      cue = f.balls[0]
    }
    seatAnew(f)
    const stroke = anyStroke(draw)
    before?.(f, cue, stroke)
    strike(f, cue, stroke.speed, stroke.trq)
    playOut(f)
    hash = fingerprint(f, hash)
    after?.(f)
  }
  return hash
}

/** The same strokes on every machine must give the same number: compare what Node and a browser say. */
export const thousandStrokes = (): number => playGames(1000)
