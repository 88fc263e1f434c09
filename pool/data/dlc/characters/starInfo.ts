import type { TextRun } from '#host/hud/types.ts'
import type { Say } from '#pool/txt/language.ts'

const grey = (level: number) => [level, level, level, 1]

/** A heading and the conditions of the three stars; the second and third are grey unless their flag is set. */
export const starInfo = (t: Say, conditions: readonly string[], flags: readonly unknown[]): TextRun[] => [
  { t: t('完成度: ', 'Completion: '), av: 1, l_end: 1, font: 'c2' },
  ...conditions.flatMap((condition, i): TextRun[] => {
    const lit = i === 0 || flags[i - 1]
    const obj = { type: 'image', spl: 'ixo/Pool/images/ZellLife.spl', image: 'star_on' } as const
    return [
      { obj: { ...obj, color: grey(lit ? 1 : 0.3) }, ow: 42, oh: 44, dw: 44, ox: -4 },
      { t: `: ${condition}`, av: 1, color: grey(lit ? 1 : 0.5), l_end: 1, font: 'c1' },
    ]
  }),
]
