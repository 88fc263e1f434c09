import type { Bages, RndVO, RoundLog } from '../rules/types.ts'
import type { ShotReport } from '../solo/shotReport.ts'

const POINTS = {
  firstPot: 10,
  furtherPot: 20,
  bank: 10,
  combination: 10,
  golden: 5,
  fast: 5,
  dying: 10,
  gentle: 5,
}

/** The points of a contest shot with `golden` golden balls, and the parts that its pop-ups show. */
export function contestPoints(shot: ShotReport, golden: number): Partial<RndVO> & { shotScore: number } {
  const { pots } = shot
  if (!pots) return { shotScore: 0 }
  const multiBallScore = (pots - 1) * POINTS.furtherPot
  const parts = {
    ballScore: POINTS.firstPot + multiBallScore,
    idrtScore: shot.bank ? POINTS.bank : 0,
    passScore: shot.firstPot === shot.firstHit ? 0 : POINTS.combination,
    goldBallScore: golden * POINTS.golden,
    speedBallScore: shot.fast * POINTS.fast,
    stopBallScore: shot.dying * POINTS.dying,
    justBallScore: shot.gentle * POINTS.gentle,
  }
  return {
    ...parts,
    dropBallNum: pots,
    multiBall: pots > 1 ? 1 : 0,
    multiBallScore,
    goldBallNum: golden,
    shotScore: Object.values(parts).reduce((sum, part) => sum + part),
  }
}

/** Each trick counts once a shot, for the badges and the turn's statistics. */
export function countTricks(points: Partial<RndVO>, bages: Bages, turn: RoundLog) {
  turn.wallPot = points.idrtScore ? 1 : 0
  turn.passPot = points.passScore ? 1 : 0
  bages.wallPot += turn.wallPot
  bages.passPot += turn.passPot
  if (points.multiBall) bages.oneShotMoreBalls++
  if (points.speedBallScore) bages.powerBall++
  if (points.goldBallNum) bages.goldBall++
}
