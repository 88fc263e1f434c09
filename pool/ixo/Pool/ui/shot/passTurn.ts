import type { Ixo } from '../../game/ixo.ts'
import type { Match, RoundEndVO } from '../../game/match.ts'

/** Time for a shot in a live match, and the least that is left of it on a page that is loaded anew; ms. */
const SHOT_CLOCK = 30_000
const LEAST_TIME = 1000

/** What the shooter has left of his time. His round may have begun before this page was loaded. */
export const shotTimeLeft = ({ page }: Ixo, { roundStartTime }: Match) =>
  Math.max(SHOT_CLOCK - (page.tqz.now() - roundStartTime), LEAST_TIME)

/** The result of the round, for the other player. */
export function readRound({ gameLogic, page }: Ixo): RoundEndVO {
  const { userId: nextUser, gameEnd, winner } = gameLogic.newRndVO
  const end = { nextState: gameLogic.getRoundState(), nextUser, gameEnd, winner }
  page.tqz.DBOut(`Next state: ${page.tqz.toJSON(end)}`)
  return end
}

/** The player's clock has run out: the other one goes on, with the cue ball in hand. */
export function passTurn(ixo: Ixo) {
  const { gameLogic } = ixo
  const match = ixo.data.game
  // The last steps of a drag may not have been sent.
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

/** The rules have passed the turn on: the round ends without a stroke. */
export function endPassedTurn(ixo: Ixo) {
  const match = ixo.data.game
  if (match?.isHostUser) match.NT_EndRound(readRound(ixo))
  ixo.uiGameUI.enterWaitSyncState()
}
