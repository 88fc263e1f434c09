import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import type { RoundEntry } from '../../game/rules/types.ts'

/** Creates the match object. The game module closes it at the end. */
export function newMatch({ dataIXOGame, appEnv, codeName }: Ixo, gameId: string): Match {
  if (!dataIXOGame) throw new Error(`the match ${gameId} needs an online mode`)
  return new dataIXOGame(appEnv.data, codeName, gameId)
}

/** The current round in the form that the rules need. */
export const entryOf = ({ curRound, curRoundInfo }: Match): RoundEntry => ({
  round: curRound,
  ...(curRoundInfo as Pick<RoundEntry, 'initState'>),
})

/** Returns why the table of a round cannot be set up, or "". */
export function faultOfRound({ gameLogic }: Ixo, match: Match, round: number) {
  const state = match.rounds[round]?.initState
  if (!state) return 'it is not there'
  if (round) return gameLogic.stateError(state)
  return 'seed' in state && Number.isFinite(Number(state.seed)) ? '' : 'it has no seed'
}
