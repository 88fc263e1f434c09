import {
  type Collider,
  ColliderDesc,
  init,
  type RigidBody,
  RigidBodyDesc,
  World,
} from '@dimforge/rapier3d-compat'
import { ballBT } from '#pool/ixo/Pool/game/scenes/balls.ts'
import { poolCushions, poolJaws } from '#pool/ixo/Pool/game/scenes/shapes.ts'
import { poolTable, rack } from './fixture/pool.ts'
import { randomStroke, seededRandom } from './fixture/strokes.ts'
import { copyField, type Field, makeField, movingCount, strike, tick } from './index.ts'

/** Ten seconds of play. */
const TICKS = 600
/** Time budget per frame for the computer's shot search, ms. */
const SEARCH = 8

const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]

function time(run: () => void): number {
  const start = performance.now()
  run()
  return performance.now() - start
}

/** A racked table whose walls are built already. */
function rackedTable(): Field {
  const f = poolTable()
  rack(f)
  strike(f, f.balls[0], [0, 0, 0], [0, 0, 0])
  tick(f)
  return f
}

/** The walls and balls of a field in a general physics engine: seconds and table units, real gravity. */
function referenceWorld(f: Field): { world: World; cue: RigidBody } {
  const world = new World({ x: 0, y: 0, z: -9.81 / 0.0794 })
  world.timestep = 1 / 240
  const place = (desc: ColliderDesc, bounce: number): Collider =>
    world.createCollider(desc.setRestitution(bounce).setFriction(0.2))
  place(ColliderDesc.cuboid(20, 10, 0.5).setTranslation(50, 50, -0.5), 0)
  for (const shape of [poolCushions, poolJaws]) {
    if (shape.type !== 'cmpd') continue
    for (const part of shape.subShapes) {
      if (part.shape.type !== 'hull') continue
      const corners = part.shape.points.flatMap(p => [p[0] + part.tm[9] + 50, p[1] + part.tm[10] + 50, p[2]])
      place(ColliderDesc.convexHull(Float32Array.from(corners))!, 0.92)
    }
  }
  const balls = Array.from(f.balls.subarray(0, f.ballCount), id => {
    const body = world.createRigidBody(RigidBodyDesc.dynamic().setTranslation(f.x[id], f.y[id], f.z[id]))
    world.createCollider(
      ColliderDesc.ball(f.r[id]).setMass(ballBT.mass).setRestitution(ballBT.restitution).setFriction(0.2),
      body,
    )
    return body
  })
  return { world, cue: balls[0] }
}

/** How many times faster a whole break runs than in a general engine at 4 steps a frame. */
async function physicsRatio() {
  await init()
  const start = rackedTable()
  const f = makeField(start.gravity)
  const ours = () => {
    copyField(f, start)
    strike(f, f.balls[0], [22, 0.3, 0], [0, 0, 0])
    return time(() => {
      for (let n = 0; n < TICKS; n++) tick(f)
    })
  }
  const theirs = () => {
    const { world, cue } = referenceWorld(start)
    cue.setLinvel({ x: 88, y: 1.2, z: 0 }, true)
    const ms = time(() => {
      for (let n = 0; n < TICKS * 4; n++) world.step()
    })
    world.free()
    return ms
  }
  for (let n = 0; n < 100; n++) ours()
  theirs()
  const rounds = Array.from({ length: 5 }, () => theirs() / median(Array.from({ length: 21 }, ours)))
  return { name: 'physics-ratio', value: median(rounds), unit: 'times a general engine', atLeast: 40 }
}

/** Strokes of a search on a full table that are played to their end within its time budget. */
function shotSearch() {
  const start = rackedTable()
  const random = seededRandom(5)
  const f = makeField(start.gravity)
  const play = (from: Field) => {
    copyField(f, from)
    const stroke = randomStroke(random)
    strike(f, f.balls[0], stroke.speed, stroke.trq)
    do tick(f)
    while (movingCount(f) > 0)
  }
  // Balls all over the table, as in a game.
  play(start)
  const table = makeField(start.gravity)
  copyField(table, f)
  const rounds = Array.from({ length: 150 }, () => {
    const end = performance.now() + SEARCH
    let strokes = 0
    for (; performance.now() < end; strokes++) play(table)
    return strokes
  })
  // Other load on the machine can only lower a result.
  const best = rounds.slice(50).sort((a, b) => b - a)
  return { name: 'shot-search', value: best[10], unit: 'strokes in 8 ms' }
}

export const benches = [async () => [await physicsRatio()], () => [shotSearch()]]
