/*
 * Builds SVG text for a pool table seen from above and for single balls lying on cloth. Each
 * drawing is a function of a context `d`, which supplies the gradients and blurs that its shapes
 * refer to. The table calls the cloth drawing with its own `d`, inside a shifted group, so the
 * lamp's place counts from the corner of the bed.
 */
import { ball } from './balls.ts'
import { BRASS } from './colours.ts'
import { type Graphic, group, place, round } from './svg.ts'

/** Cloth in the light of a lamp over (x, y), which reaches `far`. */
export const cloth =
  (w: number, h: number, x: number, y: number, far: number, r = 0): Graphic =>
  d => {
    // User space units keep the light round on a cloth that is not square.
    const light = d.rad(
      [
        [0, '#2BB08C'],
        [0.3, '#178C6E'],
        [0.62, '#0B5A48'],
        [1, '#052A22'],
      ],
      `gradientUnits="userSpaceOnUse" cx="${x}" cy="${y}" r="${far}"`,
    )
    return `<rect width="${w}" height="${h}" rx="${r}" fill="${light}"/>`
  }

/** A pool table from above, standing on its short end: rail, cushions, six pockets, cloth under a lamp. */
export function tableFromAbove(w: number, h: number): Graphic {
  // All three follow from the width: at w = 400 they are 30, 12 and 20.8.
  const rail = w * 0.075
  const nose = w * 0.03
  const pocket = w * 0.052
  return d => {
    const wood = (across: boolean) =>
      d.lin(
        [
          [0, '#2A140A'],
          [0.12, '#6A3A1C'],
          [0.5, '#4A2612'],
          [0.88, '#5E3218'],
          [1, '#1E0E07'],
        ],
        across ? 'x2="1" y2="0"' : 'x2="0" y2="1"',
      )
    const [x, y, iw, ih] = [rail, rail, w - 2 * rail, h - 2 * rail]
    // Corner pockets sit 0.7 `nose` inside the inner edge, middle ones 0.3 outside it: at w = 400
    // the left ones have cx 38.4 and 26.4.
    const holes = [0, 0.5, 1].flatMap(t =>
      [0, 1].map(side => {
        const cx = round(
          side ? x + iw - (t === 0.5 ? -nose * 0.3 : nose * 0.7) : x + (t === 0.5 ? -nose * 0.3 : nose * 0.7),
        )
        const cy = round(y + nose * 0.7 + t * (ih - nose * 1.4))
        return (
          `<circle cx="${cx}" cy="${cy}" r="${round(pocket * 1.22)}" fill="${d.lin(BRASS)}"/>` +
          `<circle cx="${cx}" cy="${cy}" r="${round(pocket)}" fill="#070403"/>`
        )
      }),
    )
    const bed = `x="${round(x + nose)}" y="${round(y + nose)}" width="${round(iw - 2 * nose)}" height="${round(ih - 2 * nose)}"`
    // Later shapes cover earlier ones. The pockets come last because they overlap both rail and
    // cloth.
    return (
      `<rect width="${w}" height="${h}" rx="${rail * 0.9}" fill="${wood(true)}"/>` +
      `<rect x="${rail}" width="${w - 2 * rail}" height="${rail}" fill="${wood(false)}"/><rect x="${rail}" y="${h - rail}" width="${w - 2 * rail}" height="${rail}" fill="${wood(false)}"/>` +
      `<rect x="${x}" y="${y}" width="${iw}" height="${ih}" fill="#0E6B55"/>` +
      `<rect ${bed} fill="#000" opacity=".45" ${d.blur(nose * 0.5)}/>` +
      `<g transform="translate(${round(x + nose)} ${round(y + nose)})">${cloth(iw - 2 * nose, ih - 2 * nose, iw / 2, ih * 0.42, ih * 0.62)(d)}</g>` +
      holes.join('')
    )
  }
}

/** A real ball on the cloth with its shadow; (x, y) is its middle. */
export const lyingBall = (number: number, x: number, y: number, size: number, colour?: string): Graphic => {
  const r = size * 0.41
  // The shadow goes first, so that the ball covers its middle.
  return group(
    d =>
      `<ellipse cx="${round(x + r * 0.12)}" cy="${round(y + r * 0.42)}" rx="${round(r * 1.12)}" ry="${round(r * 0.86)}" opacity=".6" ${d.blur(round(r * 0.2))}/>`,
    place(x - size / 2, y - size / 2, ball(number, size, colour ? { colour } : {})),
  )
}
