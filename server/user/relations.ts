/*
 * Changes who follows and who blocks whom, and answers with what the asker's device has missed. A
 * change first passes its checks, then counts towards the daily limit, then is stored, and last
 * the changes since the device's own time are returned. Where the other player may notice the
 * change, he also gets a push. Two players who follow each other count as friends here, and a
 * block removes the follows in both directions.
 */
import type { relations as messages } from '#protocol/people.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import { maySee } from '../matches.ts'
import { refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import { GIFT, giveOnce } from '../rewards.ts'
import { dropInvites } from './lobby.ts'

/** Following, friends and blocked players. */
export function friendships(context: ServerContext): Handlers<typeof messages> {
  const { users, relations, matches } = context.store

  /** Changes from the player's log since a time, which all requests for changes return. */
  function changes(player: string, since: number) {
    // When the log gives no answer for this time, the device is told to load the full lists, which
    // GetBdyList returns.
    return relations.changes(player, since, context.store.lastTime) ?? { fullLoad: 1 as const }
  }

  function changed(player: string, other: string, since: number) {
    context.pushFrom(player, other, { unit: 'Bdys', msg: 'Update' })
    return changes(player, since)
  }

  // Called after the checks and before the first write, so a refused request doesn't use up the
  // day's changes.
  const countChange = (player: string) =>
    context.countToday(player, 'relations', limits.relations.changesADay)

  /** Refuses an id that does not belong to another player. */
  function target(player: string, id: string) {
    // The form is checked before the store is asked: 1 to 20 digits, nothing else.
    if (!/^\d{1,20}$/.test(id)) refuse(-1, 'noUser', { userId: id })
    if (id === player) refuse(-4, 'self')
    if (!users.get(id)) refuse(-5, 'noUser')
  }

  return {
    GetBdyOp: ({ time }, { player }) => changes(player, time),

    GetBdyList: (_, { player }) => ({
      like: relations.likes(player),
      fans: relations.fans(player),
      block: relations.blocked(player),
      time: context.store.lastTime || context.store.uniqueTime(),
    }),

    AddLike({ targetId, time }, { player }) {
      target(player, targetId)
      // Same code and reason as for an unknown id, so the answer doesn't reveal the block.
      if (relations.blocks(targetId, player)) refuse(-5, 'noUser')
      if (relations.follows(player, targetId)) refuse(-6)
      if (relations.likeCount(player) >= limits.relations.likes) refuse(-7)
      if (relations.fanCount(targetId) >= limits.relations.fans) refuse(-8)
      countChange(player)
      relations.setLike(player, targetId, 1)
      // The new follow is already stored, so a follow in the other direction makes the two
      // friends. Both get the gift, each at most once.
      if (relations.follows(targetId, player)) {
        for (const id of [player, targetId]) giveOnce(context, id, GIFT.firstFriend)
      }
      return changed(player, targetId, time)
    },

    DelLike({ targetId, time }, { player }) {
      if (!relations.follows(player, targetId)) refuse(-4)
      countChange(player)
      relations.setLike(player, targetId, 0)
      return changed(player, targetId, time)
    },

    DelFans({ targetId, time }, { player }) {
      if (!relations.follows(targetId, player)) refuse(-4)
      countChange(player)
      // The arguments are swapped compared with DelLike: the other player's follow ends, not the
      // asker's.
      relations.setLike(targetId, player, 0)
      return changed(player, targetId, time)
    },

    AddBlock({ targetId, time }, { player }) {
      target(player, targetId)
      if (relations.blocks(player, targetId)) refuse(-6)
      if (relations.blockCount(player) >= limits.relations.blocked) refuse(-7)
      countChange(player)
      // Both must be read before the follows are removed, because the return value below depends
      // on them.
      const [follows, isFollowed] = [relations.follows(player, targetId), relations.follows(targetId, player)]
      if (follows) relations.setLike(player, targetId, 0)
      if (isFollowed) relations.setLike(targetId, player, 0)
      relations.setBlock(player, targetId, 1)
      // Otherwise the answer to an open invitation would still reach the player who blocks.
      for (const invite of [matches.invite(player, targetId), matches.invite(targetId, player)])
        if (invite) dropInvites(context, [invite])
      // Runs after the block is stored. Connections of the blocked player to a match that he may
      // no longer see leave the room at once, but are closed only after the commit. Connections
      // without a match stay.
      for (const link of context.linksOf(targetId)) {
        const match = link.gameId && matches.get(link.gameId)
        if (!match || maySee(context, match, targetId)) continue
        context.rooms.leave(link)
        context.afterCommit(() => link.close())
      }
      // The blocked player may notice that the two don't follow each other any more, but is never told of the block.
      return follows || isFollowed ? changed(player, targetId, time) : changes(player, time)
    },

    DelBlock({ targetId, time }, { player }) {
      if (!relations.blocks(player, targetId)) refuse(-4)
      countChange(player)
      relations.setBlock(player, targetId, 0)
      // Uses changes and not changed, so the other player gets no push about the lifted block.
      return changes(player, time)
    },

    // There is no social network behind this server.
    FindFBUser: () => ({ users: [] }),
    AddFBBdys: () => {},
  }
}
