import type { people } from '#protocol/people.ts'
import type { Position, UserRecord } from '#protocol/records.ts'
import { DAY } from '../days.ts'
import type { Hall } from '../hall.ts'
import { refuse } from '../refusal.ts'
import type { Handlers } from '../requests.ts'
import type { User } from '../store/users.ts'
import { arc, positionOf, profile, roughly, userRecord } from '../views.ts'
import { invitationsOf, sessionsOf } from './lobby.ts'

export function lookUps(hall: Hall): Handlers<typeof people> {
  const { users, relations, notes } = hall.store
  const find = (id: string): Readonly<User> => users.get(id) ?? refuse(-5, 'noUser')
  const apart = (a: string, b: string) => relations.blocks(a, b) || relations.blocks(b, a)

  /** Players around a point, the nearest first: the search widens until there are enough. */
  function nearest(asker: string, from: Position, gender: 'A' | 'M' | 'F', count: number) {
    const since = hall.now() - 30 * DAY
    for (const reach of [1, 5, 25, 180]) {
      const found = users
        .near(from[0], reach, since)
        .filter(({ id, gender: g }) => id !== asker && (gender === 'A' || (gender === 'F') === (g === 'F')))
        .map(({ id, lat, lon }) => ({ id, place: [lat, lon] as Position, far: arc(from, [lat, lon]) }))
        .filter(({ id, far }) => far <= reach && !apart(asker, id))
      if (found.length >= count || reach === 180) return found.sort((a, b) => a.far - b.far)
    }
    return []
  }

  return {
    FindUser: ({ targetId }, { player }) => userRecord(find(targetId), player),
    GetUserInfo: ({ targetId }, { player }) => profile(hall, find(targetId), player),

    GetUserPic4Note: ({ targetId }) => ({
      pic: notes
        .of(find(targetId).id, 0, 100)
        .flatMap(({ pic }) => pic ?? [])
        .slice(0, 20),
    }),

    GetUserIXOInfo({ targetId }) {
      const { id } = find(targetId)
      return { session: sessionsOf(hall, id), ...invitationsOf(hall, id) }
    },

    GetShowUsers({ isGetVO }, { player }) {
      const strange = (id: string) => id !== player && !relations.friends(player, id) && !apart(player, id)
      const here = users
        .activeSince(hall.now() - 7 * DAY, 100)
        .filter(strange)
        .slice(0, 10)
      const bots = users.bots().filter(strange)
      const first = Math.floor(hall.now() / DAY) % bots.length
      const ids = [...here, ...bots.slice(first), ...bots.slice(0, first)].slice(0, 20)
      return {
        users: ids.map((id): UserRecord | string => (isGetVO ? userRecord(users.sure(id), player) : id)),
      }
    },

    ResetGeoPos({ geopos }, { player }) {
      users.change(player, {
        lat: geopos?.[0] ?? null,
        lon: geopos?.[1] ?? null,
        posTime: Math.floor(hall.now()),
      })
    },

    ClearGeoPos(_, { player }) {
      users.change(player, { lat: null, lon: null, posTime: 0 })
    },

    FindNearPlayer({ geoPos, gender, page, count }, { player }) {
      const from = geoPos ?? positionOf(users.sure(player), true)
      if (!from) refuse(-1)
      const last = (page + 1) * count
      const found = nearest(player, from, gender, last).slice(page * count, last)
      return { list: found.map(({ id, place }) => ({ userId: id, distance: roughly(place) })) }
    },
  }
}
