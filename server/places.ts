import type { Position } from '#protocol/records.ts'
import type { Users } from './store/users.ts'

/** Half a field of the map, and a little less, degrees. */
const FIELD = { half: 0.025, inner: 0.0249 }
/**
 * How far a device's positions usually scatter at one place, how far seldom, and how far at most; degrees. In `edges` all
 * places at the edges of one field are shown alike.
 */
const SCATTER = { usual: 0.002, seldom: 0.005, most: 0.0075, edges: 0.015 }
/** Places that are remembered for a player. */
const MAX_PLACES = 20

/** Rounded to a field of about five kilometres. The one around the 180th meridian has one number, not two. */
export function coarsePosition([lat, lon]: Position): Position {
  const east = Math.round(lon * 20) / 20
  return [Math.round(lat * 20) / 20, east === -180 ? 180 : east]
}

/** Degrees to the east, the shorter way round. */
const eastward = (degrees: number) => degrees - 360 * Math.round(degrees / 360)

/**
 * Where a player's device says that he is, moved a little if need be, so that he is always shown in the same field while he
 * is at the same place. Devices scatter: whoever lives at an edge would be seen now on this side, now on the other, and
 * everybody would know that he is on the line between them.
 */
export function steadyPosition(users: Users, player: string, position: Position): Position {
  const { places } = users.getOrThrow(player)
  const [lat, lon] = position
  const distance = (to: Position) => Math.max(Math.abs(lat - to[0]), Math.abs(eastward(lon - to[1])))
  const around = places.filter(({ at }) => distance(at) < SCATTER.edges)
  const [known] = around.sort((a, b) => distance(a.at) - distance(b.at))
  // How far from its field a place may be is a line, too: whoever lives there stays on the side where he was first.
  const beyond = known && distance(known.at) < SCATTER.seldom ? 2 * SCATTER.most : SCATTER.most
  const isShownThere = known && distance(known.field) < FIELD.half + beyond
  const field = isShownThere ? known.field : coarsePosition(position)
  // Also far from an edge: else his home would be shown like a place near by where he has walked.
  const here = known && distance(known.at) <= SCATTER.usual ? known : { at: position, field }
  // Where he was longest ago is forgotten first.
  if (here !== places.at(-1)) {
    const others = places.filter(place => place !== here)
    users.change(player, { places: [...others, here].slice(-MAX_PLACES) })
  }
  const within = (i: 0 | 1) => {
    const beside = eastward(position[i] - field[i])
    if (Math.abs(beside) <= FIELD.inner) return position[i]
    return eastward(field[i] + Math.sign(beside) * FIELD.inner)
  }
  return [within(0), within(1)]
}
