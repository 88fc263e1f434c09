import type { Placed, V3 } from '#host/scene/types.ts'
import type { TQZRandom } from '#host/types.ts'
import { type CoinLayout, MAX_ITEMS, type WallItem } from '#pool/data/dlc/coinLayout.ts'
import { lgcPlayer8Ball } from '../rules/lgc_player8ball.ts'
import { Log } from '../rules/log.ts'
import { Logic } from '../rules/logic.ts'
import { randomFraction } from '../rules/racks.ts'
import { newRoundLog } from '../rules/records.ts'
import {
  type Ball,
  type ContactKind,
  type GostVO,
  type HitType,
  onTable,
  type Player,
  type RndVO,
  type RoundEntry,
  type RoundLog,
  type RoundSnap,
  type RoundStateVO,
  type SpotVO,
} from '../rules/types.ts'
import { CoinProps } from '../scenes/coinProps.ts'
import { sessionOf } from '../screen.ts'
import type { SoloRules } from '../story/stageRecord.ts'
import {
  bounceCoin,
  type CoinKind,
  coinStates,
  collectCoin,
  explodeBomb,
  fadeCoin,
  isTableCoin,
  liveCoins,
  placeCoin,
  riseCoin,
  type TableCoin,
} from './coins.ts'
import { LaserWalls } from './laserWalls.ts'
import { earnedPoints, foulPoints, runPoints } from './points.ts'
import { reportShot, type ShotReport } from './shotReport.ts'

/**
 * Rules of games for one player who pots balls for points, among coins, bombs, blocks and laser walls. A variant
 * overrides steps: of the set-up (`layTable`, `layBalls`, `layCoins`, `layWalls`), of a running shot (`takeCoin`,
 * `hitBomb`, `cldLog`), and of the judgement (`scoreShot`, `endsStage`).
 */
export abstract class SoloLogic extends Logic implements SoloRules {
  readonly ballNum: number = 16
  protected readonly fullTypes = [0, 0, 0]
  protected override readonly randomSteps: number = 16384
  /** Largest random distance of listed balls and coins from their points. */
  protected readonly jitter: number = 0
  protected readonly eWalls = new LaserWalls()
  /** Set by the first `initGame`. */
  protected props!: CoinProps

  curScore = 0
  curShot = 0
  curCoin = 0
  totalCoin = 0
  curBomb = 0
  /** Number of coins that the running shot has touched. */
  shotCoin = 0
  shotBomb = 0
  /** Number of shots left in which shields protect the pockets, where the game has them. */
  shieldNum = 0
  #randObj2: TQZRandom | null = null

  protected typeOf(): HitType {
    return 0
  }
  protected get layout(): CoinLayout {
    return this.listener?.rule ?? {}
  }
  /** Physics steps since the stroke. */
  protected get shotTime() {
    return this.gameEnv.game.getTimer() - this.shootTime
  }

  // ----------------------------------------------------------------------------------------------------- game

  /** Begins a game. A restart keeps the player. */
  override initGame(isReset = 0) {
    if (!isReset) {
      this.props = new CoinProps(this.stage, this.gameEnv.effects)
      super.initGame()
    }
    this.playerBages = this.newBages()
    this.curScore = this.curCombo = this.maxCombo = this.curCoin = this.totalCoin = 0
    this.curBomb = this.shotCoin = this.shotBomb = 0
    this.curShot = 1
    this.curRound = -1
  }
  protected override seatPlayers(): Player[] {
    const player = new lgcPlayer8Ball(this, this.ixo.data.gameUsers[0], 0)
    player.isLocalPlayer = player.userId === sessionOf(this.appEnv)?.userId ? 1 : 0
    return [player]
  }
  /** Called before the `initGame` of a restart. A shot may still be running. */
  resetGame() {
    this.clearBalls()
    this.gameEnv.simFeild.resetMotionCounter()
    this.listener = null
  }
  override clearBalls() {
    super.clearBalls()
    this.eWalls.clear()
  }
  override switchPlayer() {}

