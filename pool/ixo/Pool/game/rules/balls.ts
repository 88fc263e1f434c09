import type { Quat, V3 } from '#host/scene/types.ts'
import type { Page } from '#host/types.ts'
import type { GameEnv } from '../table/gameEnv.ts'
import { goneBall } from './records.ts'
import { type Area, freeSpot } from './spots.ts'
import { type Ball, type BallSlot, type Coin, type LayoutVO, onTable, type SpotVO } from './types.ts'

/** Least distance from centre to centre of balls that are placed at random. */
const MIN_GAP = 1.18
/** Position of the coin in the scene's `objs`. */
const COIN = 26

/** What `BallSet` needs of the rules. */
interface BallRules {
  readonly page: Page
  readonly gameEnv: GameEnv
  readonly ballNum: number
  readonly ballRadius: number
  readonly tabX: number
  readonly tabY: number
  readonly tabW: number
  readonly tabH: number
  defOf(ball: number): number
  random(): number
}

/** The balls and coins of a game as scene objects: it adds, removes, saves and restores them. */
export class BallSet {
  readonly balls: BallSlot[] = []
  readonly coins: (Coin | null | undefined)[] = []
  /** Set by the first layout. */
  cueBall!: Ball

  constructor(private readonly rules: BallRules) {}

