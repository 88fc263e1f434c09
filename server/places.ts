import type { Position } from '#protocol/records.ts'
import type { Place, Users } from './store/users.ts'

/** Half a field of the map, and a little less, degrees. */
const FIELD = { half: 0.025, inner: 0.0249 }
/**
 * Devices scatter: what is nearer than `same` to a known place belongs to it. Another place is shown like the one where the
 * player is most, if that is nearer than `near`. Both hold up to `beyond` outside of the field that is shown; degrees.
 */
const REACH = { same: 0.005, near: 0.0125, beyond: 0.02 }
/** Places that are remembered for a player: the latest ones, and of the others those where he was most. */
const MAX_PLACES = { all: 50, latest: 20 }

/** Rounded to a field of about five kilometres. The one around the 180th meridian has one number, not two. */
export function coarsePosition([lat, lon]: Position): Position {
  const east = Math.round(lon * 20) / 20
  return [Math.round(lat * 20) / 20, east === -180 ? 180 : east]
}

/** Degrees to the east, the shorter way round. */
const eastward = (degrees: number) => degrees - 360 * Math.round(degrees / 360)

/**
 * Where a player's device says that he is, moved a little if need be, so that he is always shown in the same field while he
 * is at the same place. Whoever lives at an edge would be seen now on this side, now on the other, and everybody would know
 * that he is on the line between them.
 */
export function steadyPosition(users: Users, player: string, position: Position): Position {
  const places = users.places(player)
  const [lat, lon] = position
  // Degrees of longitude get shorter towards the poles.
  const width = Math.cos((lat * Math.PI) / 180)
  const distance = (to: Position) => Math.max(Math.abs(lat - to[0]), width * Math.abs(eastward(lon - to[1])))
  const mostVisited = (reach: number) =>
    places
      .filter(({ at, field }) => distance(at) < reach && distance(field) < FIELD.half + REACH.beyond)
      .sort((a, b) => b.visits - a.visits)[0] as Place | undefined
  const known = mostVisited(REACH.same)
  const field = known?.field ?? mostVisited(REACH.near)?.field ?? coarsePosition(position)
  const others = places.filter(place => place !== known)
  if (others.length === MAX_PLACES.all) {
    // A new home has few visits at first.
    const older = others.slice(0, -MAX_PLACES.latest).map(place => place.visits)
    others.splice(older.indexOf(Math.min(...older)), 1)
  }
  const visits = (known?.visits ?? 0) + 1
  users.setPlaces(player, [...others, { at: known?.at ?? position, field, visits }])
  const within = (i: 0 | 1) => {
    const beside = eastward(position[i] - field[i])
    if (Math.abs(beside) <= FIELD.inner) return position[i]
    return eastward(field[i] + Math.sign(beside) * FIELD.inner)
  }
  return [within(0), within(1)]
}
