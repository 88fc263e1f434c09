import type { Position } from '#protocol/records.ts'
import type { Users } from './store/users.ts'
import { coarsePosition } from './views.ts'

/** Half a field of the map, less than that, and how far beyond its edge somebody may still be shown in it; degrees. */
const FIELD = { half: 0.025, inner: 0.0249, beyond: 0.0125 }
/** Fields that are remembered for a player. */
const MAX_PLACES = 8

/**
 * Where a player's device says that he is, moved a little if need be, so that he is shown where he was shown before. A
 * device's positions scatter: whoever lives at the edge of a field would be seen now on this side, now on the other, and
 * everybody would know that he is on the line between them.
 */
export function steadyPosition(users: Users, player: string, position: Position): Position {
  const { places } = users.getOrThrow(player)
  const place =
    places.find(place =>
      place.every((middle, i) => Math.abs(position[i] - middle) < FIELD.half + FIELD.beyond),
    ) ?? coarsePosition(position)
  if (place !== places[0])
    users.change(player, { places: [place, ...places.filter(other => other !== place)].slice(0, MAX_PLACES) })
  const within = (i: 0 | 1) => Math.min(place[i] + FIELD.inner, Math.max(place[i] - FIELD.inner, position[i]))
  return [within(0), within(1)]
}
