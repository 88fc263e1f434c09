import type { Position } from '#protocol/records.ts'

/** The map is cut into fields of 0.05 degrees, about five kilometres. */
const FIELDS_PER_DEGREE = 20
/** Half a field, and so far outside of it a player is still shown in his last one; degrees. */
const REACH = 0.025 + 0.0125

const apart = (a: number, b: number) => Math.min(Math.abs(a - b), 360 - Math.abs(a - b))
const rounded = (degrees: number) => Math.round(degrees * FIELDS_PER_DEGREE) / FIELDS_PER_DEGREE

/**
 * The middle of the field in which a player is; nothing more exact is stored. Near his last one he stays in that: whoever
 * lives at a border would be seen now here, now there, and everybody would know where he lives.
 */
export function fieldOf([lat, lon]: Position, last?: Position): Position {
  if (last && apart(lat, last[0]) <= REACH && apart(lon, last[1]) <= REACH) return last
  const east = rounded(lon)
  // The 180th meridian has one number, not two.
  return [rounded(lat), east === -180 ? 180 : east]
}
