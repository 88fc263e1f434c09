import type { HudItem } from '../item.ts'
import { applyInverse } from '../pose.ts'

/** Whether a point of the page lies on the item, or within `slop` units around it. */
export function inside(item: HudItem, x: number, y: number, slop = 0) {
  const m = item.pageMatrix()
  const at = applyInverse(m, x, y)
  if (!at) return false
  const more = slop / Math.sqrt(Math.abs(m[0] * m[3] - m[1] * m[2]))
  return within(item, at, more)
}
/** Whether a point, counted from the item's anchor point, lies on the item or within `more` units around it. */
export function within(item: HudItem, at: readonly number[], more = 0) {
  const x = at[0] - item.left
  const y = at[1] - item.top
  return x >= -more && y >= -more && x < Math.abs(item.w) + more && y < Math.abs(item.h) + more
}
/** Converts a point of the page to one that counts from the item's top left corner. */
export function cornerPoint(item: HudItem, x: number, y: number): [number, number] {
  const at = applyInverse(item.pageMatrix(), x, y) ?? [0, 0]
  return [at[0] - item.left, at[1] - item.top]
}

/** Converts a distance on the page to the units of what lies in `item`. */
export function deltaIn(item: HudItem | null, dx: number, dy: number): [number, number] {
  if (!item) return [dx, dy]
  const m = item.pageMatrix()
  return applyInverse([m[0], m[1], m[2], m[3], 0, 0], dx, dy) ?? [0, 0]
}
