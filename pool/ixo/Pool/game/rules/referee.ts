import type { GameTexts } from '../../txt/game.ts'
import { Log } from './log.ts'
import { Logic } from './logic.ts'
import type { Checker, FloorLog, HitType, PocketLog, ShotLog } from './types.ts'

/** Key of the text that announces a foul. */
export type Foul = keyof GameTexts['Logic']

/** What has happened in a shot, as far as its log has been read. */
export interface Shot {
  /** What the shooter played at, as the type that he had at the stroke. */
  type: HitType
  /** Seat of the shooter. The turn may have passed since. */
  seat: number
  /** The pocket that was called; -1 for none. */
  called: number
  legal: boolean
  endGame: boolean
  /** The cue ball is off the table. */
  cueOff: boolean
  /** The first ball that the cue ball has hit; -1 for none. */
  firstHit: number
  firstDrop: number
  /** All potted balls, including the cue ball. */
  drops: number[]
  /** Number of pots that count. */
  pots: number
  /** Number of contacts with cushions after the first ball was hit. */
  cushions: number
  /** The cue ball has met a cushion before any ball. */
  bank: boolean
  /** Number of fast pots. `stop` and `just` count balls that only just fell. */
  fast: number
  stop: number
  just: number
}

/** Reads a shot's log for pool and snooker alike: first contact, pots, cushions, fouls and the turn's statistics. */
export abstract class Referee extends Logic {
  /** The foul when the cue ball jumps off the table. Without one, no text is shown. */
  protected readonly cueJumpFoul?: Foul
  protected readonly rejectedFoul?: Foul

  /** Called when a ball was potted, which is the last of `shot.drops`. Returns true when the pot counts. */
  protected abstract judgePot(log: PocketLog, shot: Shot): boolean
  /** Called when an object ball has jumped off the table. */
  protected judgeJump(_ball: number, _shot: Shot) {}

  /** Reads the log of a shot that has ended. Afterwards the cue ball counts as in play again. */
  protected readShot(): Shot {
    const shot = this.#startJudging()
    for (const log of this.shootLogs) this.#read(log, shot)
    const { cueBall } = this
    if (shot.legal && cueBall.dropped) this.#loseCue(shot, '白球落袋')
    cueBall.dropped = cueBall.floored = 0
    return shot
  }

  #startJudging(): Shot {
    if (this.roundLog) this.roundLog.runtime = this.gameEnv.game.getTimer() - this.shootTime
    this.playerSwitched = this.foulMarked = false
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
    const check = (checker: Checker) => this.listener?.startCheckLog?.(this, this.shootLogs, checker)
    this.#runStageCheck(shot, check, this.rejectedFoul)
    return shot
  }

  /** Lets the stage's own checks call a foul or end the game. */
  #runStageCheck(shot: Shot, question: (checker: Checker) => void, key?: Foul) {
    const checker: Checker = { legal: 1, endGame: 0 }
    question(checker)
    if (!checker.legal) this.foul(shot, key)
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
    shot.drops.push(ball)
    if (ball === 0) this.#loseCue(shot, '白球落袋')
    else if (shot.firstDrop < 0) shot.firstDrop = ball
    const legal = this.judgePot(log, shot) ? 1 : 0
    roundLog?.ballDrops.push({ ball, time, pos, legal, pocket: this.gameEnv.pos2Pocket(pos) })
    if (!legal) {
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
    if (ball === 0) this.#loseCue(shot, this.cueJumpFoul)
    else if (!shot.drops.includes(ball)) this.judgeJump(ball, shot)
  }

  #loseCue(shot: Shot, key?: Foul) {
    shot.cueOff = true
    this.foul(shot, key)
  }

  /** Makes the shot a foul. Only the first foul with a text is announced. */
  protected foul(shot: Shot, key?: Foul) {
    shot.legal = false
    this.playerBages[shot.seat].allLegal = 0
    if (key) this.markFoul(this.ixo.txtLib.Logic[key])
  }

  /** Makes a legal shot a foul if one of these faults is true. The first one gives the text. */
  protected checkFouls(shot: Shot, ...faults: readonly (readonly [fault: boolean, key: Foul])[]) {
    const found = shot.legal && faults.find(([fault]) => fault)
    if (found) this.foul(shot, found[1])
  }

  /** Adds the shot's pots to the run of the player who shot. */
  protected addRun({ pots, seat }: Shot) {
    const bages = this.playerBages[seat]
    this.curCombo += pots
    bages.curCombo += pots
    this.maxCombo = Math.max(this.maxCombo, this.curCombo)
    bages.maxCombo = Math.max(bages.maxCombo, bages.curCombo)
  }

  /** Whether this is a game against the computer at its level "hard", where a win earns a badge. */
  protected isAgainstHard() {
    const { isOfflineGame, uiGameUI } = this.ixo
    return !!isOfflineGame && uiGameUI.startVO.rule?.codeName === 'difhard'
  }

  isPass({ firstDrop, firstHit }: Shot) {
    return firstDrop >= 0 && firstDrop !== firstHit && !this.breakShot
  }
}

/** Sorts pots by speed. A slow one counts only while no ball has met a cushion since the first contact. */
function potSpeedKind(speed: number, cushions: number): 'fast' | 'stop' | 'just' | null {
  if (speed > 20) return 'fast'
  if (cushions || speed >= 0.6) return null
  return speed < 0.2 ? 'stop' : 'just'
}
