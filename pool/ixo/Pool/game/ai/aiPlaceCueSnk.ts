import type { Ixo } from '../ixo.ts'
import type { Ball } from '../rules/types.ts'
import { D } from '../snooker/table.ts'
import { FAR, PlaceSearch, type PocketVO } from './placing.ts'
import type { CuePosVO } from './types.ts'
import { along, directionTo, dot, type Point, posOf, sideOf } from './vectors.ts'

/** Places to try: the first `ON_LINE` on the baulk line, the others on the arc of the D. */
const SPOTS = 100
const ON_LINE = 50
const LINE_STEP = 0.1
const RAY_LENGTH = 30
/** Distance between the places to compare when the D is full of balls. */
const GRID = 0.2
/** Clearance beyond a ball's own size that makes a place good. */
const ROOM = 0.2

/** Places the cue ball on a snooker table, on the baulk line or in the D. It uses no random numbers. */
export class aiPlaceCueSnk extends PlaceSearch {
  /** Accepts only balls that can be played into the pocket from one end of the D at least. */
  scoreHole(ball: Ball, hole: number): PocketVO | null {
    const vo = this.ratePocket(ball, hole)
    if (!vo) return null
    const { yellow, green } = D
    const [x, y] = posOf(ball)
    const way: Point = [vo.pos[0] - x, vo.pos[1] - y, 0]
    const isBehind = (end: Point) => dot(way, [x - end[0], y - end[1], 0]) >= 0.05
    return isBehind(yellow) || isBehind(green) ? vo : null
  }

  genCuePos(ball: Ball, holeVO: PocketVO): CuePosVO | null {
    const { yellow, green, brown, radius } = D
    const pos = posOf(ball)
    for (let y = yellow[1]; y < green[1]; y += LINE_STEP) {
      const spot: Point = [yellow[0], y, pos[2]]
      if (dot(holeVO.holeDit, [pos[0] - spot[0], pos[1] - spot[1], 0]) <= -1) continue
      const { dit, rng } = directionTo(pos, spot)
      const free = this.freeFraction(ball, pos, along(pos, dit, RAY_LENGTH), 'cushions') * RAY_LENGTH
      // Rays ignore balls that touch this one, so the place itself has to be checked.
      if (free >= rng && this.clearanceAt(spot) >= this.ballSize) return { ...holeVO, cuePos: spot }
      if (pos[0] >= yellow[0]) continue
      const inD = along(pos, dit, free - LINE_STEP)
      if (directionTo(inD, brown).rng < radius && this.clearanceAt(inD) >= this.ballSize)
        return { ...holeVO, cuePos: inD }
    }
    return null
  }

  /** Place k of 100: along the line from yellow to green, then back to yellow and around the arc. */
  #spot(k: number): Point {
    const { yellow, green, brown, radius } = D
    const [x, y, z] = yellow
    if (k < ON_LINE) return [x, y + ((green[1] - y) * k) / ON_LINE, z]
    const angle = (Math.PI * (k - ON_LINE)) / ON_LINE
    return [brown[0] - Math.sin(angle) * radius, brown[1] - Math.cos(angle) * radius, z]
  }
  randomPos(): 0 | 1 {
    this.log(`AI Random looking at trun: ${this.azBall}`)
    const k = ++this.azBall
    if (k > SPOTS) {
      if (this.placeVOs.length) return this.enterPosPhase()
      this.log('Will use pure-random-mode')
      this.enter('Step3', this.accGenPos)
      return 0
    }
    const spot = this.#spot(k)
    if (this.clearanceAt(spot) < this.ballSize) return 0
    const { tgtBall, scoreRng } = this.bestOf(ball => this.#seen(ball, spot))
    return tgtBall > 0 && this.addVisible(spot, tgtBall, scoreRng) ? this.enterPosPhase() : 0
  }
  /** Score of a ball, if one side of it at least can be seen from the spot. */
  #seen(ball: Ball, spot: Point): number {
    const pos = posOf(ball)
    const { dit, rng } = directionTo(spot, pos)
    const least = this.ballSize + ROOM
    if (rng < least) return 0
    const edges = [1, -1].map(way => along(pos, sideOf(dit), way * (this.ballSize - 0.02)))
    const marks = edges.map(edge => {
      const far = directionTo(edge, spot).rng
      return far > least && this.isFree(ball, edge, spot) ? 1 - Math.min(far / FAR, 1) : 0
    })
    return Math.max(...marks)
  }

  /** Last phase, for when no ball to play at can be seen: takes any free place. */
  accGenPos(): 0 | 1 {
    this.log(`AI AccGen looking at trun: ${this.azBall}`)
    const k = ++this.azBall
    if (k > SPOTS) {
      if (!this.placeVOs.length) this.addAny(this.#roomiest())
      return this.enterPosPhase()
    }
    const spot = this.#spot(k)
    if (this.clearanceAt(spot) >= this.ballSize + ROOM) this.addAny(spot)
    if (!this.hasEnough) return 0
    this.answer(this.placeVOs)
    return 1
  }
  /** The place within the D that is farthest from all balls. */
  #roomiest(): Point {
    const { brown, radius } = D
    const balls = this.others()
    let best: { spot: Point; room: number } = { spot: brown, room: -1 }
    for (let back = 0; back < radius; back += GRID)
      for (let side = -radius; side < radius; side += GRID) {
        if (Math.hypot(back, side) >= radius) continue
        const spot: Point = [brown[0] - back, brown[1] + side, brown[2]]
        const room = this.clearanceAt(spot, balls)
        if (room > best.room) best = { spot, room }
      }
    return best.spot
  }
}

export default (ixo: Ixo) => {
  ixo.aiPlaceCue ??= aiPlaceCueSnk
}
