import type { Item, TextRun } from '#host/hud/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { StartVO } from '../../game/screen.ts'
import type { BageBag } from '../badges/utBages.ts'
import { SECOND_PLAYER } from './seats.ts'

/** What a game without an opponent online ends with. */
export interface StageOverVO {
  /** 1 won, -1 lost, 0 nobody has. */
  gameResult: number
  /** The second and the third star; winning is the first. */
  starVO: readonly [0 | 1, 0 | 1]
  stageVO: StartVO
  /** Of two people at one device. */
  winnerName?: string
  /** In place of the outcome, for a game that has no opponent. */
  title?: string
  badges?: BageBag | null
  /** None: the game counts no points. */
  score?: number
  /** The best one before, and whether this one beats it. */
  hiScore?: number
  getHiScore?: 0 | 1
  speed?: number
  /** Fills the box under the stars with the mode's own summary, which appears after `delay` ticks. */
  fillSummary?(box: Item, delay: number): void
  starInfo?: readonly TextRun[]
}

/** The outcome for the player at this device. */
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
