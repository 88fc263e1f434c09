/*
 * Answers a player's questions about other players and keeps his own map position. Each handler
 * takes the asker from its second argument and loads the target from the store. Blocks are checked
 * separately in each handler, because the effect differs: a missing position, empty lists or a
 * skipped candidate. Only the two handlers for the asker's own position change the store.
 */
import type { people } from '#protocol/people.ts'
import type { UserRecord } from '#protocol/records.ts'
import type { ServerContext } from '../context.ts'
import { limits } from '../limits.ts'
import { fieldOf } from '../places.ts'
import { refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import type { User } from '../store/users.ts'
import { DAY } from '../time.ts'
import { positionOf, profile, userRecord } from '../views.ts'
import { invitationsOf, sessionsOf } from './lobby.ts'

export function lookUps(context: ServerContext): Handlers<typeof people> {
  const { users, relations, notes } = context.store
  // An unknown id ends the request here, so the handlers can use the result without a check.
  const find = (id: string): Readonly<User> => users.get(id) ?? refuse(-5, 'noUser')
  const eitherBlocks = (a: string, b: string) => relations.blocks(a, b) || relations.blocks(b, a)

  return {
    FindUser({ targetId }, { player }) {
      // The position is split off first, so that the record goes out without it when the target
      // has blocked the asker.
      const { distance, ...record } = userRecord(find(targetId), player)
      return distance && !relations.blocks(targetId, player) ? { ...record, distance } : record
    },
    GetUserInfo: ({ targetId }, { player }) => profile(context, find(targetId), player),

    GetUserPic4Note({ targetId }, { player }) {
      const { id } = find(targetId)
      return { pic: relations.blocks(id, player) ? [] : notes.picturesOf(id, 20) }
    },

    GetUserIXOInfo({ targetId }, { player }) {
      const { id } = find(targetId)
      const isOpen = (other: string) => !relations.blocks(other, player)
      // A block by the target yields four empty lists, not a refusal.
      if (!isOpen(id)) return { session: [], bdyInvite: [], acstInvite: [], outInvite: [] }
      const { bdyInvite, acstInvite, outInvite } = invitationsOf(context, id)
      // Matches and invitations with other players who have blocked the asker are left out.
      return {
        session: sessionsOf(context, id, player),
        bdyInvite: bdyInvite.filter(({ frm }) => isOpen(frm)),
        acstInvite: acstInvite.filter(({ frm }) => isOpen(frm)),
        outInvite: outInvite.filter(({ to }) => isOpen(to)),
      }
    },

    GetShowUsers({ isGetVO }, { player }) {
      const isCandidate = (id: string) =>
        id !== player && !relations.friends(player, id) && !eitherBlocks(player, id)
      // The filter runs on up to 100 recent players and the cut to 10 comes last, so friends and
      // blocked players don't use up places.
      const here = users
        .activeSince(context.now() - 7 * DAY, 100)
        .filter(isCandidate)
        .slice(0, 10)
      const bots = users.bots().filter(isCandidate)
      // The start moves on by one bot a day. With 6 bots on day 20003 it is 5, so the order is 5,
      // 0, 1, 2, 3, 4. Without bots it is NaN, which slice takes as 0.
      const first = Math.floor(context.now() / DAY) % bots.length
      const ids = [...here, ...bots.slice(first), ...bots.slice(0, first)].slice(0, 20)
      return {
        users: ids.map((id): UserRecord | string =>
          isGetVO ? userRecord(users.getOrThrow(id), player) : id,
        ),
      }
    },

    ResetGeoPos({ geopos }, { player }) {
      // A request without a position clears both coordinates but still sets posTime to now, unlike
      // ClearGeoPos, which sets it to 0.
      const [lat, lon] = geopos ? fieldOf(geopos, positionOf(users.getOrThrow(player))) : [null, null]
      users.change(player, { lat, lon, posTime: Math.floor(context.now()) })
    },

    ClearGeoPos(_, { player }) {
      users.change(player, { lat: null, lon: null, posTime: 0 })
    },

    FindNearPlayer({ geoPos, gender, page, count }, { player }) {
      const from = geoPos ?? positionOf(users.getOrThrow(player))
      if (!from) refuse(-1)
      // The store is asked for all entries up to the end of the page, and slice then drops the
      // earlier ones. Page 2 with a count of 20 fetches 60 and skips 40. Past the limit the list
      // is empty.
      const last = Math.min((page + 1) * count, limits.near)
      const near = users.near(player, from, gender, context.now() - 30 * DAY, last)
      return { list: near.slice(page * count).map(({ id, place }) => ({ userId: id, distance: place })) }
    },
  }
}
