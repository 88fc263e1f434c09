import { existsSync, readFileSync } from 'node:fs'
import { IVORY } from './colours.ts'
import { type Ink, plain, type Stop } from './svg.ts'

const inner = (file: string) => {
  if (!existsSync(file)) throw new Error(`there is no icon ${file}`)
  return readFileSync(file, 'utf8')
    .replace(/^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g, '')
    .replace(/<path stroke="none" d="M0 0h24v24H0z" fill="none"\s*\/>/, '')
    .replace(/\s+/g, ' ')
}

/** Strokes of our own on the grid of the outline icons: 24 wide, 2 thick, round ends. */
const own: Record<string, string> = {
  jump: '<circle cx="6.5" cy="17" r="3.2"/><path d="M8.6 13.6 20 4.2"/><path d="M12.5 17.5c1.2-4.4 5.6-4.6 7.2-1"/><path d="M20.4 12.9l-.5 3.8-3.5-1.2"/>',
  topview:
    '<path d="M5.4 13h13.2l2.4 7.4H3Z"/><path d="M8.4 17h.01M12 17h.01M15.6 17h.01"/><rect x="8.6" y="3" width="6.8" height="5.6" rx="1.4"/><path d="M12 5.8h.01"/>',
  movebal:
    '<circle cx="12" cy="12" r="3.6"/><path d="M12 5V2M10.4 3.4 12 1.8l1.6 1.6M12 19v3M10.4 20.6 12 22.2l1.6-1.6M5 12H2M3.4 10.4 1.8 12l1.6 1.6M19 12h3M20.6 10.4l1.6 1.6-1.6 1.6"/>',
  tablescan:
    '<path d="M3 7V5a2 2 0 0 1 2-2h2M17 3h2a2 2 0 0 1 2 2v2M21 17v2a2 2 0 0 1-2 2h-2M7 21H5a2 2 0 0 1-2-2v-2"/><path d="M8 9.4h8l2 5.8H6Z"/>',
  cueball: '<circle cx="8" cy="15.6" r="4.6"/><path d="M12.6 11.4 21 3"/>',
}

/** A line icon on its grid of 24, without colour or width. */
export const strokes = (name: string) =>
  own[name] ?? inner(`node_modules/@tabler/icons/icons/outline/${name}.svg`)

/** A filled emblem on its grid of 256. */
export const emblem = (name: string) =>
  inner(`node_modules/@phosphor-icons/core/assets/fill/${name}-fill.svg`)

/** A line icon round (x, y), `size` wide, over a black copy that lifts it. */
export function lineIcon(name: string, x: number, y: number, size: number, colour = IVORY, width = 2): Ink {
  const k = size / 24
  const body = strokes(name)
  return plain(
    `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${k})" fill="none" stroke-linecap="round" ` +
      `stroke-linejoin="round" stroke-width="${width}"><g stroke="#000" opacity=".5" transform="translate(0 .9)">` +
      `${body}</g><g stroke="${colour}">${body}</g></g>`,
  )
}

/** An emblem struck in metal round (x, y), its grid `size` wide. */
export function struck(
  path: string,
  x: number,
  y: number,
  size: number,
  metal: Stop[],
  dark = '#3A1F0A',
): Ink {
  const k = size / 256
  const at = 'gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="20" y2="236"'
  return d => {
    const light = d.lin(
      [
        [0, '#fff', 0.95],
        [0.5, '#fff', 0],
      ],
      at,
    )
    return (
      `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${k})">` +
      `<g opacity=".65" transform="translate(0 9)" ${d.blur(9)}>${path}</g>` +
      `<g fill="${dark}" transform="translate(0 5)">${path}</g><g fill="${d.lin(metal, at)}">${path}</g>` +
      `<g fill="none" stroke="${light}" stroke-width="4" opacity=".8">${path}</g></g>`
    )
  }
}
