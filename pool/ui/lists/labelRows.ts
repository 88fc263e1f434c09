import type { ItemDesc } from '#host/hud/types.ts'
import { MID, onTap, smart } from '../css/layers.ts'
import { IXOUI } from '../css/style.ts'
import { glassGroup } from '../dlc/me/groups.ts'
import { NOTE, type TextStyle, textBlock, textLine } from './rowParts.ts'

type Row = ItemDesc & { h: number }

export const LABEL_ROW_H = 116
/** Left edge of a row's value. */
export const VALUE_X = 220
const GROUP_GAP = 14
const VALUE: TextStyle = { size: 32 }

/** A label and what belongs to it. With `tap` it is a button with an arrow. */
export function labelRow(
  id: string,
  text: string,
  value: readonly ItemDesc[],
  tap?: () => void,
  h = LABEL_ROW_H,
): Row {
  const children = [
    textLine('', [34, h / 2], VALUE_X - 50, text, { ...NOTE, size: 30, shrink: true }),
    ...value,
  ]
  if (!tap) return { id, w: 'FW', h, children }
  const arrow = { type: 'image', spl: IXOUI, image: 'img_more' } as const
  const inset = { smtx: 12, smty: 10, smtw: 'FW-24', smth: 'FH-20' }
  return {
    type: 'key',
    id,
    w: 'FW',
    h,
    audio_down: 'audio/button2.wav',
    state_down: smart({ type: 'box', color: [1, 0.95, 0.8, 0.12], coner: 26, ...inset }),
    children: [...children, { type: 'icon', pos: ['FW-46', h / 2], w: 56, h: 56, ...MID, obj: arrow }],
    ...onTap(tap),
  }
}

/** The value of a row: up to two lines. */
export const valueText = (id: string, text: string, style = VALUE): ItemDesc =>
  textBlock(id, [VALUE_X, 8], `FW-${VALUE_X + 80}`, 'FH-16', text, style, 1)

/** Rows in a box of dark glass, as one row of a scroll box. */
export function labelGroup(id: string, rows: readonly Row[]): Row {
  let h = 0
  const tops: number[] = []
  for (const row of rows) {
    tops.push(h)
    h += row.h
  }
  const placed = rows.map((row, i) => ({ ...row, pos: [0, tops[i] ?? 0] }))
  return { id, w: 'FW', h: h + GROUP_GAP, children: [glassGroup('', 0, h, tops.slice(1), placed)] }
}
