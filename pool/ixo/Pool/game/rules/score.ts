import type { Referee, Shot } from './referee.ts'
import type { RndVO } from './types.ts'

/** Points that a game gives for trick shots. */
export interface Points {
  bank: number
  pass: number
  /** Points for this number of fast pots. */
  fast(pots: number): number
  /** Points for each ball that only just fell. */
  stop: number
}

export function clearScore(vo: RndVO) {
  vo.idrtScore = vo.passScore = vo.comboScore = vo.multiBall = vo.multiBallScore = 0
  vo.stopBallScore = vo.justBallScore = vo.speedBallScore = 0
}

export function scoreOfPots({ newRndVO: vo, playerBages }: Referee, { legal, pots, seat }: Shot): number {
  if (!legal) {
    vo.foulScore = -1
    return -1
  }
  if (pots) vo.dropBallNum = pots
  if (pots > 1) {
    vo.multiBall = vo.multiBallScore = 1
    playerBages[seat].oneShotMoreBalls++
  }
  return pots
}

/** Counts the tricks of a scoring shot for the player who shot, wherever the turn has gone. */
export function bonusOf(logic: Referee, shot: Shot, points: Points): number {
  const { newRndVO: vo, roundLog } = logic
  const bages = logic.playerBages[shot.seat]
  let bonus = 0
  if (shot.bank) {
    bonus += points.bank
    vo.idrtScore = 1
    bages.wallPot++
    if (roundLog) roundLog.wallPot = 1
  }
  if (logic.isPass(shot)) {
    bonus += points.pass
    vo.passScore = 1
    bages.passPot++
    if (roundLog) roundLog.passPot = 1
  }
  if (shot.fast) {
    bonus += points.fast(shot.fast)
    vo.speedBallScore = shot.fast
    bages.powerBall++
  }
  if (shot.stop) {
    bonus += points.stop * shot.stop
    vo.stopBallScore = shot.stop
    bages.stopBall++
  }
  if (shot.just) {
    bonus += shot.just
    vo.justBallScore = shot.just
    bages.justBall++
  }
  return bonus
}

/**
 * Ends the judgement of a shot. One that scores lengthens the run, which counts from its second ball on; any other ends
 * it.
 */
export function finishScore(logic: Referee, score: number) {
  const { newRndVO: vo, roundLog } = logic
  if (score <= 0) logic.curCombo = 0
  else if (roundLog) {
    roundLog.goodRound = 1
    roundLog.combo = logic.curCombo
  }
  if (logic.curCombo > 1) vo.comboScore = logic.curCombo
  vo.shotScore = score + (vo.comboScore ?? 0)
}
