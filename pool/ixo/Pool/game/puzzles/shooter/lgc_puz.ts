import type { Placed, V3 } from '#host/scene/types.ts'
import type { Ixo } from '../../ixo.ts'
import { Log } from '../../rules/log.ts'
import { blueLine, ceilingBeam, fieldBlast } from '../effects.ts'
import { type FieldListener, FieldLogic } from '../fieldLogic.ts'
import { BALL_Z } from '../fieldScene.ts'
import { Code, foundBalls, type Piece } from '../pieces.ts'
import { Dealer } from './dealer.ts'

/** What a fired ball has hit. The ceiling counts as a ball, but for a laser as a wall. */
export const Hit = { wall: Log.cushion, ball: Log.ball, target: 10, laserWall: 11, laserBall: 12 } as const

export const LAUNCHER: V3 = [58, 50, BALL_Z]
const WAITING: V3 = [58, 45, BALL_Z]
const ENTRY: V3 = [58, 35, BALL_Z]
const SPEED = 20
const FEED_RATE = 3
/** ms until the first two balls are dealt. */
const FIRST_DEAL = 500
/** Ticks from a hit until the field is judged. */
const JUDGE_TICKS = 15
const RING_TICKS = 3
const CHECK_TICKS = 2
const RECOIL: V3 = [-3.5, 0, 0]
/** Distance that the field moves after a shot, unless the stage says otherwise. */
const STEP = 0.5
export const BLAST_RANGE = 2.5
const MIN_GROUP = 3
const POINTS = { star: 50, coin: 20 }

const pairs = (n: number) => (n * (n - 1)) / 2

/** The ball shooter: groups of one colour pop, what no longer hangs falls, and a hit on the star wins. */
class lgcPuz extends FieldLogic {
  readonly name = 'lgcPuz'
  protected readonly advance = { front: 37, to: 36 }
  puzUI: FieldListener | null = null
  /**
   * The ball on the launcher. `nxtBall` is on its way there, `waitBall` waits beside it, and `runBall` is in flight.
   */
  aimBall: Piece | null = null
  nxtBall: Piece | null = null
  waitBall: Piece | null = null
  runBall: Piece | null = null
  #dealer = new Dealer(undefined, () => this.page.tqz.random())

  protected get playState() {
    return this.puzUI
  }

