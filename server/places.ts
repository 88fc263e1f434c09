import type { Position } from '#protocol/records.ts'
import type { Users } from './store/users.ts'

/** Half a field of the map, and a little less, degrees. */
const FIELD = { half: 0.025, inner: 0.0249 }
/** How far a device's positions usually scatter at one place, and how far at most, degrees. */
const SCATTER = { usual: 0.002, most: 0.0075 }
/** Places at an edge between two fields that are remembered for a player. */
const MAX_PLACES = 20

/** Rounded to a field of about five kilometres. The one around the 180th meridian has one number, not two. */
export function coarsePosition([lat, lon]: Position): Position {
  const east = Math.round(lon * 20) / 20
  return [Math.round(lat * 20) / 20, east === -180 ? 180 : east]
}

/**
 * Where a player's device says that he is, moved a little if need be, so that he is always shown in the same field while he
 * is at the same place. Devices scatter: whoever lives at an edge would be seen now on this side, now on the other, and
 * everybody would know that he is on the line between them.
 */
export function steadyPosition(users: Users, player: string, position: Position): Position {
  const { places } = users.getOrThrow(player)
  const distance = (to: Position) => Math.max(...position.map((degrees, i) => Math.abs(degrees - to[i])))
  const isAround = ({ at, field }: (typeof places)[number]) =>
    distance(at) < SCATTER.most && distance(field) < FIELD.half + SCATTER.most
  const [known] = places.filter(isAround).sort((a, b) => distance(a.at) - distance(b.at))
  const field = known?.field ?? coarsePosition(position)
  const isNew = known ? distance(known.at) > SCATTER.usual : distance(field) > FIELD.half - SCATTER.most
  // The first ones stay: a home is soon among them.
  if (isNew && places.length < MAX_PLACES)
    users.change(player, { places: [...places, { at: position, field }] })
  const within = (i: 0 | 1) => Math.min(field[i] + FIELD.inner, Math.max(field[i] - FIELD.inner, position[i]))
  return [within(0), within(1)]
}
