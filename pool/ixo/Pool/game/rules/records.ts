/*
 * Builds zeroed records as new objects on each call, so counts are not shared; `allLegal` alone
 * starts at 1, since a foul clears it.
 */
import type { Bages, GoneBall, RoundLog, RoundSnap } from './types.ts'

/** Counters that every game of balls keeps. */
export const newBages = (): Bages => ({
  curCombo: 0,
  curCoin: 0,
  maxCombo: 0,
  allCoins: 0,
  oneShootWin: 0,
  powerBall: 0,
  passPot: 0,
  wallPot: 0,
  oneShotMoreBalls: 0,
  break2Win: 0,
  maxCueScore: 0,
  newRecord: 0,
  goldBall: 0,
  lostBallRight: 0,
  justBall: 0,
  stopBall: 0,
  allLegal: 1,
})

/**
 * `initState` is kept by reference, so later changes to the snapshot show here. `runtime` stays 0
 * until the referee starts judging the shot.
 */
export const newRoundLog = (initState: RoundSnap, startFrame: number): RoundLog => ({
  initState,
  startFrame,
  goodRound: 0,
  wallHitNum: 0,
  ballCldNum: 0,
  ballDropNum: 0,
  legalBallDropNum: 0,
  badBallDropNum: 0,
  ballDrops: [],
  cueDragPos: 2.5,
  speedBall: 0,
  stopBall: 0,
  justBall: 0,
  wallPot: 0,
  passPot: 0,
  oneShotMoreBalls: 0,
  jumpShoot: 0,
  jumpPot: 0,
  combo: 0,
  runtime: 0,
})

export const goneBall = (ballIdx: number): GoneBall => ({
  ball: 1,
  ballIdx,
  wallCldTime: 0,
  dropped: 1,
  deadOut: 1,
})
