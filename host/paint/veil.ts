import type { HudPicture, ItemPicture } from '../hud/types.ts'

/** Colour over the table: red, green and blue, premultiplied, and opacity. */
export type Veil = [number, number, number, number]

/** Names of the textures by which the interface shows the table once more, in front of what covered it. */
export const TABLE = /^(snap:\/\/dock_video|\w+View:\/\/PoolCam)$/
/** The sprite of masks and vignettes is clear in the middle. At its edges it has this colour and opacity. */
const EDGE_SHADE = { sprite: 'inner3x3', color: [0.039, 0.024, 0.02], alpha: 0.78 }
/** Share of the page's height from which an item counts as covering it. */
const MOST = 0.85

function coversPage({ matrix: [a, , , d, x], drawables }: ItemPicture, pageW: number, pageH: number) {
  return drawables.filter(({ rect }) => {
    const left = x + a * rect.x
    return left <= 1 && left + a * rect.w >= pageW - 1 && d * rect.h >= MOST * pageH
  })
}

/** All page-sized tints and pictures that lie over the table, as one colour. Opaque when the page hides the table. */
export function veilOf(hud: HudPicture, pageW: number, pageH: number): Veil {
  const veil: Veil = [0, 0, 0, 0]
  const lay = ([r, g, b]: readonly number[], share: number, opacity: number) => {
    ;[r, g, b, opacity].forEach((n, i) => {
      veil[i] += (n - veil[i]) * Math.min(share, 1)
    })
  }
  const visit = (item: ItemPicture) => {
    for (const drawable of item.blend ? [] : coversPage(item, pageW, pageH)) {
      const share = item.alpha * (drawable.tint[3] ?? 1)
      if (drawable.kind === 'box') lay(drawable.tint, share, 1)
      else if ('source' in drawable && drawable.source.sprite === EDGE_SHADE.sprite)
        lay(EDGE_SHADE.color, share * EDGE_SHADE.alpha, 1)
      else if (drawable.kind === 'image' && drawable.source.url && !drawable.mask) {
        const { url } = drawable.source
        if (TABLE.test(url)) lay([0, 0, 0], share, 1 - drawable.tint[0])
        else if (!url.startsWith('snap://')) lay([0, 0, 0], share, 1)
      }
    }
    item.children.forEach(visit)
  }
  for (const layer of hud.layers) if (layer.shown) layer.items.forEach(visit)
  return veil
}
