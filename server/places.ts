import type { Position } from '#protocol/records.ts'

/** The map is divided into fields of 0.05 degrees, about five kilometres. */
const FIELDS_PER_DEGREE = 20
/**
 * Distance from the middle of his last field within which a player stays in it, degrees: a bit more than half a field.
 */
const REACH = 0.025 + 0.0125

const apart = (a: number, b: number) => Math.min(Math.abs(a - b), 360 - Math.abs(a - b))
const rounded = (degrees: number) => Math.round(degrees * FIELDS_PER_DEGREE) / FIELDS_PER_DEGREE

/**
 * The middle of the map field that a player is in. Nothing more exact is stored. Close to his last field he stays in
 * it: if he moved back and forth across a border, everybody would know that he lives there.
 */
export function fieldOf([lat, lon]: Position, last?: Position): Position {
  if (last && apart(lat, last[0]) <= REACH && apart(lon, last[1]) <= REACH) return last
  const east = rounded(lon)
  // The 180th meridian is always stored as 180, never as -180.
  return [rounded(lat), east === -180 ? 180 : east]
}
