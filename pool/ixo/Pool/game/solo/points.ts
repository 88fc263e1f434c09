import type { RoundLog } from '../rules/types.ts'
import { DYING, FAST, type ShotReport } from './shotReport.ts'
import type { SoloLogic } from './soloLogic.ts'

export const POINTS = {
  pot: 10,
  bank: 20,
  combination: 20,
  fast: 5,
  dying: 10,
  gentle: 5,
  coin: 10,
  run: 5,
  foul: -10,
}

const potPoints = (pots: number) => (pots > 1 ? 2 ** pots : pots) * POINTS.pot

/** Points for the pots, tricks and coins of a shot; each part goes into `newRndVO`, each trick to its badge. */
export function earnedPoints(logic: SoloLogic, shot: ShotReport, turn: RoundLog): number {
  const { newRndVO: vo, shotCoin } = logic
  const [bages] = logic.playerBages
  const { pots } = shot
  const several = pots > 1
  turn.wallPot = pots && shot.bank ? 1 : 0
  turn.passPot = pots && shot.firstPot !== shot.firstHit && !logic.breakShot ? 1 : 0
  const parts = {
    ballScore: potPoints(pots),
    idrtScore: turn.wallPot * POINTS.bank,
    passScore: turn.passPot * POINTS.combination,
    speedBallScore: shot.fast * POINTS.fast,
    stopBallScore: shot.dying * POINTS.dying,
    justBallScore: shot.gentle * POINTS.gentle,
    coinScore: pots ? shotCoin * POINTS.coin : 0,
  }
  Object.assign(vo, parts)
  vo.multiBall = several ? 1 : 0
  vo.multiBallScore = several ? parts.ballScore : 0
  if (!pots) return 0
  vo.dropBallNum = pots
  vo.coinNum = turn.coinNum = shotCoin
  bages.oneShotMoreBalls += vo.multiBall
  bages.wallPot += turn.wallPot
  bages.passPot += turn.passPot
  if (shot.fast) bages.powerBall++
  if (shot.dying) bages.stopBall++
  if (shot.gentle) bages.justBall++
  return Object.values(parts).reduce((sum, part) => sum + part)
}

/**
 * Points for pots and coins in games that pay for no tricks. `speeds` are those of the balls as they enter their
 * pockets.
 */
export function plainPoints({ newRndVO, shotCoin }: SoloLogic, speeds: readonly number[]): number {
  if (!speeds.length) return 0
  const parts = {
    ballScore: potPoints(speeds.length),
    speedBallScore: speeds.filter(speed => speed > FAST).length * POINTS.fast,
    stopBallScore: speeds.filter(speed => speed < DYING).length * POINTS.dying,
    coinScore: shotCoin * POINTS.coin,
  }
  Object.assign(newRndVO, parts, { dropBallNum: speeds.length, coinNum: shotCoin })
  return Object.values(parts).reduce((sum, part) => sum + part)
}

/** A foul costs what the shot would have earned. */
export const foulPoints = (earned: number) => -earned || POINTS.foul
export const runPoints = (run: number) => (run > 1 ? run * POINTS.run : 0)
