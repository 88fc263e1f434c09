import type { JsonRecord } from '#protocol/check.ts'
import type { ServerContext } from '../context.ts'
import { award } from '../medals.ts'
import type { Match } from '../store/matches.ts'
import { MAX_POTTED, readTable } from './plausible.ts'

const steps = (value: number, name: string, limits: number[]) =>
  Object.fromEntries(limits.filter(limit => value >= limit).map(limit => [`${name}${limit}`, 1]))

/** Gives both players their medals for an online match, read from its last state. */
export function awardGame(context: ServerContext, match: Match, state: JsonRecord) {
  for (const [seat, id] of match.users.entries()) {
    const won = match.winner === id
    award(context, id, {
      ...shotMedals(state, seat, match.round),
      ...(match.rule.mode === 'Snk' && breakMedals(state, seat)),
      ...(match.rule.mode === '9Ball' && won && nineBallMedals(context, match, state, id)),
      ...(won && friendMedal(context, match, id)),
    })
  }
}

/**
 * Medals for shots that the players' own clients have counted. No count can be higher than the number of rounds, but for
 * a run, which counts balls.
 */
export function shotMedals(state: JsonRecord, seat: number, rounds: number): Record<string, number> {
  const counted = Array.isArray(state.playerBages) ? state.playerBages[seat] : undefined
  if (typeof counted !== 'object' || counted === null || Array.isArray(counted)) return {}
  const count = (name: string, most = rounds) => {
    const value = counted[name]
    return typeof value === 'number' ? Math.max(0, Math.min(Math.floor(value), most)) : 0
  }
  return {
    ...steps(count('maxCombo', rounds * MAX_POTTED), 'combo', [3, 5, 7, 10]),
    ...steps(count('powerBall'), 'speed', [3, 5, 10]),
    powerBall: count('powerBall'),
    passPot: count('passPot'),
    wallPot: count('wallPot'),
    oneShotMoreBalls: count('oneShotMoreBalls'),
    stopPot: count('stopBall'),
    justPot: count('justBall'),
    oneShootWin: Math.min(1, count('oneShootWin')),
    oneShootWinSnk: Math.min(1, count('oneShootWinSnk')),
    break2Win: Math.min(1, count('break2Win')),
  }
}

function breakMedals(state: JsonRecord, seat: number): Record<string, number> {
  const own = (counts: unknown) =>
    Array.isArray(counts) && typeof counts[seat] === 'number' ? counts[seat] : 0
  return {
    ...steps(own(state.maxCueScore), 'score', [50, 100, 147]),
    ...steps(own(state.maxBlack), 'snkBlack', [3, 8, 15]),
  }
}

/** Medals for a win in 9-ball: for an early 9, or for potting all nine balls alone, in order and one at a time. */
function nineBallMedals(
  context: ServerContext,
  match: Match,
  state: JsonRecord,
  winner: string,
): Record<string, number> {
  const end = readTable(state)
  // With the 9 still on the table, the match was won in another way.
  if (!end || end.balls.has(9)) return {}
  if ([1, 2, 3, 4, 5, 6, 7, 8].some(ball => end.balls.has(ball))) return { shortCut: 1 }
  const potted: number[] = []
  let on = new Set([1, 2, 3, 4, 5, 6, 7, 8, 9])
  const rounds = context.store.matches.ballsByRound(match.id)
  for (const [i, { balls }] of rounds.entries()) {
    if (i === 0) continue
    const gone = [...on].filter(ball => !balls.has(ball))
    if (gone.length > 1 || (gone.length === 1 && rounds[i - 1].user !== winner)) return {}
    potted.push(...gone)
    on = balls
  }
  return potted.join() === '1,2,3,4,5,6,7,8,9' ? { byOrder: 1 } : {}
}

function friendMedal(context: ServerContext, match: Match, winner: string): Record<string, number> {
  const medal = { '8Ball': 'buddyGame8', '9Ball': 'buddyGame9', Snk: 'buddyGameSnk' }[match.rule.mode]
  const [a, b] = match.users
  return match.kind === 'turn' && medal && context.store.relations.friends(a, b) && winner
    ? { [medal]: 1 }
    : {}
}
