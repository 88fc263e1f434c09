import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import type { RndVO } from '../../game/rules/types.ts'

/**
 * Continues a round that the player had begun before he reloaded the page. Returns true when he has already struck or
 * passed the turn. Then the rest of the round is played from its moves.
 */
export function resumeRound({ gameLogic }: Ixo, match: Match, turn: RndVO): boolean {
  const moves = match.isSyncGame ? (match.curRoundInfo.curMoves ?? []) : []
  if (!moves.length) return false
  const hasStruck = match.holdsMove('shootCue')
  if (!match.isHostUser) {
    // The page was closed after the bot's stroke, but before it called the pocket.
    if (match.isBotGame && hasStruck && turn.chooseHole && !match.holdsMove('chooseHoleDone')) {
      const hole = moves.findLast(({ op }) => op === 'chooseHole')?.hole ?? 0
      match.NT_SubmitMoveBOT?.(0, { op: 'chooseHoleDone', hole }, 0)
    }
    return false
  }
  if (hasStruck || match.holdsMove('giveUpTurn')) return true

  // The turn starts again on this device, so the opponent's screen must be reset as well.
  if (match.holdsMove('hitPosBegin')) match.NT_SubmitMove({ op: 'hitPosEnd', type: 'key', pos: [0, 0] }, 0)
  match.NT_SubmitMove({ op: 'hitPowEnd', type: 'key', pow: 0 }, 0)
  if (!turn.pickUpCue)
    match.NT_SubmitMove(
      { op: 'cuePos', type: 'key', pos: gameLogic.cueBall.getPos(), pickUp: 1, placeEnd: 1 },
      0,
    )
  return false
}
