import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import type { RoundEntry } from '../../game/rules/types.ts'

/** Makes the match object; the module closes it at its end. */
export function newMatch({ dataIXOGame, appEnv, codeName }: Ixo, gameId: string): Match {
  if (!dataIXOGame) throw new Error(`the match ${gameId} needs an online mode`)
  return new dataIXOGame(appEnv.data, codeName, gameId)
}

/** The round as rules read it. */
export const entryOf = ({ curRound, curRoundInfo }: Match): RoundEntry => ({
  round: curRound,
  ...(curRoundInfo as Pick<RoundEntry, 'initState'>),
})

/** Why a round cannot be laid out; "" when it can. */
export function faultOfRound({ gameLogic }: Ixo, match: Match, round: number) {
  const state = match.rounds[round]?.initState
  if (!state) return 'it is not there'
  if (round) return gameLogic.stateError(state)
  return 'seed' in state && Number.isFinite(Number(state.seed)) ? '' : 'it has no seed'
}
