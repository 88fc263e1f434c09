import type { MatchRecord, Rule } from '#protocol/records.ts'
import type { ServerContext } from './context.ts'
import type { Link } from './link.ts'
import { award } from './medals.ts'
import { pay } from './rewards.ts'
import { randomName } from './secrets.ts'
import type { Match } from './store/matches.ts'
import { ACTIVITY } from './store/playerData.ts'

/** Makes a match with its first round. Seat 0 breaks. */
export function makeMatch(
  context: ServerContext,
  made: {
    kind: Match['kind']
    users: string[]
    rule: Rule
    chip?: number
    bot?: 0 | 1
    dizzy?: 0 | 1
    ar?: 0 | 1
    tag?: string
  },
): Match {
  const { kind, users, rule, chip = 0, bot = 0, dizzy = 0, ar = 0, tag = '' } = made
  const match: Match = {
    id: randomName(16),
    kind,
    users,
    bot,
    dizzy,
    ar,
    rule,
    chip,
    round: 0,
    curUser: users[0],
    lastAck: -1,
    master: { uses: users.map(() => 0), rounds: users.map(() => 0) },
    time: context.store.uniqueTime(),
    endTime: 0,
    winner: '',
    tag,
    struck: 0,
    size: 0,
  }
  // Both pay their stake now; the winner gets the two.
  if (chip > 0) for (const user of users) pay(context, user, { chip: -chip })
  context.store.matches.add(match)
  context.store.matches.addRound(
    match.id,
    0,
    users[0],
    JSON.stringify({ seed: context.settings.randomInt(65_536) }),
  )
  return match
}

/** A match as a player or watcher gets it. */
export function matchRecord(context: ServerContext, match: Match, link: Link): MatchRecord {
  const asker = context.store.users.getOrThrow(link.player)
  const present = (user: string, seat: number) =>
    (match.bot && seat === 1) || context.linksOf(user).some(other => other.gameId === match.id) ? 1 : 0
  return {
    gameId: match.id,
    gameSvr: context.address('room', link),
    users: match.users,
    fastGame: match.kind === 'live' ? 1 : 0,
    ...(match.kind === 'contest' && { dpaGame: 1, dpaGameTag: match.tag }),
    rule: match.rule,
    chip: match.chip,
    curChipNum: asker.chip,
    curGemNum: asker.gem,
    useMasterNum: match.master.uses,
    useMasterRound: match.master.rounds,
    onlineFlag: match.users.map(present),
    bot: match.bot as 0 | 1,
    dizzyBot: match.dizzy as 0 | 1,
    isAR: match.ar as 0 | 1,
    round: match.round,
    lastAckRound: match.lastAck,
    endTime: match.endTime,
    winner: match.winner,
  }
}

export const DRAW = 'DRAW'

/** Ends a match, once: stakes, counters and streaks. Contests only end; their score stands elsewhere. */
export function settle(context: ServerContext, match: Match, winner: string): Match {
  const { users, matches, daily } = context.store
  const ended = { ...match, winner, endTime: context.store.uniqueTime() }
  matches.update(ended)
  matches.compactRounds(match.id)
  if (match.kind === 'contest') return ended
  for (const id of match.users) {
    const user = users.getOrThrow(id)
    if (user.bot) continue
    const won = winner === id
    const drawn = winner === DRAW
    // In AR a win leaves the streak as it is.
    const streak = won ? user.streak + (match.ar ? 0 : 1) : drawn ? user.streak : 0
    users.change(id, {
      win: user.win + (won ? 1 : 0),
      draw: user.draw + (drawn ? 1 : 0),
      lose: user.lose + (won || drawn ? 0 : 1),
      streak,
      maxStreak: Math.max(user.maxStreak, streak),
    })
    daily.count(id, context.today(), ACTIVITY.game)
    if (won) daily.count(id, context.today(), ACTIVITY.win)
    if (won && match.kind === 'live' && !match.ar && [3, 5, 10].includes(streak)) {
      award(context, id, { [`winCombo${streak}`]: 1 })
    }
    pay(context, id, { chip: won ? 2 * match.chip : drawn ? match.chip : 0 })
  }
  return ended
}
