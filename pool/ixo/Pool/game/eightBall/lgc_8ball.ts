import type { TQZRandom } from '#host/types.ts'
import type { Ixo } from '../ixo.ts'
import { ballsOfType, HIGH, LOW, PoolLogic, type Shot, type SoloBadge } from '../rules/pool.ts'
import { rack8Ball } from '../rules/racks.ts'
import type { Points } from '../rules/score.ts'
import type { HitType, Player, StageRule } from '../rules/types.ts'

/** Contacts with cushions that a break needs when it pots nothing. */
const BREAK_CUSHIONS = 6

/** 8-ball: each player has to pot a group, the low or the high balls, and then the 8. */
export class lgc8Ball extends PoolLogic {
  readonly name: string = 'lgc8Ball'
  readonly ballNum: number = 16
  protected readonly fullTypes = [7, 7, 1]
  protected readonly lastBall = 8
  protected readonly wrongPocket = '黑8错袋'
  protected readonly soloBadge: SoloBadge = 'winSolo8Ball'
  protected readonly points: Points = { bank: 20, pass: 20, fast: pots => 5 * pots, stop: 10 }

  override readonly hasGroups = true
  readonly ballsPos = [57, 50, 1]

  /** The break is still to come. */
  readonly st_breakHit = 0
  /** No player has a group yet. */
  readonly st_chooseBall = 1
  /** No player has a group yet, because the last shot has potted balls of both. */
  readonly st_chooseBall2 = 2
  readonly st_hitBall = 3

  protected override newBages() {
    const [own, other] = super.newBages()
    return [{ ...own, winSolo8Ball: 0 }, other]
  }

  // -------------------------------------------------------------------------------------------------- set-up

  protected rack(random: TQZRandom) {
    const { balls, apex } = rack8Ball(random)
    this.ballsPos[0] = apex
    this.page.tqz.DBOut(`Rnd-Pos: ${apex}`)
    for (const { ball, x, y } of balls) this.ballSet.putBall(ball, [x, y, this.ballRadius], ball > 0)
    this.curState = this.st_breakHit
    for (const player of this.players) player.setBallType(-1)
  }

  protected beginStage({ lgcState = 0, user_hit_type = -1, ai_hit_type = -1 }: StageRule) {
    this.curState = Math.max(lgcState, 0)
    this.#giveTypes(user_hit_type, ai_hit_type)
  }
  #giveTypes(...types: HitType[]) {
    this.players.forEach((player, i) => {
      player.setBallType(types[i])
    })
    this.curHitType = this.curPlayer.hitBallType
  }

  // -------------------------------------------------------------------------------------------- balls to play at

  isLegalHitBall(type: HitType, ball: number) {
    return this.isLegalBall(type, ball)
  }
  isLegalDropBall(type: HitType, ball: number) {
    return this.isLegalBall(type, ball)
  }

  getTgtBalls(type: HitType): number[] {
    return ballsOfType(type)
  }
  getTgtHitBalls(type: HitType) {
    return this.getTgtBalls(type)
  }
  getTgtDropBalls(type: HitType) {
    return this.getTgtBalls(type)
  }
  override barBalls() {
    return [...LOW, ...HIGH]
  }
  protected override markedBalls() {
    return this.curState === this.st_hitBall ? this.getTgtBalls(this.curHitType) : []
  }

  protected playsAt(player: Player, type: HitType) {
    return player.hitBallType === type
  }

  override setHitType(ball: number) {
    super.setHitType(ball)
    this.listener?.OnHitType?.(this, this.players[0].hitBallType)
  }

  override switchPlayer() {
    super.switchPlayer()
    this.#checkCleared()
  }
  /** A player who has no ball of his group left plays at the 8. */
  #checkCleared() {
    const { curPlayer } = this
    if (this.typeBallLeft[curPlayer.hitBallType] < 1) curPlayer.setBallType(2)
    this.curHitType = curPlayer.hitBallType
  }

  // -------------------------------------------------------------------------------------------------- judgement

  /** If the stage wants it, an 8 that is potted before its time is put back on the table. */
  override comesBack(ball: number, _potted: boolean, type: HitType) {
    return ball === 8 && !!this.listener?.keep8Ball && (type === 0 || type === 1)
  }
  protected override lastBallBack(shot: Shot) {
    this.foul(shot, '黑8落袋重置')
    super.lastBallBack(shot)
  }

  protected lossBy({ type, firstHit }: Shot) {
    if (type !== 2 && this.curState !== this.st_breakHit) return '黑8提前落袋'
    return this.isLegalHitBall(type, firstHit) ? null : '白球撞错'
  }
  protected override gameLost() {
    this.newRndVO.placeCue = 1
  }

  protected judge(shot: Shot): boolean {
    if (this.curState === this.st_chooseBall2) return this.judgeOpen(shot)
    const { type, firstHit, cushions } = shot
    const isBreak = this.curState === this.st_breakHit
    const weak = shot.firstDrop < 0 && cushions < (isBreak ? BREAK_CUSHIONS : 1)
    this.checkFouls(
      shot,
      [firstHit < 0, '白球打空'],
      [!this.isLegalHitBall(type, firstHit), '白球撞错'],
      [weak, isBreak ? '力度太轻' : '力度太轻2'],
    )
    const potted = shot.firstDrop >= 0
    if (isBreak) this.#openTable()
    else if (this.curState === this.st_chooseBall) {
      if (shot.legal && potted) this.#chooseBy(shot)
    } else return shot.pots > 0
    return potted
  }

  /** After the break nobody has a group, unless the stage gives them out. */
  #openTable() {
    const { breakHitState, breakUserType = -1, breakAIType = -1 } = this.listener?.rule ?? {}
    this.curState = breakHitState || this.st_chooseBall
    if (breakHitState) this.#giveTypes(breakUserType, breakAIType)
  }

  /** The first potted ball decides the groups, unless balls of both were potted. */
  #chooseBy({ drops, firstDrop }: Shot) {
    if (isMixed(drops)) {
      this.curState = this.st_chooseBall2
      return
    }
    this.setHitType(firstDrop)
    this.curState = this.st_hitBall
  }

  /**
   * For the shot after one that has potted balls of both groups: the ball that it hits first decides, unless several
   * fall again.
   */
  protected judgeOpen(shot: Shot): boolean {
    const { firstHit, firstDrop, drops, cushions } = shot
    this.checkFouls(shot, [firstHit < 0, '白球打空'])
    if (!shot.legal) return false
    if (drops.length > 1) {
      if (!isMixed(drops)) this.#chooseBy(shot)
      return true
    }
    this.setHitType(firstHit)
    this.curState = this.st_hitBall
    this.checkFouls(shot, [firstDrop < 0 && !cushions, '力度太轻2'])
    return firstDrop >= 0 && !!this.isLegalDropBall(this.curHitType, firstDrop)
  }

  protected override afterShot(shot: Shot) {
    super.afterShot(shot)
    this.#checkCleared()
  }
}

const isMixed = (balls: readonly number[]) => balls.some(ball => ball > 8 !== balls[0] > 8)

declare module '../ixo.ts' {
  interface Ixo {
    lgc8Ball: lgc8Ball
  }
}
export default (ixo: Ixo) => ixo.addLogic('lgc8Ball', new lgc8Ball(ixo))
