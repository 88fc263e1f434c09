import type { MatchRecord, Rule } from '#protocol/records.ts'
import type { ServerContext } from './context.ts'
import type { Link } from './link.ts'
import { award } from './medals.ts'
import { pay } from './rewards.ts'
import { randomName } from './secrets.ts'
import type { Match } from './store/matches.ts'
import { ACTIVITY } from './store/playerData.ts'

/** Polls after which a bot steps in, in AR. There, the search waits longer for somebody near by. */
const AR_BOT_POLL = 14
/** The poll of a search at which a bot steps in, and the time until then, ms. Clients poll after 1 s, then every 2 s. */
export function botWait(context: ServerContext, ar: number): { poll: number; time: number } {
  const poll = ar ? AR_BOT_POLL : context.settings.botPoll
  return { poll, time: 1000 + 2000 * poll }
}

/**
 * Whether a player can win a stake again: not until a search could have brought him a new match since the last one.
 * Several matches at once, or an accomplice who loses on purpose, bring no chips faster than honest play.
 */
function canWinStakes(context: ServerContext, player: string, ar: number): boolean {
  const sinceLastWin = context.now() - context.store.users.getOrThrow(player).stakeWinTime
  return sinceLastWin < 0 || sinceLastWin >= botWait(context, ar).time
}

/**
 * Whether a win against the match's bot can count yet: not before a search would have brought the bot. A time further
 * ahead than a search takes comes from a wrong clock, and is ignored.
 */
export function isBotBeatable(context: ServerContext, { users, ar, beatableFrom }: Match): boolean {
  const early = beatableFrom - context.now()
  return (early <= 0 || early > botWait(context, ar).time) && canWinStakes(context, users[0], ar)
}

/** Creates a match with its first round, and takes the players' stakes. Seat 0 breaks. */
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
    beatableFrom?: number
  },
): Match {
  const { kind, users, rule, chip = 0, bot = 0, dizzy = 0, ar = 0, tag = '', beatableFrom = 0 } = made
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
    sizes: [0, 0],
    beatableFrom,
    golden: 0,
    cheated: 0,
  }
  // Both players pay their stake now, and the winner gets both.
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

/**
 * Whether a player may see a match. Others don't see it when one of its players has blocked them. And nobody sees it
 * until both players have been told: one who knew how it begins could still leave without a loss.
 */
export function maySee({ store, search }: ServerContext, { id, users }: Match, player: string): boolean {
  if (users.includes(player)) return !search.isUntold(player, id)
  return !users.some(user => store.relations.blocks(user, player) || search.isUntold(user, id))
}

/** The record of a match that players and spectators get. */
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
    ...(match.kind === 'live' &&
      !match.endTime && { timeLeft: context.rooms.timeLeft(match.id, link.player) }),
  }
}

export const DRAW = 'DRAW'

/**
 * Ends a match: pays the stakes, and updates counters and winning streaks. A contest game only ends, since its score is
 * kept in the contest's ranking.
 */
export function settle(context: ServerContext, match: Match, winner: string): Match {
  const { users, matches, daily } = context.store
  const ended = { ...match, winner, endTime: context.store.uniqueTime() }
  matches.update(ended)
  matches.compact(ended)
  if (match.kind === 'contest') return ended
  const returnsStakes = winner === DRAW || !canWinStakes(context, winner, match.ar)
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
      ...(won && match.chip > 0 && !returnsStakes && { stakeWinTime: Math.floor(context.now()) }),
    })
    daily.count(id, context.today(), ACTIVITY.game)
    if (won) daily.count(id, context.today(), ACTIVITY.win)
    if (won && match.kind === 'live' && !match.ar && [3, 5, 10].includes(streak)) {
      award(context, id, { [`winCombo${streak}`]: 1 })
    }
    pay(context, id, { chip: returnsStakes ? match.chip : won ? 2 * match.chip : 0 })
  }
  return ended
}
