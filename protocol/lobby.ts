/*
 * Declares the requests of the lobby and of the contests, with checkers for their fields and
 * replies. Lobby requests that send, accept, reject or cancel an invitation are deduplicated.
 * Contest rankings need one step more, because the name of one reply field depends on the value of
 * another: `withRegion` wraps such a message and replaces its reply checker.
 */
import { integer, list, number, object, optional, orElse, table, text, userText } from './check.ts'
import { ixo, type Message, message, userId } from './message.ts'
import {
  gameId,
  invitations,
  inviteRule,
  matchShape,
  overGame,
  type RankEntry,
  rankEntry,
  session,
} from './records.ts'

const deduplicated = { deduplicate: 1 } as const

/** Chips, gems, running and finished games, and invitations. */
export const lobby = {
  LoginIXO: message(
    { ixo },
    {
      matchSvr: text(300),
      chip: number,
      gem: number,
      dig: number,
      game: number,
      win: number,
      lose: number,
      draw: number,
      curWinCombo: number,
      maxWinCombo: number,
      session: list(session, 1000),
      overGames: list(overGame, 30),
      ...invitations,
    },
  ),
  GetIXOGameInfo: message({ ixo, gameId: text(64) }, matchShape),
  DelIXOOverGame: message({ ixo, gameId: text(64) }, {}),
  InviteIXO: message(
    { ixo, to: text(64), text: userText(100), rule: inviteRule, bidGem: orElse(integer(0, 1_000_000), 0) },
    {},
    deduplicated,
  ),
  AcceptIXOInvite: message({ ixo, frm: text(64) }, { gameId, frm: userId }, deduplicated),
  RejectIXOInvite: message({ ixo, frm: text(64) }, {}, deduplicated),
  CancelIXOInvite: message({ ixo, to: text(64) }, {}, deduplicated),
}

const period = { gameType: text(10) }
/**
 * Both ranking replies spread these fields, and `withRegion` relies on `loc` being among them.
 */
const ranks = { loc: text(5), rank: list(rankEntry, 50) }
type RegionRanks = Partial<Record<`rank_${string}`, RankEntry[]>>
/** Lets the reply keep the list of the player's region, whose name depends on `loc`. */
function withRegion<A, R extends { loc: string }>(base: Message<A, R>): Message<A, R & RegionRanks> {
  const reply = (value: unknown, field: string) => {
    // The base checker runs first, so `loc` is known to be a text before a field name is built
    // from it. Its result has lost the region's list, since `object` drops fields that its shape
    // does not name.
    const checked = base.reply(value, field)
    const name = `rank_${checked.loc}` as const
    // Reads the raw value again for that reason. With `loc` "TW" it looks for `rank_TW` and holds
    // it to the same limit of 50 entries as `rank`. If the list is absent or null, the key is left
    // out of the reply and nothing fails.
    const region: RegionRanks = object({ [name]: optional(ranks.rank) })(value, field)
    return { ...checked, ...region }
  }
  // Copies the message, so its request checker and options stay as they were and `base` itself is
  // not changed.
  return { ...base, reply }
}
/**
 * Accepts a record with `score` as its only possible key. An empty record passes too, while any
 * other key makes the whole reply fail.
 */
const best = (value: unknown, field: string) => table(/^score$/, number, 1)(value, field)

/**
 * Prize contests. The reply has the world's list in `rank`, and that of the player's region under "rank_" and `loc`.
 */
export const contests = {
  LoginDPA: message(
    { ixo },
    { dayDPA: optional(best), weekDPA: optional(best), monthDPA: optional(best) },
    { authErrorCode: -2 },
  ),
  GetDPAGame: withRegion(
    message(
      { ixo, gameTag: optional(text(20)), ...period },
      {
        gameTag: text(20),
        info: table(/^(CN|TW|EN)$/, text(500), 3),
        play: table(/^(score|num)$/, number, 2),
        playerNum: number,
        gameEnd: number,
        timeLeft: number,
        freePlay: number,
        ticket: number,
        ...ranks,
      },
      { authErrorCode: -2 },
    ),
  ),
  GetLastDPAGame: withRegion(message({ ixo, ...period }, ranks, { authErrorCode: -2 })),
  StartDPAGame: message({ ixo, gameTag: text(20) }, { gameSvr: text(300), gameId }, { authErrorCode: -2 }),
}
