import type { GameTexts } from '../../txt/game.ts'
import { Log } from './log.ts'
import { Logic } from './logic.ts'
import { bonusOf, clearScore, finishScore, type Points, scoreOfPots } from './score.ts'
import type { Checker, FloorLog, HitType, Player, PocketLog, ShotLog } from './types.ts'

/** Names the text of a foul. */
export type Foul = keyof GameTexts['Logic']

/** What a shot has done so far, read from its log. */
export interface Shot {
  /** Type that the shooter had at the stroke. */
  type: HitType
  /** His seat, which the turn may leave. */
  seat: number
  /** Pocket that was called, -1 for none. */
  called: number
  legal: boolean
  endGame: boolean
  /** The cue ball is off the table. */
  cueOff: boolean
  /** First ball that the cue ball met, and first one potted; -1 for none. */
  firstHit: number
  firstDrop: number
  /** All balls potted, the cue ball among them. */
  drops: number[]
  /** Pots that count. */
  pots: number
  /** Touches of cushions after the first ball was met. */
  cushions: number
  /** A cushion came before any ball. */
  bank: boolean
  /** Pots by how fast the ball fell. */
  fast: number
  stop: number
  just: number
}

/** Badge of who has beaten the strongest computer. */
export type SoloBadge = 'winSolo8Ball' | 'winSolo9Ball' | null

/** Squared distance from the called pocket within which the last ball is in it. */
const CALLED_R2 = 8

/** Two players, a last ball that decides, a foul that puts the cue ball in hand: 8-ball and 9-ball. */
export abstract class PoolLogic extends Logic {
  /** The ball that ends the game, and the text for one in another pocket than the called one. */
  protected abstract readonly lastBall: number
  protected abstract readonly wrongPocket: Foul
  protected abstract readonly soloBadge: SoloBadge
  protected abstract readonly points: Points

  /** Where the last ball went in. */
  finBallDropPos: number[] | null = null

  /** Tests the shot for the fouls of this game and sets the next state. True: the shooter may go on. */
  protected abstract judge(shot: Shot): boolean
  /** Was the last ball potted as it must be? */
  protected abstract wins(shot: Shot): boolean

  logSimStoped() {
    const shot = this.#startJudging()
    for (const log of this.shootLogs) this.#read(log, shot)
    const { cueBall } = this
    if (shot.legal && cueBall.dropped) this.#loseCue(shot, '白球落袋')
    cueBall.dropped = cueBall.floored = 0
    if (shot.endGame) {
      this.#endGame(shot)
      return
    }
    this.#chooseNextPlayer(shot, this.judge(shot))
    this.afterShot(shot)
    this.scoreShot(shot)
    this.breakShot = 0
  }

