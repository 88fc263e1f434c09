/*
 * Compares what the aim line predicts with what the simulation then does, over 400 random strokes
 * on each table. The aim tool's callback records the object and place it shows, and the collision
 * callback records what the cue ball really meets first. Both records are cleared before each aim,
 * since they are shared by all strokes.
 */
import { expect, test } from 'vitest'
import type { AimTool, Placed } from '#host/scene/index.ts'
import { openTable, seededRandom } from './fixture.ts'

const STROKES = 400
const still = [0, 0, 0, 1]

/** Lays the balls anew, anywhere, none on another. */
function scatter(balls: readonly Placed[], height: number, random: () => number) {
  const places: number[][] = []
  for (const ball of balls) {
    // Drawn again until it is at least 1.2 from every earlier ball, a little more than the 1.1 at
    // which standard balls touch.
    let place: number[]
    do place = [35 + 30 * random(), 43 + 14 * random(), height]
    while (places.some(other => Math.hypot(other[0] - place[0], other[1] - place[1]) < 1.2))
    places.push(place)
    ball.setSimPoseState(place, still)
  }
}

test.each([
  ['standard', 0.55],
  ['snooker', 0.395],
] as const)('a stroke on the %s table does what its aim line showed', (kind, height) => {
  const random = seededRandom(77)
  const { scenes, game, ball, errors } = openTable(kind)
  const balls = Array.from({ length: 9 }, (_, i) => ball(i === 0 ? 6 : 6 + Math.min(i, 7), 37 + 3 * i, 50))
  const [cue] = balls
  const aim = game.getStage().addLargeObj<AimTool>(1, [50, 50, -5], 0)
  const sim = game.getSimFeild()

  let shown: Placed | null = null
  const at = [0, 0, 0]
  const normal = [0, 0, 0]
  // A `function`, not an arrow, because `this` has to be the aim tool.
  aim.setColideCallback(function (obj) {
    shown = obj
    this.getColidePos(at)
    this.getColideNormal(normal)
    cue.setGost(obj, at, this.getTestDit(), [-normal[0], -normal[1], 0], normal)
  })
  let met: Placed | null = null
  const where = [0, 0, 0]
  sim.setObjColideCallback((a, b) => {
    if (met || (a !== cue && b !== cue)) return
    met = a === cue ? b : a
    cue.getPos(where)
  }, null)
  const rests: number[] = []
  sim.setObjMotionOverallCallback(moving => rests.push(moving), null)

  let hits = 0
  let straight = 0
  for (let n = 0; n < STROKES; n++) {
    sim.resetSim()
    scatter(balls, height, random)
    const [x, y] = cue.getPos()
    const [tx, ty] = balls[1 + (n % 8)].getPos()
    // Every third aim goes anywhere, the others near a ball.
    const angle = n % 3 ? Math.atan2(ty - y, tx - x) + 0.1 * (random() - 0.5) : 2 * Math.PI * random()
    const way = [Math.cos(angle), Math.sin(angle), 0]
    const speed = 5 + 17 * random()
    shown = met = null
    rests.length = 0
    aim.setAim(cue.getPos(), way, 60, 0, 1)
    // The callback has already run inside `setAim`. The cast is needed because the compiler still
    // takes `shown` for the null assigned above.
    const target = shown as Placed | null
    const from = target!.getPos()
    cue.cueShoot([way[0] * speed, way[1] * speed, 0], [0, 0, 0])
    let run = 0
    for (let ticks = 0; !rests.includes(0); ticks++) {
      if (ticks > 2000) throw new Error(`stroke ${n} never ends`)
      scenes.tick()
      // Measures a target ball only until the first tick in which it has moved; a cushion is not
      // followed at all.
      if (run || !balls.includes(target!)) continue
      const [bx, by] = target!.getPos()
      run = Math.hypot(bx - from[0], by - from[1])
      if (run) hits++
      // Along the line of centres, unless it hit something else in its first tick.
      if (run && ((from[0] - bx) * normal[0] + (from[1] - by) * normal[1]) / run > 0.99999) straight++
    }
    const off = Math.hypot(where[0] - at[0], where[1] - at[1])
    // `n` is on both sides so that a failure names its stroke. Motion must be reported once as
    // begun and once as ended.
    expect({ n, met: met === shown, near: off < 0.01, rests }).toEqual({
      n,
      met: true,
      near: true,
      rests: [1, 0],
    })
    expect(sim.getMoveObjNum()).toBe(0)
  }
  expect(errors).toEqual([])
  // Without enough hits on balls the share below would prove little.
  expect(hits).toBeGreaterThan(150)
  expect(straight / hits).toBeGreaterThan(0.95)
})
