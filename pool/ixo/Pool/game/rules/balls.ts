import type { Quat, Stage, V3 } from '#host/scene/types.ts'
import type { Page, TQZRandom } from '#host/types.ts'
import type { Ixo } from '../ixo.ts'
import type { GameEnv } from '../table/gameEnv.ts'
import { goneBall } from './records.ts'
import { type Area, freeSpot } from './spots.ts'
import {
  type Ball,
  type BallSlot,
  type Coin,
  type HitType,
  type LayoutVO,
  onTable,
  type SpotVO,
} from './types.ts'

/** Balls that are laid at random keep this much from centre to centre. */
const ROOM = 1.18
const COIN = 26

/** The balls of a game and how they come onto its table. */
export abstract class Balls {
  /** The cue ball and the others. */
  protected abstract readonly ballNum: number
  /** Balls of the low group, of the high group, and the last ball. */
  protected abstract readonly fullTypes: readonly number[]
  /** Type to which an object ball belongs. */
  protected abstract typeOf(ball: number): HitType
  /** Parts into which `random` divides 1. */
  protected readonly grain: number = 32768

  readonly page: Page
  gameEnv!: GameEnv
  stage!: Stage

  readonly ballSize: number = 1.11
  readonly ballRadius?: number
  /** Where balls may be laid at random. */
  readonly tabX = 34.58
  readonly tabY = 42.58
  readonly tabW = 30.84
  readonly tabH = 14.84

  balls: BallSlot[] = []
  coins: (Coin | null | undefined)[] = []
  cueBall!: Ball
  /** Balls in play by their type. */
  typeBallLeft: number[] = []
  randObj: TQZRandom | null = null

  constructor(readonly ixo: Ixo) {
    this.page = ixo.page
  }

  protected takeTable() {
    this.gameEnv = this.ixo.gameEnv
    this.stage = this.gameEnv.stage
  }

  random(): number {
    this.randObj ??= new this.page.tqz.TQZRandom(1977)
    return (this.randObj.getValue() % (this.grain - 1)) / this.grain
  }

  protected get radius() {
    return this.ballRadius ?? 0.55
  }
  /** Scene object of a ball. */
  protected defOf(ball: number) {
    return ball + 6
  }