  #startJudging(): Shot {
    if (this.roundLog) this.roundLog.runtime = this.gameEnv.game.getTimer() - this.shootTime
    this.playerSwitched = this.foulMarked = false
    this.finBallDropPos = null
    const shot: Shot = {
      type: this.curPlayer.hitBallType,
      seat: this.curPlayerIdx,
      called: this.tgtHole,
      legal: true,
      endGame: false,
      cueOff: false,
      firstHit: -1,
      firstDrop: -1,
      drops: [],
      pots: 0,
      cushions: 0,
      bank: false,
      fast: 0,
      stop: 0,
      just: 0,
    }
    this.tgtHole = -1
    this.#runStageCheck(shot, checker => this.listener?.startCheckLog?.(this, this.shootLogs, checker))
    return shot
  }

  /** Lets the stage's own checks call a foul or end the game. */
  #runStageCheck(shot: Shot, question: (checker: Checker) => void) {
    const checker: Checker = { legal: 1, endGame: 0 }
    question(checker)
    if (!checker.legal) this.foul(shot)
    if (checker.endGame) shot.endGame = true
  }

  #read(log: ShotLog, shot: Shot) {
    const { roundLog } = this
    if (log.log === Log.cushion) {
      if (roundLog && !shot.cushions) roundLog.wallHit_1st = log
      if (shot.firstHit >= 0) shot.cushions++
      else shot.bank = true
      if (roundLog) roundLog.wallHitNum++
      if (roundLog && shot.bank) roundLog.idrtShoot = 1
    } else if (log.log === Log.ball) {
      if (shot.firstHit < 0) {
        shot.firstHit = Math.max(log.ball1, log.ball2)
        const speed = log.ball1 ? log.speed2 : log.speed1
        if (roundLog) roundLog.hitBall_1st = { ball: shot.firstHit, speed, time: log.time }
      }
      if (roundLog) roundLog.ballCldNum++
    } else if (log.log === Log.pocket) this.#readPot(log, shot)
    else if (log.log === Log.floor) this.#readFall(log, shot)
    this.#runStageCheck(shot, checker => this.listener?.checkLog?.(this, log, checker))
  }

  #readPot(log: PocketLog, shot: Shot) {
    const { ball, pos, time, speed } = log
    const { roundLog } = this
    const counts = this.isLegalDropBall(shot.type, ball)
    shot.drops.push(ball)
    if (ball && shot.firstDrop < 0) shot.firstDrop = ball
    roundLog?.ballDrops.push({ ball, time, pos, legal: counts, pocket: this.gameEnv.pos2Pocket(pos) })
    this.markDropBall(ball)
    if (ball === 0) this.#loseCue(shot, '白球落袋')
    else if (ball === this.lastBall) {
      this.finBallDropPos = pos
      if (this.comesBack(ball, true, shot.type)) this.lastBallBack(shot)
      else shot.endGame = true
    }
    if (!counts) {
      if (roundLog) roundLog.badBallDropNum++
      return
    }
    shot.pots++
    if (roundLog) roundLog.legalBallDropNum++
    const kind = potSpeedKind(speed, shot.cushions)
    if (!kind) return
    shot[kind]++
    if (roundLog) roundLog[`${kind === 'fast' ? 'speed' : kind}Ball`]++
  }

  #readFall({ ball }: FloorLog, shot: Shot) {
    if (ball === 0) this.#loseCue(shot)
    else if (shot.drops.includes(ball)) return
    // It jumped off the table.
    else if (ball !== this.lastBall) this.markDropBall(ball)
    else if (this.comesBack(ball, false, shot.type)) this.lastBallBack(shot)
    else {
      // Without it nobody could win any more.
      this.foul(shot)
      shot.endGame = true
    }
  }
  /** The last ball comes back onto a free spot. */
  protected lastBallBack(_shot: Shot) {
    this.ballSet.putBack(this.lastBall, this.ballSet.genBallPos())
  }
  #loseCue(shot: Shot, key?: Foul) {
    shot.cueOff = true
    this.foul(shot, key)
  }

  /** Only the first foul with a text is shown; all count. */
  protected foul(shot: Shot, key?: Foul) {
    shot.legal = false
    this.playerBages[shot.seat].allLegal = 0
    if (key) this.markFoul(this.ixo.txtLib.Logic[key])
  }

  /** The first of these faults makes a legal shot a foul. */
  protected checkFouls(shot: Shot, ...faults: readonly (readonly [fault: boolean, key: Foul])[]) {
    const found = shot.legal && faults.find(([fault]) => fault)
    if (found) this.foul(shot, found[1])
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

  /** What else a shot changes, once it is clear who goes on. */
  protected afterShot(_shot: Shot) {
    this.askPocket()
  }

  /** The shot's pots lengthen the run of the player who shot. */
  protected addRun({ pots, seat }: Shot) {
    const bages = this.playerBages[seat]
    this.curCombo += pots
    bages.curCombo += pots
    this.maxCombo = Math.max(this.maxCombo, this.curCombo)
    bages.maxCombo = Math.max(bages.maxCombo, bages.curCombo)
  }

  protected scoreShot(shot: Shot) {
    clearScore(this.newRndVO)
    const score = scoreOfPots(this, shot)
    finishScore(this, score > 0 ? score + bonusOf(this, shot, this.points) : score)
  }

  isPass({ firstDrop, firstHit }: Shot) {
    return firstDrop >= 0 && firstDrop !== firstHit && !this.breakShot
  }

  // --------------------------------------------------------------------------------------------------- types

  protected typeOf(ball: number): HitType {
    if (ball === this.lastBall) return 2
    return ball > 8 ? 1 : 0
  }

  /** A ball has left play for good. Who has no other left than the last one plays at that. */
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
    if (!this.wins(shot)) this.foul(shot)
    this.#checkPocket(shot)
    const { newRndVO, ixo } = this
    const solo = ixo.isOfflineGame && ixo.uiGameUI.startVO?.rule?.codeName === 'difhard'
    const own = this.playerBages[0]
    newRndVO.gameEnd = 1
    newRndVO.winner = (shot.legal ? this.curPlayer : this.waitPlayer).userId
    const userWins = shot.legal === (shot.seat === 0)
    if (solo && userWins && this.soloBadge) own[this.soloBadge] = 1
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

/** Speeds at which a ball falls. A slow ball is one that came straight, without a cushion after the contact. */
function potSpeedKind(speed: number, cushions: number): 'fast' | 'stop' | 'just' | null {
  if (speed > 20) return 'fast'
  if (cushions || speed >= 0.6) return null
  return speed < 0.2 ? 'stop' : 'just'
}
