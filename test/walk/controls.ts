import type { Headless } from '#host/headless.ts'
import { Form } from '#host/hud/form.ts'
import type { HudItem } from '#host/hud/item.ts'
import { find } from '#host/hud/touch/hitTest.ts'
import { PAGE_W } from '#host/page.ts'

/** Something that a finger can reach now. */
export interface Control {
  /** Ids from the layer down; the same each time that its screen is open. */
  name: string
  x: number
  y: number
  kind: 'tap' | 'scroll' | 'back'
}

/** Rows of a list beyond these count as one control. */
const DISTINCT_ROWS = 12

/** The screen on top, with its menu and its dialog. */
export function placeOf({ page: { appEnv } }: Headless) {
  const screen = appEnv.getTopAppUI()?.constructor.name ?? ''
  return appEnv.curPmt ? `${screen} ${appEnv.curPmt.name}` : screen
}

/** Every item that takes a touch in its middle or in a corner, and every list that scrolls. */
export function controlsOf(h: Headless): Control[] {
  const { form } = h.page
  if (!(form instanceof Form)) throw new Error('the page has no form')
  const controls: Control[] = []
  const pageH = h.page.appEnv.scrSize[1]
  const visit = (item: HudItem, name: string) => {
    if (!item.visible || item.uiEvent === false) return
    const [a, b, c, d, tx, ty] = item.pageMatrix()
    for (const share of item.w && item.h ? [0.5, 0.1, 0.9] : []) {
      const [u, v] = [item.left + Math.abs(item.w) * share, item.top + Math.abs(item.h) * share]
      const [x, y] = [a * u + c * v + tx, b * u + d * v + ty]
      const found = x > 0 && x < PAGE_W && y > 0 && y < pageH && find([form], x, y)
      if (!found || found === 'off') continue
      const scrolls = !!item.scrollable?.canScroll() && isWithin(found.hit, item)
      if (!scrolls && found.owner !== item) continue
      controls.push({ name, x, y, kind: scrolls ? 'scroll' : 'tap' })
      break
    }
    for (const [i, child] of item.children.entries())
      visit(child, `${name}/${child.id ?? ''}${Math.min(i, DISTINCT_ROWS)}`)
  }
  for (const layer of form.layers) if (layer.shown) visit(layer.root, `${placeOf(h)} `)
  return controls
}

const isWithin = (item: HudItem | null, box: HudItem): boolean =>
  !!item && (item === box || isWithin(item.parent, box))
