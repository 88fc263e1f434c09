import { Log, type PocketLog } from '../rules/log.ts'
import type { Checker, RoundLog } from '../rules/types.ts'
import type { SoloLogic } from './soloLogic.ts'

/** Speeds at which balls enter their pockets, as limits between fast, gentle and dying ones. */
export const FAST = 20
export const DYING = 0.2
const GENTLE = 0.6

/** What the log of a shot says. */
export interface ShotReport {
  /** The cue ball is in a pocket or off the table. */
  cueLost: boolean
  /** The stage has called the shot a foul. `stopped`: it has stopped the shot counter. */
  refused: boolean
  stopped: boolean
  /** Number of object balls potted. `fast`, `dying` and `gentle` count them by speed. */
  pots: number
  fast: number
  dying: number
  gentle: number
  /** The first ball that was hit; 0 for none. */
  firstHit: number
  firstPot: number
  /** The cue ball has met a cushion before the first ball. */
  bank: boolean
  /** Number of contacts with cushions after the first ball. */
  cushions: number
}

/** Reads the shot's log, with the stage's hooks, and fills the turn's statistics. */
export function reportShot(logic: SoloLogic, turn: RoundLog): ShotReport {
  const { listener, shootLogs } = logic
  const shot: ShotReport = {
    cueLost: !!logic.cueBall.dropped,
    refused: false,
    stopped: false,
    pots: 0,
    fast: 0,
    dying: 0,
    gentle: 0,
    firstHit: 0,
    firstPot: 0,
    bank: false,
    cushions: 0,
  }
  const checker: Checker = { legal: 1, endGame: 0 }
  const hear = () => {
    shot.refused ||= !checker.legal
    shot.stopped ||= !!checker.endGame
    checker.legal = 1
  }
  listener?.startCheckLog?.(logic, shootLogs, checker)
  hear()
  for (const entry of shootLogs) {
    if (entry.log === Log.cushion) {
      if (!shot.cushions) turn.wallHit_1st = entry
      turn.wallHitNum++
      if (shot.firstHit) shot.cushions++
      else shot.bank = true
    } else if (entry.log === Log.ball) {
      const { ball1, ball2, speed1, speed2, pos, time } = entry
      if (!shot.firstHit) {
        shot.firstHit = Math.max(ball1, ball2)
        turn.hitBall_1st = { ball: shot.firstHit, pos, speed: ball1 ? speed2 : speed1, time }
      }
      turn.ballCldNum++
    } else if (entry.log === Log.pocket) {
      const { ball, time, pos } = entry
      turn.ballDrops.push({ ball, time, pos, legal: ball ? 1 : 0, pocket: logic.gameEnv.pos2Pocket(pos) })
      if (ball) countPot(shot, entry)
      else turn.badBallDropNum++
    }
    if ((entry.log === Log.pocket || entry.log === Log.floor) && entry.ball === 0) shot.cueLost = true
    listener?.checkLog?.(logic, entry, checker)
    hear()
  }
  if (shot.bank) turn.idrtShoot = 1
  Object.assign(turn, {
    legalBallDropNum: shot.pots,
    speedBall: shot.fast,
    stopBall: shot.dying,
    justBall: shot.gentle,
  })
  return shot
}

function countPot(shot: ShotReport, { ball, speed }: PocketLog) {
  shot.firstPot ||= ball
  shot.pots++
  if (speed > FAST) shot.fast++
  else if (shot.cushions) return
  else if (speed < DYING) shot.dying++
  else if (speed < GENTLE) shot.gentle++
}