  protected override layTable() {
    const { map, ballSets } = this.rule
    this.playEffect(blueLine, [34, 42, BALL_Z], [34, 50.05, BALL_Z])
    this.playEffect(blueLine, [34, 49.95, BALL_Z], [34, 58, BALL_Z])
    if (map) this.layMap(map, true)
    if (map && !this.listener?.isEdit) {
      this.totalCoin = map.flat().filter(cell => cell?.color === Code.coin).length
      this.#dealer = new Dealer(ballSets, this.#dealer.random)
    }
    this.#drawCeiling()
    this.ixo.ixoForm.setTimeout(FIRST_DEAL, this.#dealFirst, this)
  }
  /** The line of the ceiling is tied to the star, so that it moves with the field. */
  #drawCeiling() {
    const star = this.puzMap.getBallAt(4, 0)
    if (!star) return
    for (const y of [-8, 0]) {
      this.gameEnv.effects.addEffectOnAt(this.effect(ceilingBeam), star, [-0.6, y, 0], star, [-0.6, y + 8, 0])
    }
  }
  #dealFirst() {
    this.aimBall = this.addShootBall(LAUNCHER, 2)
    this.waitBall = this.addShootBall(WAITING, 1)
  }
  addShootBall(pos: V3, fallback: number): Piece {
    return this.stage.addActiveObj<Piece>(this.#dealer.deal(fallback), pos, 0)
  }

  /** `direction`: a unit vector in the plane. */
  shootBall([x, y]: V3) {
    const { aimBall, gameEnv } = this
    if (!aimBall) return
    aimBall.setCldGrpMsk(gameEnv.cldGrp.DynamicObj, gameEnv.cldMsk.DynamicObj)
    aimBall.puzShoot([x * SPEED, y * SPEED, 0])
    this.runBall = aimBall
    this.aimBall = null
    this.nxtBall = this.waitBall
    this.nxtBall?.tgtMoveTo(LAUNCHER, FEED_RATE)
    this.waitBall = this.addShootBall(ENTRY, this.draw(3))
    this.waitBall.tgtMoveTo(WAITING, FEED_RATE)
    this.shootScore = this.shootCoin = 0
  }

  // ------------------------------------------------------------------------------------------------- contacts

  /** `kind` is a `Hit`. Only contacts of the ball in flight count. */
  override cldLog(kind: number, fired: Placed, other?: Placed | null) {
    const ball = this.runBall
    if (!ball || fired !== ball) return
    const met = other && isPiece(other) ? other : null
    if (kind === Hit.target && met) this.#takeTarget(met)
    else if (kind === Hit.laserBall && met) this.#burn(met, 1)
    else if (kind === Hit.laserWall) {
      ball.popOut(1)
      this.#endBlast()
    } else if (kind === Hit.ball && ball.bomb) this.#explode(ball)
    else if (kind === Hit.ball) this.#join(ball)
  }
  /** Pops a piece that the fired ball passes, once. */
  #burn(piece: Piece, units: number) {
    if (piece.triggered) return false
    piece.triggered = 1
    piece.popOut(1)
    this.#score(units, 1)
    return true
  }
  #takeTarget(target: Piece) {
    const { subType } = target
    if (!this.#burn(target, subType === 'Star' ? POINTS.star : subType === 'Coin' ? POINTS.coin : 0)) return
    if (subType === 'Star') this.gameEnd = 1
    else if (subType === 'Coin') {
      this.curCoin++
      this.shootCoin++
    }
  }
  /** Blows up a bomb. The star survives that, but counts as hit. */
  #explode(bomb: Piece) {
    const { puzMap } = this
    const pos = bomb.getPos()
    this.playEffect(fieldBlast, pos)
    bomb.signAsDead()
    const hit = foundBalls(puzMap, puzMap.getBallsByRange(pos[0], pos[1], BLAST_RANGE))
    for (const piece of hit) if (piece.subType !== 'Star') piece.popOut(3)
    this.#score(hit.length)
    this.#endBlast()
  }
  #endBlast() {
    this.runBall = null
    this.puzMap.applySpeed(RECOIL)
    this.#moveField(-STEP)
    this.after(JUDGE_TICKS, () => this.clearHoverBalls())
  }
  #join(ball: Piece) {
    const { cldGrp, cldMsk } = this.gameEnv
    this.runBall = null
    this.puzMap.addBall(ball)
    this.puzMap.applySpeed(RECOIL)
    this.after(JUDGE_TICKS, () => {
      ball.setCldGrpMsk(cldGrp.PuzBall ?? 0, cldMsk.PuzBall ?? 0)
      this.shootBallStoped(ball)
    })
  }

  // ------------------------------------------------------------------------------------------------ judgement

  shootBallStoped(ball: Piece) {
    const { puzMap, listener } = this
    const back = listener?.lineSub || STEP
    const group = foundBalls(puzMap, puzMap.checkPopAt(ball))
    if (group.length >= MIN_GROUP) {
      this.curCombo++
      for (const member of group) member.popOut(RING_TICKS * member.popDeep)
      this.after(RING_TICKS * Math.max(...group.map(member => member.popDeep)), () => this.clearHoverBalls())
      this.#moveField(-back)
      this.#score(pairs(group.length))
    } else if (this.#scoreLoose(back)) this.#reload()
    else {
      this.curCombo = 0
      this.aimBall = this.nxtBall
      this.checkGameEnd()
      this.#moveField(listener?.lineAdd || STEP)
    }
  }
  /** Drops loose balls after a pop, a laser or a bomb. A single one scores nothing. */
  clearHoverBalls() {
    this.#score(pairs(this.#dropLoose(STEP)))
    this.#reload()
  }
  /** Called when the fired ball has left the table. */
  OnShootBallDrop() {
    this.runBall = null
    this.curCombo = 0
    this.#moveField(STEP)
    this.#scoreLoose(STEP)
    this.#reload()
  }

  /** Balls that fall without a pop continue the combo; false when there are none. */
  #scoreLoose(back: number) {
    const count = this.#dropLoose(back)
    if (!count) return false
    this.curCombo++
    this.#score(pairs(count + 1))
    return true
  }
  #dropLoose(back: number) {
    const loose = foundBalls(this.puzMap, this.puzMap.checkHover())
    for (const piece of loose) piece.dropOut()
    if (loose.length >= MIN_GROUP) this.#moveField(-back)
    return loose.length
  }
  #reload() {
    this.aimBall = this.nxtBall
    this.after(CHECK_TICKS, () => this.checkGameEnd())
  }
  /** Moves the field towards the launcher. */
  #moveField(by: number) {
    this.puzMap.setTgtPos(this.puzMap.getTgtPos() + by)
  }
  #score(units: number, factor = Math.max(this.curCombo, 1)) {
    const points = Math.trunc(units * (this.rule.scoreUnit || 1)) * factor
    this.shootScore += points
    this.curScore += points
  }
}

export const isPiece = (obj: Placed): obj is Piece => 'puz_color' in obj

declare module '../../ixo.ts' {
  interface Ixo {
    lgcPuz: lgcPuz
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgcPuz', new lgcPuz(ixo))
