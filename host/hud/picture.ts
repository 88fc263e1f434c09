import type { HudItem } from './item.ts'
import type { DrawablePicture, ItemPicture, Matrix } from './types.ts'

const NOTHING: readonly DrawablePicture[] = []
const LEAF: readonly ItemPicture[] = []

/** What the painter reads of one item, and what it was made from. */
export interface Drawn {
  picture: ItemPicture
  /** Place and alpha of the parent, from which the picture was made. */
  outer: Matrix
  outerAlpha: number
  /** Matrix from the item's anchor point to the page. The places of its children count from that point. */
  place: Matrix
}

/** Describes an item for the painter. What has not changed comes back as the same record. */
function itemPicture(item: HudItem, outer: Matrix, outerAlpha: number): ItemPicture {
  const old = item.drawn
  if (old && !item.dirty && old.outer === outer && old.outerAlpha === outerAlpha) return old.picture
  item.dirty = false

  const [a, b, c, d, x, y] = outer
  const own = item.matrix
  let place: Matrix = [
    a * own[0] + c * own[1],
    b * own[0] + d * own[1],
    a * own[2] + c * own[3],
    b * own[2] + d * own[3],
    a * own[4] + c * own[5] + x,
    b * own[4] + d * own[5] + y,
  ]
  // Children can tell by the same record that their parent has not moved.
  if (old && same(place, old.place)) place = old.place
  const alpha = outerAlpha * item.drawnAlpha
  const { left, top } = item

  let children = LEAF
  if (item.children.length > 0) {
    const list: ItemPicture[] = []
    for (const child of item.drawOrder()) if (child.visible) list.push(itemPicture(child, place, alpha))
    if (list.length > 0) children = list
  }
  const picture: ItemPicture = {
    key: item.key,
    version: old ? old.picture.version + 1 : 1,
    matrix:
      left === 0 && top === 0
        ? place
        : [
            place[0],
            place[1],
            place[2],
            place[3],
            place[0] * left + place[2] * top + place[4],
            place[1] * left + place[3] * top + place[5],
          ],
    alpha,
    w: Math.abs(item.w),
    h: Math.abs(item.h),
    clip: item.clip,
    blend: item.blend,
    drawables: item.shownDrawable()?.pictures(item.tint) ?? NOTHING,
    children,
  }
  const texture = item.texture()
  if (texture) picture.texture = texture
  item.drawn = { picture, outer, outerAlpha, place }
  return picture
}

const PAGE: Matrix = [1, 0, 0, 1, 0, 0]

/** All that a layer shows. */
export const layerPicture = (root: HudItem) => itemPicture(root, PAGE, 1).children

/** Pictures of those boxes that belong to one of the roots but are hidden, as if they stood alone on the page. */
export function offscreenPictures(boxes: Iterable<HudItem>, roots: readonly HudItem[]): ItemPicture[] {
  const list: ItemPicture[] = []
  for (const box of boxes) {
    let top = box
    let seen = box.visible
    for (; top.parent; top = top.parent) seen &&= top.parent.visible
    if (!seen && roots.includes(top)) list.push(itemPicture(box, PAGE, 1))
  }
  return list
}

function same(a: Matrix, b: Matrix) {
  for (let i = 0; i < 6; i++) if (a[i] !== b[i]) return false
  return true
}
