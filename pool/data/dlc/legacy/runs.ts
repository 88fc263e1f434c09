/*
 * Small builders for the text runs that the legacy cards are made of. Extra properties are spread
 * last in those that accept them, so a caller can override a default such as the font.
 */
import type { Color, TextRun } from '#host/hud/types.ts'
import type { CardContext } from './types.ts'

export const SHEET = 'ixo/Pool/images/Wendor.spl'
export const END = { l_end: 1 } as const

export const text = (t: TextRun['t'], more?: TextRun): TextRun => ({ t, av: 1, font: 'c1', ...more })

export const spacer = (ow: number, oh: number, more?: TextRun): TextRun => ({
  obj: { type: 'box', color: [0, 0, 0, 0] },
  ow,
  oh,
  ...more,
})
/** Ends the line, and moves the next one by so much. */
export const lineGap = (line_h: number) => spacer(10, 10, { ...END, line_h })

export const separator = ({ scrSize }: CardContext, more: TextRun): TextRun => ({
  obj: { type: 'box', color: [0.5, 0.5, 0.5, 1] },
  ow: scrSize[0] / 2,
  oh: 2,
  ...END,
  ...more,
})

/**
 * The picture's dw of 48 exceeds the 32 given to ow; the shift of -8 is half the difference.
 */
export const star = (ow = 32, color?: Color): TextRun => ({
  obj: { type: 'image', spl: SHEET, image: 'star_on', ...(color && { color }) },
  ow,
  oh: 48,
  dw: 48,
  ox: -8,
})

export const cashIcon = (more?: TextRun, spl = SHEET): TextRun => ({
  obj: { type: 'image', spl, image: 'cash_64' },
  ow: 48,
  oh: 48,
  ...more,
})