  private get radius() {
    return this.rules.ballRadius
  }
  /** Balls and coins that still have an object. */
  #objects(): (Ball | Coin)[] {
    return [...this.balls, ...this.coins].filter(hasObject)
  }

  /** `keepClear`: a cue ball in hand must be placed clear of it. */
  putBall(n: number, pos: V3, keepClear = true): Ball {
    const { gameEnv } = this.rules
    const { stage } = gameEnv
    const ball = stage.addActiveObj<Ball>(this.rules.defOf(n), pos, 0)
    stage.commitActiveObjCldInfo(ball)
    Object.assign(ball, { ball: 1, ballIdx: n, wallCldTime: 0 })
    ball.setMotionWatch(1)
    ball.setSimStop(1)
    this.balls[n] = ball
    if (keepClear) gameEnv.actTgtBalls.push(ball)
    if (n === 0) this.cueBall = gameEnv.cueBall = ball
    return ball
  }

  /** Lays out a stage's own balls: first those with a place, then the others wherever there is room. */
  layStage(spots: readonly (SpotVO | null | undefined)[]) {
    const { tqz } = this.rules.page
    const shift = (most: number) => (2 * tqz.random() - 1) * most
    const numbers = Array.from({ length: this.rules.ballNum }, (_, n) => n)
    for (const n of numbers) {
      const { pos, rndPos = 0 } = spots[n] ?? {}
      if (!pos) continue
      const most = Math.max(rndPos, 0)
      this.putBall(n, [pos[0] + shift(0.01) + shift(most), pos[1] + shift(0.01) + shift(most), this.radius])
    }
    for (const n of numbers) {
      const spot = spots[n]
      if (!spot?.rndPos || spot.pos) continue
      const { minX, minY = 0, posW = 0, posH = 0 } = spot
      this.putBall(n, this.genBallPos(minX ? { x: minX, y: minY, w: posW, h: posH } : undefined))
    }
  }

  /** Marks balls without a place as off the table; the cue ball is then in hand. Returns the missing object balls. */
  fillSlots(): number[] {
    const missing: number[] = []
    if (!this.balls[0]) this.putBall(0, [2, 2, -5], false).startPlace()
    for (let n = 1; n < this.rules.ballNum; n++) {
      if (this.balls[n]) continue
      this.balls[n] = goneBall(n)
      missing.push(n)
    }
    return missing
  }

  /** Prints the poses of all balls to the debug output. Uncalled. */
  DBOutBalls() {
    for (const ball of this.balls.filter(onTable)) {
      const [pos, rot]: number[][] = [[], []]
      ball.getSimPoseState(pos, rot)
      this.rules.page.tqz.DBOut(`>>>>>>Cue-Pos-Rot-${ball.ballIdx}: [${pos}], [${rot}]`)
    }
  }

  clearBalls() {
    for (const obj of this.#objects()) destroy(obj)
    this.balls.length = this.coins.length = 0
    this.rules.gameEnv.actTgtBalls.length = 0
  }

  /** A free place on the cloth, at ball height. */
  genBallPos(within?: Area): V3 {
    const { tabX: x, tabY: y, tabW: w, tabH: h } = this.rules
    const area = within ?? { x, y, w, h }
    const places = this.#objects().map(obj => obj.getPos())
    return [...freeSpot(() => this.rules.random(), area, places, MIN_GAP), this.radius]
  }

  /** Respots a ball that was held off the table. */
  putBack(n: number, pos: V3) {
    const ball = this.balls[n]
    if (!hasObject(ball)) return
    const { cldGrp, cldMsk } = this.rules.gameEnv
    ball.dropped = ball.floored = 0
    ball.endTest()
    ball.resetPose(pos)
    ball.setCldGrpMsk(cldGrp.DynamicObj, cldMsk.DynamicObj)
    ball.setSimStop(1)
  }

  reflectPos(pos: V3, cushion: number): V3 {
    const { radius } = this
    const line = [34 + radius, 42 + radius, 66 - radius, 58 - radius][cushion]
    if (line === undefined) return pos
    const mirrored = [pos[0], pos[1], pos[2]]
    mirrored[cushion % 2] = 2 * line - mirrored[cushion % 2]
    return mirrored
  }

  // --------------------------------------------------------------------------------------- editors and lessons

  /** Adds a ball in an editor or a lesson. One that lies on the table already stays where it is. */
  addEditBall(n: number, x: number, y: number, rot?: Quat | null): BallSlot {
    const old = this.balls[n]
    if (onTable(old)) {
      this.rules.page.tqz.trap(`Ball ${n} lies on the table already`)
      return old
    }
    const ball = this.putBall(n, [x, y, this.radius], false)
    if (rot) ball.setSimPoseState([x, y, this.radius], rot)
    return ball
  }
  delEditBall(n: number) {
    remove(this.balls, n)
  }

  addEditCoin(coinIdx: number, x: number, y: number): Coin {
    const old = this.coins[coinIdx]
    if (old && !old.deadOut) {
      this.rules.page.tqz.trap(`Coin ${coinIdx} lies on the table already`)
      return old
    }
    const coin = this.rules.gameEnv.stage.addActiveObj<Coin>(COIN, [x, y, this.radius], 0)
    this.rules.gameEnv.stage.commitActiveObjCldInfo(coin)
    Object.assign(coin, { coin: 1, coinIdx, wallCldTime: 0 })
    coin.setSimStop(1)
    this.coins[coinIdx] = coin
    return coin
  }
  delEditCoin(coin: number) {
    remove(this.coins, coin)
  }

  saveStateToVO(vo: LayoutVO) {
    const poseOf = (obj: Ball | Coin) => {
      const [pos, rotq]: number[][] = [[], []]
      obj.getSimPoseState(pos, rotq)
      return { pos: [pos[0], pos[1], this.radius], rotq }
    }
    vo.balls = this.balls.filter(onTable).map(ball => ({ ballId: ball.ballIdx, ...poseOf(ball) }))
    vo.coins = this.coins.flatMap(coin =>
      coin && !coin.deadOut ? [{ coinId: coin.coinIdx, ...poseOf(coin) }] : [],
    )
  }
  loadStateFmVO({ balls = [], coins = [] }: LayoutVO) {
    this.clearBalls()
    for (const { ballId, pos, rotq } of balls) this.addEditBall(ballId, pos[0], pos[1], rotq)
    for (let n = 0; n < this.rules.ballNum; n++) this.balls[n] ??= goneBall(n)
    for (const { coinId, pos } of coins) this.addEditCoin(coinId, pos[0], pos[1])
  }
}

const hasObject = (slot: BallSlot | Coin): slot is Ball | Coin => !!slot && !slot.deadOut

function destroy(obj: Ball | Coin) {
  obj.signAsDead()
  obj.deadOut = 1
}

function remove(slots: (BallSlot | Coin)[], index: number) {
  const obj = slots[index]
  if (hasObject(obj)) destroy(obj)
  slots[index] = null
}
