/*
 * Keeps the lobby of a player: his running and finished games, and the invitations from which turn
 * games arise. A bid is taken from the inviter when InviteIXO stores the invitation, and from then
 * on it exists only in that record. Whoever deletes an invitation must therefore pay the bid out,
 * which endInvite does for an answer and dropInvites for an invitation that ends unanswered. After
 * each change both players get an IXOPool push, upon which a client can ask for the lobby again.
 */
import type { lobby } from '#protocol/lobby.ts'
import type { Invitation, Session } from '#protocol/records.ts'
import { countGreeting, isStranger, writeNotice } from '../chatLines.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import { makeMatch, matchRecord, maySee } from '../matches.ts'
import { rateLimited, refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { countGemsFromPlayers, pay } from '../rewards.ts'
import type { Invite, Match } from '../store/matches.ts'

/** Least bid, in gems, for an invitation to a player who has too many already. */
const MIN_BID = 5

const otherOf = (match: Match, player: string) => match.users.find(user => user !== player) ?? ''

/** A player's running matches, as far as `asker` may see them. After a reload he returns to a live one from here. */
export function sessionsOf(context: ServerContext, player: string, asker: string): Session[] {
  // The filter looks at the asker, not at the player whose games these are, so one player's list
  // can differ from viewer to viewer. LoginIXO passes the same id for both.
  const running = context.store.matches.running(player).filter(match => maySee(context, match, asker))
  return running.map(match => ({
    gameId: match.id,
    ixo: 'Pool',
    time: match.time,
    round: match.round,
    curUser: match.curUser,
    opponent: otherOf(match, player),
    mode: match.rule.mode,
    rule: match.rule,
    ...(match.kind === 'live' && { stake: match.chip }),
  }))
}

export function invitationsOf(context: ServerContext, player: string) {
  const { matches, relations } = context.store
  // The bid goes out under the name bidChip, though it is paid in gems.
  const record = ({ from, to, rule, bid, time }: Invite): Invitation => ({
    frm: from,
    to,
    ixo: 'Pool',
    time,
    mode: rule.mode,
    rule,
    bidChip: bid,
  })
  // Invitations with a bid are accepted beyond the usual limit, but the client reads no longer list.
  const received = matches.invitesTo(player, limits.lobby.listed)
  // Received invitations are split by this test, so each one appears in exactly one of the two
  // lists. Those from friends go to bdyInvite, the others to acstInvite.
  const fromFriend = ({ from }: Invite) => relations.friends(player, from)
  return {
    bdyInvite: received.filter(fromFriend).map(record),
    acstInvite: received.filter(invite => !fromFriend(invite)).map(record),
    outInvite: matches.invitesFrom(player).map(record),
  }
}

/**
 * Ends an invitation, and writes a line to both chats. If it was accepted, the invited player gets the bid, as far as
 * his daily limit allows; the rest goes back.
 */
function endInvite(context: ServerContext, invite: Invite, by: string, gameMsg: string, gameId?: string) {
  const { from, to, rule, bid } = invite
  context.store.matches.deleteInvite(invite)
  // Without a gameId nothing is earned and the whole bid goes back. With one, countGemsFromPlayers
  // tells how much the invited player may still take today: if that is 5 of a bid of 20, he gets 5
  // and the inviter 15. The two payments add up to the bid, so no gems appear or vanish.
  const earned = gameId && bid > 0 ? countGemsFromPlayers(context, to, bid) : 0
  if (earned > 0) pay(context, to, { gem: earned })
  if (bid > earned) pay(context, from, { gem: bid - earned })
  // The notice goes from the player who acted to the other one, so a cancellation is written by
  // the inviter, an answer by the invited player.
  writeNotice(context, by, by === from ? to : from, {
    type: 'game',
    ixo: 'Pool',
    gameMsg,
    text: invite.text,
    rule,
    bidChip: bid,
    round: 0,
    ...(gameId && { gameId }),
  })
  for (const id of [from, to]) context.push(id, { unit: 'IXOPool', msg: 'Update' })
}

/** Ends invitations from before a time that nobody has answered. */
export function dropInvitesBefore(context: ServerContext, time: number) {
  dropInvites(context, context.store.matches.invitesBefore(time))
}

/** Ends invitations without a chat line, and returns their bids. */
export function dropInvites(context: ServerContext, invites: Invite[]) {
  for (const invite of invites) {
    context.store.matches.deleteInvite(invite)
    // The inviter has already paid this bid, so all of it returns to him. Nobody earns anything
    // here, and no daily allowance is used.
    if (invite.bid > 0) pay(context, invite.from, { gem: invite.bid })
    for (const id of [invite.from, invite.to]) context.push(id, { unit: 'IXOPool', msg: 'Update' })
  }
}

export function lobbies(context: ServerContext): Handlers<typeof lobby> {
  const { users, relations, matches, lines } = context.store
  // Live matches do not count towards the limit on turn games.
  const turnGames = (player: string) => matches.running(player).filter(({ kind }) => kind === 'turn').length

  return {
    LoginIXO(_, link) {
      const user = users.getOrThrow(link.player)
      return {
        matchSvr: context.address('match', link),
        chip: user.chip,
        gem: user.gem,
        dig: 0,
        game: user.win + user.lose + user.draw,
        win: user.win,
        lose: user.lose,
        draw: user.draw,
        curWinCombo: user.streak,
        maxWinCombo: user.maxStreak,
        session: sessionsOf(context, user.id, user.id),
        overGames: matches.over(user.id, limits.lobby.overGames).map(match => ({
          gameId: match.id,
          ixo: 'Pool' as const,
          time: match.endTime,
          round: match.round,
          winner: match.winner,
          opponent: otherOf(match, user.id),
          mode: match.rule.mode,
        })),
        ...invitationsOf(context, user.id),
      }
    },

    GetIXOGameInfo({ gameId }, link) {
      const match = matches.get(gameId)
      return match && maySee(context, match, link.player)
        ? matchRecord(context, match, link)
        : refuse(-1, 'noGame')
    },

    DelIXOOverGame({ gameId }, { player }) {
      const match = matches.get(gameId)
      // The seat is the player's index in users, and -1 stands for both an unknown match and one
      // he did not play in. In these two cases the request ends without a refusal.
      const seat = match?.users.indexOf(player) ?? -1
      if (!match || seat < 0) return
      if (match.endTime === 0) refuse(-1, 'running')
      matches.hide(gameId, seat)
    },

    InviteIXO({ to, text, rule, bidGem }, { player }) {
      const other = users.get(to)
      if (!other || relations.blocks(to, player)) refuse(-5, 'noUser')
      if (to === player) refuse(-1, 'self')
      if (other.bot) refuse(-1, 'noBotInvite')
      if (users.getOrThrow(player).gem < bidGem) refuse(-1, 'gems')
      // The order of these two checks matters. An invitation of the same mode from the other
      // player has its own code, and the general check after it would hide that. Together they
      // allow just one open invitation between two players, in whichever direction.
      if (matches.invite(to, player)?.rule.mode === rule.mode) refuse(-9, 'noInvite')
      if (matches.invite(to, player) || matches.invite(player, to)) refuse(-6, 'noInvite')
      const running = matches.running(player)
      if (running.some(match => match.rule.mode === rule.mode && match.users.includes(to)))
        refuse(-8, 'noInvite')
      if (turnGames(player) >= limits.lobby.turnGames) refuse(-7, 'noInvite')
      if (matches.invitesFrom(player).length >= limits.lobby.invites) refuse(-2, 'noInvite')
      // Reading as many rows as the limit is enough to know that it is reached. A bid of MIN_BID
      // gets past this limit, but not past the inviter's own limit above.
      if (matches.invitesTo(to, limits.lobby.invites).length >= limits.lobby.invites && bidGem < MIN_BID) {
        refuse(-3, 'noInvite', { minGem: MIN_BID })
      }
      // The greeting is counted only if the other is a stranger, since the right side of && does
      // not run otherwise.
      if (isStranger(context, player, to) && countGreeting(context, player, to)) refuse(-1, 'greetings')
      // The day's invitations are counted after the refusals above, so a refused attempt uses none
      // of them. The bid is taken last, when nothing above can turn the invitation down any more.
      context.countToday(player, 'invites', limits.lobby.invitesADay)
      if (bidGem > 0) users.pay(player, { gem: -bidGem })
      matches.addInvite({ from: player, to, rule, text, bid: bidGem, time: context.store.uniqueTime() })
      writeNotice(context, player, to, {
        type: 'game',
        ixo: 'Pool',
        gameMsg: 'Invite',
        text,
        rule,
        bidChip: bidGem,
      })
      // By inviting somebody, a player contacts him. So the answer is not a stranger's line.
      lines.noteWritten(player, to)
      for (const id of [player, to]) context.push(id, { unit: 'IXOPool', msg: 'Update' })
    },

    AcceptIXOInvite({ frm }, link) {
      const { player } = link
      const invite = matches.invite(frm, player)
      // The refusal ends the request, so the code below can rely on having an invitation. The
      // reply carries frm, which tells the client which entry is out of date.
      if (!invite) refuse(-3, 'answered', { frm })
      if (turnGames(player) >= limits.lobby.turnGames) rateLimited()
      context.requireStorageForMatch(link)
      // The added field goes into a copy for the match. endInvite still writes the rule to the
      // chat as it was offered.
      const rule = { ...invite.rule, freeMaster: 2 }
      // The accepting player comes first in users, and the new game begins with his turn.
      const { id: gameId } = makeMatch(context, { kind: 'turn', users: [player, frm], rule })
      lines.noteWritten(player, frm)
      // This comes after makeMatch because it needs the gameId: for endInvite that id is the sign
      // that the bid is earned and not returned.
      endInvite(context, invite, player, 'AcceptInvite', gameId)
      return { gameId, frm }
    },

    RejectIXOInvite({ frm }, { player }) {
      const invite = matches.invite(frm, player)
      if (!invite) refuse(-3, 'answered')
      endInvite(context, invite, player, 'RejectInvite')
    },

    CancelIXOInvite({ to }, { player }) {
      const invite = matches.invite(player, to)
      if (!invite) refuse(-3, 'answered')
      endInvite(context, invite, player, 'CancelInvite')
    },
  }
}
