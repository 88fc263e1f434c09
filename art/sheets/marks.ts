import { round } from '../draw/svg.ts'
import { type SheetSource, still } from '../sheet.ts'

/** What is painted on the cloth. One unit of a mark is `scale` table units in the scene that lays it down. */
const sheet = (name: string, sprites: SheetSource['sprites']): SheetSource => ({
  file: `ixo/Pool/images/marks/spl_${name}.spl`,
  sprites,
})

/** Baseline 16 table units long with the D, radius 3.6, on its lower side, at 0.023 units. */
const D = round(3.6 / 0.023)

export const marks: SheetSource[] = [
  sheet('snk', [
    still(
      'mark',
      696,
      330,
      () =>
        `<g fill="none" stroke="#fff" stroke-width="5"><path d="M0 165H696"/><path d="M${348 - D} 165a${D} ${D} 0 0 0 ${2 * D} 0"/></g>`,
    ),
    still('spot', 24, 24, () => '<circle cx="12" cy="12" r="10.5" fill="#fff"/>'),
  ]),
  sheet('8ball', [still('mark', 571, 12, () => '<rect y="4" width="571" height="4" fill="#fff"/>')]),
  sheet('CurBall', [
    still('BallPos', 170, 170, d => {
      const light = d.rad([
        [0.6, '#fff', 0],
        [0.74, '#fff', 0.35],
        [0.84, '#fff', 1],
        [0.92, '#fff', 0.35],
        [1, '#fff', 0],
      ])
      return `<circle cx="85" cy="85" r="85" fill="${light}"/>`
    }),
  ]),
]
