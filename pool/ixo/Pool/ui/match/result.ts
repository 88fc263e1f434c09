import type { Item, TextRun } from '#host/hud/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { StartVO } from '../../game/screen.ts'
import type { BageBag } from '../badges/utBages.ts'
import { SECOND_PLAYER } from './seats.ts'

/** The result of a game without an online opponent. */
export interface StageOverVO {
  /** 1 for a win, -1 for a defeat, 0 if nobody has won. */
  gameResult: number
  /** Whether the second and the third star were earned. The first one is for winning. */
  starVO: readonly [0 | 1, 0 | 1]
  stageVO: StartVO
  /** Name of the winner, in a match between two people at one device. */
  winnerName?: string
  /** Title for a game without an opponent, instead of the outcome. */
  title?: string
  badges?: BageBag | null
  /** Undefined if the game counts no points. */
  score?: number
  /** The best score before this game, and whether it was beaten. */
  hiScore?: number
  getHiScore?: 0 | 1
  speed?: number
  /** Fills the box below the stars with a summary of the game mode, which appears after `delay` ticks. */
  fillSummary?(box: Item, delay: number): void
  starInfo?: readonly TextRun[]
}

/** The result for the player at this device. */
export function offlineResult(ixo: Ixo, winner: string | null, stageVO: StartVO): StageOverVO {
  const { gameLogic, appEnv, utBages } = ixo
  const [first, second] = ixo.data.gameUsers
  const own = winner === 'WIN' || winner === appEnv.data.main.userId
  let gameResult = -1
  if (first && second) {
    if (second.userId === SECOND_PLAYER) gameResult = 0
    else if (own || winner !== second.userId) gameResult = 1
  }
  const badges = first && second && gameResult ? utBages.genCommonBages(1, 0) : null
  const [bages] = gameLogic.playerBages
  const starVO = [bages.allLegal ? 1 : 0, gameLogic.earnsThirdStar(bages) ? 1 : 0] as const
  const winnerName = gameResult ? undefined : [first, second].find(user => user.userId === winner)?.userName
  return { gameResult, starVO, stageVO, badges, winnerName }
}
