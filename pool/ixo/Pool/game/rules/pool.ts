import { type Foul, Referee, type Shot } from './referee.ts'
import { bonusOf, clearScore, finishScore, type Points, scoreOfPots } from './score.ts'
import type { HitType, Player, PocketLog } from './types.ts'

export type { Foul, Shot }

/** Badge for a player who has beaten the computer at its level "hard". */
export type SoloBadge = 'winSolo8Ball' | 'winSolo9Ball' | null

/** Squared distance from the called pocket within which the last ball is in it. */
const CALLED_R2 = 8

export const LOW = [1, 2, 3, 4, 5, 6, 7]
export const HIGH = [9, 10, 11, 12, 13, 14, 15]
export const ballsOfType = (type: HitType) =>
  type === -1 ? [...LOW, ...HIGH] : [...([LOW, HIGH, [8]][type] ?? [])]

/** Two players, a last ball that decides, a foul that puts the cue ball in hand: 8-ball and 9-ball. */
export abstract class PoolLogic extends Referee {
  /** The ball that ends the game. */
  protected abstract readonly lastBall: number
  protected abstract readonly wrongPocket: Foul
  protected abstract readonly soloBadge: SoloBadge
  protected abstract readonly points: Points

  /** Where the last ball was potted. */
  finBallDropPos: number[] | null = null

  /**
   * Checks the shot for this game's fouls, and sets the next state. Returns true when the shooter goes on, unless it was
   * a foul.
   */
  protected abstract judge(shot: Shot): boolean
  /** Why potting the last ball has lost the game; null when it has won. */
  protected abstract lossBy(shot: Shot): Foul | null

  logSimStoped() {
    this.finBallDropPos = null
    const shot = this.readShot()
    if (shot.endGame) {
      this.#endGame(shot)
      return
    }
    this.#chooseNextPlayer(shot, this.judge(shot))
    this.afterShot(shot)
    this.scoreShot(shot)
    this.breakShot = 0
  }

  protected judgePot({ ball, pos }: PocketLog, shot: Shot) {
    const counts = !!this.isLegalDropBall(shot.type, ball)
    this.markDropBall(ball)
    if (ball === this.lastBall) {
      this.finBallDropPos = pos
      if (this.comesBack(ball, true, shot.type)) this.lastBallBack(shot)
      else shot.endGame = true
    }
    return counts
  }

  protected override judgeJump(ball: number, shot: Shot) {
    if (ball !== this.lastBall) this.markDropBall(ball)
    else if (this.comesBack(ball, false, shot.type)) this.lastBallBack(shot)
    else {
      // Without its last ball nobody could win the game. In 9-ball it is put back.
      this.foul(shot, '黑8出台')
      shot.endGame = true
    }
  }
  /** Puts the last ball back onto a free spot. */
  protected lastBallBack(_shot: Shot) {
    this.ballSet.putBack(this.lastBall, this.ballSet.genBallPos())
  }
  // ------------------------------------------------------------------------------------------ how it goes on

  #chooseNextPlayer(shot: Shot, goesOn: boolean) {
    const { listener, newRndVO } = this
    const byUser = shot.seat === 0
    if (shot.legal && goesOn) {
      this.addRun(shot)
      if (byUser) listener?.OnUserDrop?.()
      else listener?.OnAIDrop?.()
      return
    }
    if (shot.legal) {
      if (byUser) listener?.OnAITurn?.()
      else listener?.OnUserTurn?.()
    } else {
      newRndVO.placeCue = 1
      newRndVO.pickUpCue = shot.cueOff ? 1 : 0
    }
    this.switchPlayer()
    newRndVO.userId = this.curPlayer.userId
  }

  /** Called once it is clear who goes on, for whatever else the shot changes. */
  protected afterShot(_shot: Shot) {
    this.askPocket()
  }

  protected scoreShot(shot: Shot) {
    clearScore(this.newRndVO)
    const score = scoreOfPots(this, shot)
    finishScore(this, score > 0 ? score + bonusOf(this, shot, this.points) : score)
  }

  // --------------------------------------------------------------------------------------------------- types

  protected typeOf(ball: number): HitType {
    if (ball === this.lastBall) return 2
    return ball > 8 ? 1 : 0
  }

  /** Whether the ball belongs to the type. On an open table all balls but the 8 do. */
  isLegalBall(type: HitType, ball: number): 0 | 1 {
    return (type === -1 ? ball !== 8 : ballsOfType(type).includes(ball)) ? 1 : 0
  }
  /** Gives the shooter the group of this ball, and the other player the other group. */
  setHitType(ball: number) {
    const type = ball > 8 ? 1 : 0
    this.curPlayer.setBallType(type)
    this.waitPlayer.setBallType(1 - type)
    this.curHitType = type
  }

  /** Called when a ball has left play for good. A player whose group is cleared plays at the last ball. */
  markDropBall(ball: number) {
    if (ball === 0 || ball === this.lastBall) return
    const type = this.typeOf(ball)
    this.typeBallLeft[type]--
    if (this.typeBallLeft[type] > 0) return
    for (const player of this.players) if (this.playsAt(player, type)) player.setBallType(2)
    this.curHitType = this.curPlayer.hitBallType
  }
  protected abstract playsAt(player: Player, type: HitType): boolean

  // --------------------------------------------------------------------------------------------- end of a game

  #endGame(shot: Shot) {
    this.#checkPocket(shot)
    const loss = this.lossBy(shot)
    // The potted cue ball is announced already, but the last ball would have lost the game without it, too.
    if (loss && shot.drops.includes(0)) this.ixo.uiGameUI.showInfo(this.ixo.txtLib.Logic[loss])
    else if (loss) this.foul(shot, loss)
    const { newRndVO } = this
    const own = this.playerBages[0]
    newRndVO.gameEnd = 1
    newRndVO.winner = (shot.legal ? this.curPlayer : this.waitPlayer).userId
    const userWins = shot.legal === (shot.seat === 0)
    if (userWins && this.soloBadge && this.isAgainstHard()) own[this.soloBadge] = 1
    if (!shot.legal) {
      this.gameLost()
      return
    }
    this.addRun(shot)
    this.#addEndBadges(shot)
    if (!userWins) return
    own.oneShootWin = own.lostBallRight ? 0 : 1
    own.break2Win = this.curState === 0 ? 1 : 0
    this.userWon(shot)
  }

  #checkPocket(shot: Shot) {
    const called = this.gameEnv.holePos[shot.called]
    const { finBallDropPos: pos } = this
    if (!this.needChooseHole || !called || !pos) return
    if ((pos[0] - called[0]) ** 2 + (pos[1] - called[1]) ** 2 > CALLED_R2) this.foul(shot, this.wrongPocket)
  }

  #addEndBadges(shot: Shot) {
    const bages = this.playerBages[shot.seat]
    if (!shot.pots) return
    if (shot.pots > 1) bages.oneShotMoreBalls++
    if (shot.bank) bages.wallPot++
    if (this.isPass(shot)) bages.passPot++
    if (shot.fast) bages.powerBall++
  }
  protected gameLost() {}
  protected userWon(_shot: Shot) {}
}
