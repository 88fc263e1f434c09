import type { Ixo } from '../../game/ixo.ts'
import type { RoundEndVO } from '../../game/match.ts'

/** Time for a shot in a live match, ms. */
export const SHOT_CLOCK = 30_000

/** The result of the round, for the other player. */
export function readRound({ gameLogic, page }: Ixo): RoundEndVO {
  const { userId: nextUser, gameEnd, winner } = gameLogic.newRndVO
  const end = { nextState: gameLogic.getRoundState(), nextUser, gameEnd, winner }
  page.tqz.DBOut(`Next state: ${page.tqz.toJSON(end)}`)
  return end
}

/** The player's clock has run out: the other one goes on, with the cue ball in hand. */
export function passTurn(ixo: Ixo) {
  ixo.gameLogic.giveUpTurn()
  // Closing the hit-point dialog sends its last move, which must come first.
  ixo.appEnv.closePmt()
  const match = ixo.data.game
  match?.NT_SubmitMove({ op: 'giveUpTurn', type: 'key' }, 0)
  match?.NT_EndRound(readRound(ixo))
  ixo.uiGameUI.enterWaitSyncState()
}
