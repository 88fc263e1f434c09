import type { Ixo } from '../../game/ixo.ts'
import type { RoundEndVO } from '../../game/match.ts'

/** The end of the round, as it is sent to the opponent. */
export function readRound({ gameLogic, page }: Ixo): RoundEndVO {
  const { userId: nextUser, gameEnd, winner } = gameLogic.newRndVO
  const end = { nextState: gameLogic.getRoundState(), nextUser, gameEnd, winner }
  page.tqz.DBOut(`Next state: ${page.tqz.toJSON(end)}`)
  return end
}

/** Passes the turn because the player's time has run out. The opponent gets the cue ball in hand. */
export function passTurn(ixo: Ixo) {
  const { gameLogic } = ixo
  const match = ixo.data.game
  // The last movement of a dragged cue ball may not have been sent yet.
  if (gameLogic.newRndVO.placeCue)
    match?.NT_SubmitMove(
      { op: 'cuePos', type: 'key', pos: gameLogic.cueBall.getPos(), pickUp: 0, placeEnd: 1 },
      0,
    )
  gameLogic.giveUpTurn()
  // Closing the hit-point dialog sends its last move, which must come first.
  ixo.appEnv.closePmt()
  match?.NT_SubmitMove({ op: 'giveUpTurn', type: 'key' }, 0)
  endPassedTurn(ixo)
}

/** Ends a round without a stroke, after the rules have passed the turn. */
export function endPassedTurn(ixo: Ixo) {
  const match = ixo.data.game
  if (match?.isHostUser) match.NT_EndRound(readRound(ixo))
  ixo.uiGameUI.enterWaitSyncState()
}
