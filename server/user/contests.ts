/*
 * Answers the lobby's requests about prize contests: a player's best scores, the rankings of a
 * present or past contest, and the start of a try. Scores are only read here. `StartDPAGame` is
 * the one request that changes something: it continues an unplayed game, or charges, counts and
 * creates a new one.
 */
import type { contests as messages } from '#protocol/lobby.ts'
import type { RankEntry } from '#protocol/records.ts'
import { current, isContestType, periodOf, terms } from '../contest/contest.ts'
import type { ServerContext } from '../context.ts'
import { makeMatch } from '../matches.ts'
import { refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { pay } from '../rewards.ts'
import type { Contest, ContestType } from '../store/contests.ts'
import { locOf } from '../views.ts'

const LISTED = 50

function rulesOf({ roundNum, freePlay, ticket, prizes }: (typeof terms)[ContestType]) {
  return {
    CN: `连续清完 ${roundNum} 桌球，每杆都要进球。每天免费 ${freePlay} 次，之后每次 ${ticket} 钻石。冠军奖励 ${prizes[0]} 钻石。`,
    TW: `連續清完 ${roundNum} 桌球，每桿都要進球。每天免費 ${freePlay} 次，之後每次 ${ticket} 鑽石。冠軍獎勵 ${prizes[0]} 鑽石。`,
    EN: `Clear ${roundNum} tables in a row and pot a ball with every stroke. ${freePlay} tries a day are free, each further one costs ${ticket} gems. The winner gets ${prizes[0]} gems.`,
  }
}

export function prizeContests(context: ServerContext): Handlers<typeof messages> {
  const { users, contests, daily, matches } = context.store
  // The count is kept per day and contest, so the free tries of a week or month contest come back
  // each day.
  const triesOf = (player: string, tag: string) => daily.get(player, context.today(), `try ${tag}`)

  /** The rankings of the world and of the player's region. */
  function ranks(player: string, tag: string) {
    // For a player in `CN` the reply has `rank` and `rank_CN`. For `World` both keys hold the same
    // list, without a second query.
    const loc = locOf(users.getOrThrow(player))
    const rank = contests.ranks(tag, LISTED)
    const local: Record<`rank_${string}`, RankEntry[]> = {
      [`rank_${loc}`]: loc === 'World' ? rank : contests.ranks(tag, LISTED, loc),
    }
    return { loc, rank, ...local }
  }

  return {
    LoginDPA(_, { player }) {
      const best = (type: ContestType) => ({
        score: contests.best(current(context, type).tag, player)?.score ?? 0,
      })
      return { dayDPA: best('day'), weekDPA: best('week'), monthDPA: best('month') }
    },

    GetDPAGame({ gameTag, gameType }, { player }) {
      // A tag takes precedence over the type. An unknown tag and an unknown type both end in the
      // refusal below.
      const asked = gameTag ? contests.get(gameTag) : isContestType(gameType) && current(context, gameType)
      const contest: Contest = asked || refuse(-5)
      const { tag, type, end } = contest
      return {
        gameTag: tag,
        info: rulesOf(terms[type]),
        play: { score: contests.best(tag, player)?.score ?? 0, num: triesOf(player, tag) },
        playerNum: contests.playerCount(tag),
        gameEnd: context.now() >= end ? 1 : 0,
        timeLeft: Math.max(0, end - context.now()),
        freePlay: terms[type].freePlay,
        ticket: terms[type].ticket,
        ...ranks(player, tag),
      }
    },

    GetLastDPAGame({ gameType }, { player }) {
      if (!isContestType(gameType)) refuse(-3)
      // One millisecond before the present period began lies in the previous one: on 31 January
      // 2026 this gives the tag `D20260130`.
      const { tag } = periodOf(gameType, periodOf(gameType, context.now()).begin - 1)
      return contests.get(tag) ? ranks(player, tag) : refuse(-3)
    },

    StartDPAGame({ gameTag }, link) {
      const { player } = link
      if (!/^[DWM]\d{6,8}$/.test(gameTag)) refuse(-3)
      const contest = contests.get(gameTag) ?? refuse(-5)
      if (context.now() >= contest.end) refuse(-6)
      const gameSvr = context.address('room', link)
      const last = matches.lastTry(player, gameTag)
      // A game that was started but never played goes on as the same try.
      if (last && last.endTime === 0 && !last.struck) return { gameSvr, gameId: last.id }

      // Storage and gems are checked before anything is paid or counted, so a refused start costs
      // the player neither gems nor a try.
      context.requireStorageForMatch(link)
      const { freePlay, ticket } = terms[contest.type]
      // With three free tries, the counts 0, 1 and 2 are free, and the fourth start of the day
      // pays the ticket.
      if (triesOf(player, gameTag) >= freePlay) {
        if (users.getOrThrow(player).gem < ticket) refuse(-8, 'gems')
        pay(context, player, { gem: -ticket })
      }
      daily.count(player, context.today(), `try ${gameTag}`)
      // A game that was played but not finished is ended here, before the new one replaces it as
      // the last try.
      if (last?.endTime === 0) context.rooms.end(last.id, player)
      const { id } = makeMatch(context, {
        kind: 'contest',
        users: [player],
        rule: contest.rule,
        tag: gameTag,
      })
      return { gameSvr, gameId: id }
    },
  }
}
