import { existsSync, readFileSync } from 'node:fs'
import { IVORY } from './colours.ts'
import { type Graphic, plain, type Stop } from './svg.ts'

const inner = (file: string) => {
  if (!existsSync(file)) throw new Error(`there is no icon ${file}`)
  return readFileSync(file, 'utf8')
    .replace(/^[\s\S]*?<svg[^>]*>|<\/svg>\s*$/g, '')
    .replace(/<path stroke="none" d="M0 0h24v24H0z" fill="none"\s*\/>/, '')
    .replace(/\s+/g, ' ')
}

/** Strokes of our own on the grid of the outline icons: 24 wide, 2 thick, round ends. */
const own: Record<string, string> = {
  jump: '<circle cx="6.5" cy="17.3" r="3.7"/><path d="M5 10.2 2.7 2.8"/><path d="M11 12C13 6.6 20 7 20.4 17"/><path d="m17.4 14.4 3 3 2.6-3.2"/>',
  topview:
    '<path d="M2.5 12s3.4-6 9.5-6 9.5 6 9.5 6-3.4 6-9.5 6-9.5-6-9.5-6Z" transform="translate(12 5.2) scale(.72) translate(-12 -12)" stroke-width="2.6"/><path d="M12 5.2h.01" stroke-width="3.4"/><rect x="2.5" y="13" width="19" height="9.5" rx="2"/><path d="M8 17.7h.01M14.5 16.7h.01M17 18.9h.01" stroke-width="2.4"/>',
  movebal:
    '<circle cx="12" cy="12" r="3.4"/><path d="m9.4 4.6 2.6-2.6 2.6 2.6M9.4 19.4l2.6 2.6 2.6-2.6M4.6 9.4 2 12l2.6 2.6M19.4 9.4 22 12l-2.6 2.6"/>',
  tablescan:
    '<path d="M3 7V5a2 2 0 0 1 2-2h2M17 3h2a2 2 0 0 1 2 2v2M21 17v2a2 2 0 0 1-2 2h-2M7 21H5a2 2 0 0 1-2-2v-2"/><path d="M8 9.4h8l2 5.8H6Z"/>',
  cueball:
    '<circle cx="8" cy="16" r="5"/><path d="M6 15.6a2 2 0 0 1 1.6-1.6"/><path d="M14.2 9.8 20.2 3l.8.8Z"/>',
}

/** A line icon on its grid of 24, without colour or width. */
export const strokes = (name: string) =>
  own[name] ?? inner(`node_modules/@tabler/icons/icons/outline/${name}.svg`)

/** A filled emblem on its grid of 256. */
export const emblem = (name: string) =>
  inner(`node_modules/@phosphor-icons/core/assets/fill/${name}-fill.svg`)

/** A line icon around (x, y), `size` wide, over a black copy that lifts it. */
export function lineIcon(
  name: string,
  x: number,
  y: number,
  size: number,
  colour = IVORY,
  width = 2,
): Graphic {
  const k = size / 24
  const body = strokes(name)
  return plain(
    `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${k})" fill="none" stroke-linecap="round" ` +
      `stroke-linejoin="round" stroke-width="${width}"><g stroke="#000" opacity=".5" transform="translate(0 .9)">` +
      `${body}</g><g stroke="${colour}">${body}</g></g>`,
  )
}

/** An emblem struck in metal around (x, y), its grid `size` wide. */
export function struck(
  path: string,
  x: number,
  y: number,
  size: number,
  metal: Stop[],
  dark = '#3A1F0A',
): Graphic {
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