  // --------------------------------------------------------------------------------------------------- set-up

  /** With `restore`, even round 0 is laid out from its snapshot. */
  override initRound(entry: RoundEntry, restore = false): RndVO {
    const { round, initState } = entry
    if ('balls' in initState && (round || restore)) this.initRoundX(initState, round)
    else this.initRound0(entry)
    this.curRound = round
    return this.newRndVO
  }

  override initRound0(entry: RoundEntry) {
    this.clearBalls()
    this.breakShot = 0
    this.layTable(entry)
    this.#beginRound({ tabMaxX: 42, showLine: 1 })
  }
  #beginRound(more: Partial<RndVO>) {
    this.ballSet.fillSlots()
    this.curRndVO = null
    this.curState = 0
    this.setPlayer(0)
    this.begin(more)
  }

  /** The order of the random draws is fixed, so that a seed gives one table. */
  protected layTable({ initState }: RoundEntry) {
    const { layout } = this
    const spots = layout.balls ?? layout.initBalls
    if (spots) {
      this.seed(layout.seed)
      this.layBalls(spots)
      this.layCoins(layout)
      this.layWalls(layout)
    } else this.rack(this.seed('seed' in initState ? Number(initState.seed) : 0))
  }
  /** Begins a series of random numbers. Without a seed it is different each time. */
  protected seed(seed?: number): TQZRandom {
    const { tqz } = this.page
    this.randObj = new tqz.TQZRandom(Math.trunc(seed || tqz.random() * 32768))
    return this.randObj
  }
  /** A random number from a second series, so that the first still gives the same layout. Uncalled. */
  random2(): number {
    this.#randObj2 ??= new this.page.tqz.TQZRandom(1977)
    return randomFraction(this.#randObj2, this.randomSteps)
  }
  /** Lays out table `index` of a seeded series. Each has one ball more than the last, whatever was played before. */
  protected layTableSet(index: number, seriesSeed?: number) {
    const { ballSet } = this
    const seeds = this.seed(seriesSeed || 1972)
    for (let skipped = 0; skipped < index; skipped++) seeds.getValue()
    this.randObj = new this.page.tqz.TQZRandom(seeds.getValue())
    for (let n = 1; n <= Math.min(index + 1, 15); n++) ballSet.putBall(n, ballSet.genBallPos())
    ballSet.putBall(0, ballSet.genBallPos(), false)
  }
  /** Lays out the table when the rule lists no balls. */
  protected rack(_random: TQZRandom) {}
  protected beginStage() {}

  #scatter(pos: V3, rndPos = 0): V3 {
    let [x, y] = pos
    for (const most of [this.jitter, rndPos]) {
      if (most <= 0) continue
      x += this.random() * 2 * most - most
      y += this.random() * 2 * most - most
    }
    return [x, y, this.ballRadius]
  }
  /** Lays out first the balls with a point, then the others wherever there is room. */
  protected layBalls(spots: readonly (SpotVO | null | undefined)[]) {
    const { ballSet } = this
    const listed = [...spots.slice(0, this.ballNum).entries()]
    for (const [n, spot] of listed) if (spot?.pos) ballSet.putBall(n, this.#scatter(spot.pos, spot.rndPos))
    for (const [n, spot] of listed) {
      if (!spot?.rndPos || spot.pos) continue
      const { minX: x, minY: y = 0, posW: w = 0, posH: h = 0 } = spot
      ballSet.putBall(n, ballSet.genBallPos(x ? { x, y, w, h } : undefined))
    }
  }
  protected layCoins({ coins, initCoins }: CoinLayout, most = MAX_ITEMS) {
    for (const [slot, item] of (coins ?? initCoins ?? []).slice(0, most).entries())
      if (item?.pos) this.addCoin(slot, this.#scatter(item.pos, item.rndPos), 0, item)
  }
  protected layWalls({ eWalls = [] }: CoinLayout) {
    for (const item of eWalls.slice(0, MAX_ITEMS)) if (item) this.addEWall(item)
  }

  /**
   * Adds a coin. `slot` -1 is the first free one; without `pos` the coin lies on a random free spot. `rise`: it comes
   * up through the cloth.
   */
  addCoin(slot: number, pos: V3 | null, rise: 0 | 1, kind: CoinKind = {}): TableCoin {
    const { coins } = this
    const free = coins.findIndex(coin => !coin || coin.deadOut)
    const at = slot >= 0 ? slot : free >= 0 ? free : coins.length
    const coin = placeCoin(this.props, at, pos ?? this.ballSet.genBallPos(), kind)
    this.stage.commitActiveObjCldInfo(coin)
    if (!kind.block && !kind.bomb) this.totalCoin++
    if (rise) riseCoin(coin)
    coins[at] = coin
    return coin
  }
  addEWall(item: WallItem) {
    return this.eWalls.add(this.gameEnv, this.props, item)
  }

  /** Lays out a round from its recorded state. */
  override initRoundX(state: RoundStateVO, round = 0) {
    const { balls, coins = [], score = 0, placeCue = 0, pickUpCue = 0 } = state
    this.clearBalls()
    for (const { idx, pos, rot } of balls) this.ballSet.putBall(idx, pos).setSimPoseState(pos, rot)
    for (const { idx, pos, ...kind } of coins) this.addCoin(idx, pos, 0, kind)
    this.layWalls(this.layout)
    this.curScore = score > 0 ? score : Math.max(round, 0) * 10
    this.#beginRound({ placeCue, pickUpCue })
    this.ixo.uiGameUI.updateScore()
  }

  // --------------------------------------------------------------------------------------------------- aiming

  override hideCoin() {
    for (const coin of liveCoins(this.coins)) fadeCoin(coin, 0.2)
  }
  override unhideCoin() {
    for (const coin of liveCoins(this.coins)) fadeCoin(coin, 1)
  }
  override aimCldLog(kind: ContactKind, _ball: Placed, coin: Placed) {
    if (kind === Log.coin && isTableCoin(coin)) bounceCoin(coin, this.gameEnv.game.getTimer())
  }

  /** Numbers of the object balls on the table, from the lowest. */
  protected ballsLeft(): number[] {
    return this.balls.flatMap((ball, n) => (n && onTable(ball) ? [n] : []))
  }
  isLegalHitBall(_type: HitType, ball: number): 0 | 1 {
    return ball > 0 ? 1 : 0
  }
  isLegalDropBall(type: HitType, ball: number) {
    return this.isLegalHitBall(type, ball)
  }
  getTgtHitBalls() {
    return this.ballsLeft()
      .filter(n => n < 15)
      .slice(0, 1)
  }
  getTgtBalls() {
    const next = this.getTgtHitBalls()
    return next.length ? next : [1, 2, 3, 4, 5, 6, 7, 8, 9]
  }
  getTgtDropBalls() {
    return this.ballsLeft().reverse()
  }

  // ------------------------------------------------------------------------------------------- a running shot

  override logCueShoot(speed: V3, tqr: V3, cuePos?: V3 | null, gostVO?: GostVO | null) {
    super.logCueShoot(speed, tqr, cuePos, gostVO)
    this.shotCoin = this.shotBomb = 0
    for (const ball of this.balls) if (ball) ball.wallCldTime = 0
  }

  override cldLog(kind: ContactKind, obj1: Placed, obj2?: Placed | null) {
    const ball = this.balls.find((ball): ball is Ball => ball === obj1)
    if (!ball) return
    if (kind === Log.coin && isTableCoin(obj2)) {
      if (obj2.isBomb) this.hitBomb(obj2, ball)
      else this.takeCoin(obj2, ball)
      return
    }
    super.cldLog(kind, obj1, obj2)
    const entry = this.shootLogs.at(-1)
    if (kind === Log.ball && entry?.log === Log.ball) entry.pos = (ball.ballIdx ? ball : obj2)?.getPos()
  }
  protected takeCoin(coin: TableCoin, _ball: Ball) {
    collectCoin(this.props, coin)
    this.shotCoin++
    this.ixo.uiGameUI.getCoin(this.shotTime)
  }
  protected hitBomb(bomb: TableCoin, ball: Ball) {
    explodeBomb(this.props, bomb, ball)
    this.shotBomb++
    this.ixo.uiGameUI.getBomb()
  }

  // ------------------------------------------------------------------------------------------------ judgement

  logSimStoped() {
    const { listener } = this
    const { shot, turn } = this.readShot()
    const ends = this.endsStage(shot)

    const { newRndVO: vo } = this
    const score = this.scoreShot(shot, this.earnedPoints(shot, turn))
    if (score > 0) Object.assign(turn, { goodRound: 1, combo: this.curCombo })
    if (this.countsShot(shot, ends)) this.curShot++
    vo.shotScore = score
    this.curScore = Math.max(this.curScore + score, 0)
    const { curScore, curPlayer } = this
    if (ends)
      Object.assign(vo, {
        gameEnd: 1,
        gameWin: 1,
        winner: curPlayer.userId,
        score: curScore,
        oldScore: curScore - score,
      })
    else this.breakShot = 0

    if (score < 0) listener?.OnUserFoul?.()
    else if (ends) return
    else if (score > 0) listener?.OnUserDrop?.(score)
    else listener?.OnUserTurn?.()
  }

  /** First step of a judgement: reads the log, and puts a lost cue ball into the player's hand. */
  protected readShot() {
    const { cueBall } = this
    this.roundLog ??= newRoundLog(this.getRoundSnap(), this.shootTime)
    const turn = this.roundLog
    turn.runtime = this.shotTime
    this.playerSwitched = this.foulMarked = false
    const shot = reportShot(this, turn)
    cueBall.dropped = cueBall.floored = 0
    this.newRndVO.placeCue = this.newRndVO.pickUpCue = shot.cueLost ? 1 : 0
    return { shot, turn }
  }

  /** Whether the shot ends the stage. Called before the points are counted, and may lay out more balls. */
  protected endsStage(_shot: ShotReport): boolean {
    return !this.ballsLeft().length
  }
  /** Whether the shot raises `curShot`. */
  protected countsShot({ pots, cueLost, stopped }: ShotReport, ends: boolean): boolean {
    return pots > 0 && !cueLost && !stopped && !ends
  }
  protected earnedPoints(shot: ShotReport, turn: RoundLog): number {
    return earnedPoints(this, shot, turn)
  }
  protected runBonus(): number {
    return runPoints(this.curCombo)
  }

  /** The shot's points after fouls and the run of pots. Coins count only in a shot that scores. */
  protected scoreShot(shot: ShotReport, earned: number): number {
    const { newRndVO: vo } = this
    const [bages] = this.playerBages
    vo.gotBomb = this.shotBomb ? 1 : 0
    this.curBomb += vo.gotBomb
    const score = shot.cueLost || shot.refused || vo.gotBomb ? foulPoints(earned) : earned
    if (score > 0) this.curCoin += this.shotCoin
    bages.curCombo = this.curCombo = score > 0 ? this.curCombo + shot.pots : 0
    bages.maxCombo = this.maxCombo = Math.max(this.maxCombo, this.curCombo)
    vo.comboScore = this.runBonus()
    return score + vo.comboScore
  }

  // ----------------------------------------------------------------------------------------- state of a round

  #ownState() {
    return { coins: coinStates(this.coins), score: this.curScore, hitBallType: [0, 0] }
  }
  protected override readRound(): RoundStateVO {
    return { ...super.readRound(), ...this.#ownState() }
  }
  override getRoundSnap(): RoundSnap {
    return { ...super.getRoundSnap(), ...this.#ownState() }
  }
}
