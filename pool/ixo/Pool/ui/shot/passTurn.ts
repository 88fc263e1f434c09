import type { Ixo } from '../../game/ixo.ts'
import type { RoundEndVO } from '../../game/match.ts'
import { screenOf } from '../aim/game.ts'

/** What the rules have made of the round, for the other player. */
export function readRound({ gameLogic, page }: Ixo): RoundEndVO {
  const { userId: nextUser, gameEnd, winner } = gameLogic.newRndVO
  const end = { nextState: gameLogic.getRoundState(), nextUser, gameEnd, winner }
  page.tqz.DBOut(`Next state: ${page.tqz.toJSON(end)}`)
  return end
}

/** The player's clock has run out: the other one goes on, with the cue ball in hand. */
export function passTurn(ixo: Ixo) {
  ixo.gameLogic.giveUpTurn()
  // The hit-point dialog tells its last word first.
  ixo.appEnv.closePmt()
  const match = ixo.data.game
  match?.NT_SubmitMove({ op: 'giveUpTurn', type: 'key' }, 0)
  match?.NT_EndRound(readRound(ixo))
  screenOf(ixo).enterWaitSyncState?.()
}
