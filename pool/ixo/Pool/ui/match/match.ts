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
