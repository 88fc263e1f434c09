import type { Ixo } from '../ixo.ts'
import { freeSpot } from '../rules/spots.ts'
import type { Ball } from '../rules/types.ts'
import { FAR, PlaceSearch, type PocketVO } from './placing.ts'
import type { CuePosVO } from './types.ts'
import { along, directionTo, type Point, posOf } from './vectors.ts'

/** Random places to try behind one ball. `SPOTS` is the number to try anywhere on the table. */
const TRIES = 20
const SPOTS = 150
/** A ball this close to its pocket is played straight into it. */
const NEAR = 1.5
/** Shortest free distance behind a ball at which the cue ball may be placed. */
const LEAST = 2
const RAY_LENGTH = 30
/** Greatest distance of the cue ball from the ball that it plays. Beyond `LOOSE` the distance is varied at random. */
const MOST = 10
const LOOSE = 6

/** Places the cue ball on a pool table, anywhere within the given bounds. */
class aiPlaceCue extends PlaceSearch {
  #random() {
    return this.ixo.page.tqz.random()
  }

  scoreHole(ball: Ball, hole: number): PocketVO | null {
    const vo = this.ratePocket(ball, hole)
    if (!vo || directionTo(posOf(ball), vo.pos).rng >= NEAR) return vo
    const [nx, ny] = this.gameEnv.holeNms[hole]
    return { ...vo, score: 1, scoreDit: 1, scoreRng: 1, holeDit: [-nx, -ny, 0] }
  }

  genCuePos(ball: Ball, holeVO: PocketVO): CuePosVO | null {
    const pos = posOf(ball)
    const [x, y] = holeVO.holeDit
    for (let i = 0; i < TRIES; i++) {
      const turn = (this.#random() - 0.5) * 0.6
      const [cos, sin] = [Math.cos(turn), Math.sin(turn)]
      const back: Point = [sin * y - cos * x, -sin * x - cos * y, 0]
      const way = this.freeFraction(ball, pos, along(pos, back, RAY_LENGTH), 'cushions') * RAY_LENGTH
      const free = Math.min(way, this.#distanceInBounds(pos, back))
      if (free < LEAST) continue
      const far = Math.min(free, MOST)
      const cuePos = along(pos, back, far > LOOSE ? far - 3 * this.#random() : far)
      if (this.#isLegal(cuePos)) return { ...holeVO, cuePos }
    }
    return null
  }

  /** How far a point can move before it leaves the bounds, which are the cushions, the pockets or the head string. */
  #distanceInBounds([x, y]: Point, [dx, dy]: Point) {
    const { tabMinX, tabMaxX, tabMinY, tabMaxY } = this.bounds
    const wayX = ((dx > 0 ? tabMaxX : tabMinX) - x) / dx
    const wayY = ((dy > 0 ? tabMaxY : tabMinY) - y) / dy
    return Math.min(dx ? wayX : RAY_LENGTH, dy ? wayY : RAY_LENGTH)
  }
  /** Rays ignore balls that touch the first one, so the place at a ray's end may be taken. */
  #isLegal(spot: Point) {
    const { tabMinX, tabMaxX, tabMinY, tabMaxY, testBallR2 } = this.bounds
    const [x, y] = spot
    const isInside = x >= tabMinX && x <= tabMaxX && y >= tabMinY && y <= tabMaxY
    return isInside && this.clearanceAt(spot) ** 2 >= testBallR2
  }

  randomPos(): 0 | 1 {
    this.log(`AI Random looking at trun: ${this.azBall}`)
    const spot = this.#freeSpot()
    if (++this.azBall > SPOTS) {
      // No ball to play at can be seen from anywhere. Takes any place, so that the turn goes on.
      if (!this.placeVOs.length) this.addAny(spot)
      return this.enterPosPhase()
    }
    const { tgtBall, scoreRng } = this.bestOf(ball => {
      const { rng } = directionTo(posOf(ball), spot)
      return rng > LEAST && this.isFree(ball, posOf(ball), spot) ? 1 - Math.min(rng / FAR, 1) : 0
    })
    return tgtBall > 0 && this.addVisible(spot, tgtBall, scoreRng) ? this.enterPosPhase() : 0
  }
  #freeSpot(): Point {
    const { tabMinX: x, tabMaxX, tabMinY: y, tabMaxY, testBallR2 } = this.bounds
    const balls = this.gameEnv.actTgtBalls.map(ball => ball.getPos())
    const area = { x, y, w: tabMaxX - x, h: tabMaxY - y }
    return [
      ...freeSpot(() => this.#random(), area, balls, Math.sqrt(testBallR2)),
      this.logic.ballRadius ?? 0.55,
    ]
  }
}

declare module '../ixo.ts' {
  interface Ixo {
    aiPlaceCue: new (...args: ConstructorParameters<typeof aiPlaceCue>) => PlaceSearch
  }
}
export default (ixo: Ixo) => {
  ixo.aiPlaceCue ??= aiPlaceCue
}