  /** `keepClear`: a cue ball in hand must be placed clear of it. */
  protected putBall(n: number, pos: V3, keepClear = true): Ball {
    const { stage, gameEnv } = this
    const ball = stage.addActiveObj<Ball>(this.defOf(n), pos, 0)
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
  protected layStage(spots: readonly (SpotVO | null | undefined)[], seed?: number) {
    const { tqz } = this.page
    this.randObj = new tqz.TQZRandom(seed ?? Math.floor(tqz.random() * 32768))
    const shift = (most: number) => (2 * tqz.random() - 1) * most
    const numbers = Array.from({ length: this.ballNum }, (_, n) => n)
    for (const n of numbers) {
      const { pos, rndPos = 0 } = spots[n] ?? {}
      if (!pos) continue
      const most = Math.max(rndPos, 0)
      this.putBall(n, [pos[0]! + shift(0.01) + shift(most), pos[1]! + shift(0.01) + shift(most), this.radius])
    }
    for (const n of numbers) {
      const spot = spots[n]
      if (!spot?.rndPos || spot.pos) continue
      const { minX, minY = 0, posW = 0, posH = 0 } = spot
      this.putBall(n, this.genBallPos(minX ? { x: minX, y: minY, w: posW, h: posH } : undefined))
    }
    this.fillSlots()
  }

  /** Balls without a place are off the table; the cue ball is then in hand. */
  protected fillSlots() {
    if (!this.balls[0]) this.putBall(0, [2, 2, -5], false).startPlace()
    for (let n = 1; n < this.ballNum; n++) {
      if (this.balls[n]) continue
      this.balls[n] = goneBall(n)
      this.typeBallLeft[this.typeOf(n)]!--
    }
  }

  /** Tells the debug output where all balls lie. */
  DBOutBalls() {
    for (const ball of this.balls.filter(onTable)) {
      const [pos, rot]: number[][] = [[], []]
      ball.getSimPoseState(pos!, rot!)
      this.page.tqz.DBOut(`>>>>>>Cue-Pos-Rot-${ball.ballIdx}: [${pos}], [${rot}]`)
    }
  }

  clearBalls() {
    for (const thing of [...this.balls, ...this.coins]) {
      if (!thing || thing.deadOut) continue
      ;(thing as Ball | Coin).signAsDead()
      thing.deadOut = 1
    }
    this.balls.length = this.coins.length = 0
    if (this.gameEnv) this.gameEnv.actTgtBalls.length = 0
  }

  /** A free place on the cloth, at ball height. */
  genBallPos(area: Area = { x: this.tabX, y: this.tabY, w: this.tabW, h: this.tabH }): V3 {
    const things = [...this.balls, ...this.coins].filter(thing => thing && !thing.deadOut)
    const places = things.map(thing => (thing as Ball | Coin).getPos())
    return [...freeSpot(() => this.random(), area, places, ROOM), this.radius]
  }

  /** Brings a ball back that was held off the table. */
  protected putBack(ball: Ball, pos: V3) {
    const { cldGrp, cldMsk } = this.gameEnv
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
    const mirrored = [pos[0]!, pos[1]!, pos[2]!]
    mirrored[cushion % 2] = 2 * line - mirrored[cushion % 2]!
    return mirrored
  }

  // --------------------------------------------------------------------------------------- editors and lessons

  /** A place that is taken keeps its ball. */
  addEditBall(n: number, x: number, y: number, rot?: Quat | null): BallSlot {
    const old = this.balls[n]
    if (onTable(old)) {
      this.page.tqz.trap(`Ball ${n} lies on the table already`)
      return old
    }
    const ball = this.putBall(n, [x, y, this.radius], false)
    if (rot) ball.setSimPoseState([x, y, this.radius], rot)
    return ball
  }
  delEditBall(n: number) {
    remove(this.balls, n)
  }

  addEditCoin(coinIdx: number, x: number, y: number, _rot?: Quat | null): Coin {
    const old = this.coins[coinIdx]
    if (old && !old.deadOut) {
      this.page.tqz.trap(`Coin ${coinIdx} lies on the table already`)
      return old
    }
    const coin = this.stage.addActiveObj<Coin>(COIN, [x, y, this.radius], 0)
    this.stage.commitActiveObjCldInfo(coin)
    Object.assign(coin, { coin: 1, coinIdx, wallCldTime: 0 })
    coin.setSimStop(1)
    this.coins[coinIdx] = coin
    return coin
  }
  delEditCoin(coin: number) {
    remove(this.coins, coin)
  }

  saveStateToVO(vo: LayoutVO) {
    const poseOf = (thing: Ball | Coin) => {
      const [pos, rotq]: number[][] = [[], []]
      thing.getSimPoseState(pos!, rotq!)
      return { pos: [pos![0]!, pos![1]!, this.radius], rotq: rotq! }
    }
    vo.balls = this.balls.filter(onTable).map(ball => ({ ballId: ball.ballIdx, ...poseOf(ball) }))
    vo.coins = this.coins.flatMap(coin =>
      coin && !coin.deadOut ? [{ coinId: coin.coinIdx, ...poseOf(coin) }] : [],
    )
  }
  loadStateFmVO({ balls = [], coins = [] }: LayoutVO) {
    this.clearBalls()
    for (const { ballId, pos, rotq } of balls) this.addEditBall(ballId, pos[0]!, pos[1]!, rotq)
    for (let n = 0; n < this.ballNum; n++) this.balls[n] ??= goneBall(n)
    for (const { coinId, pos, rotq } of coins) this.addEditCoin(coinId, pos[0]!, pos[1]!, rotq)
  }
}

function remove(slots: (BallSlot | Coin)[], index: number) {
  const thing = slots[index]
  if (thing && !thing.deadOut) {
    ;(thing as Ball | Coin).signAsDead()
    thing.deadOut = 1
  }
  slots[index] = null
}
