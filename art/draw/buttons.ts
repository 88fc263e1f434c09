import { BRASS, EMERALD } from './colours.ts'
import { lineIcon } from './icons.ts'
import { type Graphic, round, type Stop } from './svg.ts'

/** Disc of dark glass with a brass rim, `s` wide with room for its shadow. On: emerald. */
export function disc(s: number, { on = false, rim = 0.03 } = {}): Graphic {
  const c = s / 2
  const r = s * 0.455
  const glass: Stop[] = on
    ? [
        [0, '#1FA583'],
        [1, '#0B4E3E'],
      ]
    : [
        [0, '#4A362A', 0.92],
        [0.62, '#241812', 0.9],
        [1, '#120B08', 0.92],
      ]
  return d => {
    const gloss = d.lin([
      [0, '#fff', 0.3],
      [1, '#fff', 0],
    ])
    return (
      `<circle cx="${c}" cy="${c * 1.04}" r="${r}" opacity=".55" ${d.blur(s * 0.022)}/>` +
      `<circle cx="${c}" cy="${c}" r="${r - 1}" fill="${d.rad(glass, 'cx=".5" cy=".22" r=".85"')}"/>` +
      `<path d="M${c - r * 0.8} ${c - r * 0.1}a${r * 0.82} ${r * 0.82} 0 0 1 ${r * 1.6} 0` +
      `a${r * 1.15} ${r * 0.75} 0 0 0 ${-r * 1.6} 0Z" fill="${gloss}" opacity=".55"/>` +
      `<circle cx="${c}" cy="${c}" r="${r - s * 0.016}" fill="none" stroke="${d.lin(BRASS)}" stroke-width="${s * rim}"/>`
    )
  }
}

/** Round game button: a disc with one line icon. */
export const roundButton =
  (icon: string, s = 96, { on = false, k = 0.46 } = {}): Graphic =>
  d =>
    disc(s, { on })(d) + lineIcon(icon, s / 2, s / 2, s * k)(d)

interface Glass {
  fill?: [string, string, string]
  alpha?: number
  rim?: string
  rimAlpha?: [number, number, number]
  /** Light and dark change only within this distance of the upper and lower edge. */
  edge?: number
  line?: number
}

/** Rounded box of dark glass with a light upper edge. Even in the middle, so that it can be stretched. */
export function box(w: number, h: number, r: number, glass: Glass = {}): Graphic {
  const {
    fill = ['#46332A', '#241912', '#17100C'],
    alpha = 0.88,
    rim = '#D9AE62',
    edge = r,
    line = 2,
  } = glass
  const rimAlpha = glass.rimAlpha ?? [0.85, 0.3, 0.4]
  const at = [0, edge / h, 1 - edge / h, 1]
  const part = [0, 1, 1, 2]
  return d => {
    const body = d.lin(at.map((o, i): Stop => [round(o, 4), fill[part[i]], alpha]))
    const edgeLight = d.lin(at.map((o, i): Stop => [round(o, 4), rim, rimAlpha[part[i]]]))
    return (
      `<rect x="${line / 2}" y="${line / 2}" width="${w - line}" height="${h - line}" rx="${r - line / 2}" ` +
      `fill="${body}" stroke="${edgeLight}" stroke-width="${line}"/>`
    )
  }
}

type KeyLayer = 'bgd' | 'bgu' | 'fmd' | 'fmu'

/**
 * The main button's white layers, 126 by 100: lip, body, lower rim, upper rim. Scripts often tint the body black,
 * which swallows its shading, so the upper rim carries a sheen too.
 */
export function mainButton(layer: KeyLayer): Graphic {
  const shades: Record<KeyLayer, Stop[]> = {
    bgd: [
      [0, '#a8a8a8'],
      [1, '#5e5e5e'],
    ],
    bgu: [
      [0, '#e2e2e2'],
      [0.48, '#c2c2c2'],
      [0.52, '#aaaaaa'],
      [1, '#8e8e8e'],
    ],
    fmd: [
      [0.4, '#fff', 0],
      [0.6, '#e8e8e8', 0.8],
      [1, '#c8c8c8'],
    ],
    fmu: [
      [0, '#fff'],
      [0.4, '#fff', 0.8],
      [0.6, '#fff', 0],
    ],
  }
  return d => {
    const colour = d.lin(shades[layer])
    const rim = layer[0] === 'f'
    const g = rim ? 2 : 0
    const paint = rim ? `fill="none" stroke-width="3.4" stroke="${colour}"` : `fill="${colour}"`
    const sheen = d.lin([
      [0, '#fff', 0.34],
      [1, '#fff', 0.04],
    ])
    return (
      `<rect x="${6 + g}" y="${7 + g + (layer === 'bgd' ? 6 : 0)}" width="${114 - 2 * g}" height="${82 - 2 * g}" ` +
      `rx="${41 - g}" ${paint}/>` +
      (layer === 'fmu' ? `<rect x="13" y="12" width="100" height="36" rx="18" fill="${sheen}"/>` : '')
    )
  }
}

/** Wide button with a lip below. Its corners end before `border`, where scripts cut it. */
export function pill(
  w: number,
  h: number,
  [top, low]: readonly [string, string] = EMERALD,
  lip = 5,
  border = Infinity,
): Graphic {
  const H = h - 6 - lip
  const bar = (x: number, y: number, height: number, more: string) =>
    `<rect x="${x}" y="${y}" width="${w - 2 * x}" height="${round(height)}" rx="${round(Math.min(height / 2, border - x))}" ${more}/>`
  return d => {
    const body = d.lin([
      [0, top],
      [1, low],
    ])
    const sheen = d.lin([
      [0, '#fff', 0.42],
      [1, '#fff', 0.04],
    ])
    const rim = d.lin([
      [0, '#FBE6B4', 0.85],
      [0.6, '#FBE6B4', 0.25],
      [1, '#FBE6B4', 0.42],
    ])
    return (
      bar(3, 3 + lip, H, `fill="${low}"`) +
      bar(3, 3 + lip, H, 'opacity=".42"') +
      bar(4, 4, H - 2, `fill="${body}" stroke="${rim}" stroke-width="2"`) +
      `<g ${d.clip(bar(7, 7, H - 8, ''))}>${bar(7, 7, H * 0.4, `fill="${sheen}"`)}</g>`
    )
  }
}
