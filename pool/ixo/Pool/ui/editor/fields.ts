/*
 * Converts numbers, angles and points to text for the panel's fields, and typed text back into
 * values. The `apply` of a cell calls its setter only when the text can be read; otherwise the
 * input is dropped without a message.
 */
import type { V3 } from '#host/scene/types.ts'
import { MAX_NUMBER } from '../../game/editor/layoutFile.ts'
import type { FieldCell } from './objectPanel.ts'

/** Formats a number for the panel. */
export const short = (n: number, digits = 3) => String(Number(n.toFixed(digits)))
export const pointText = (point: V3) => point.map(n => short(n)).join(',')

/**
 * Blank text is turned into NaN first, since `Number('')` would give 0. NaN fails the comparison,
 * so it gives null just as a number beyond the limit does.
 */
function readNumber(text: string) {
  const n = text.trim() ? Number(text) : Number.NaN
  return Math.abs(n) <= MAX_NUMBER ? n : null
}

export const numberField = (
  id: string,
  title: string,
  text: string,
  set: (n: number) => void,
): FieldCell => ({
  kind: 'field',
  id,
  title,
  text,
  apply(typed) {
    const n = readNumber(typed)
    if (n !== null) set(n)
  },
})

/** A field for an angle, which is shown in degrees and stored in radians. */
export const angleField = (id: string, title: string, angle: number, set: (angle: number) => void) =>
  numberField(id, title, ((angle * 180) / Math.PI).toFixed(1), degrees => set((degrees / 180) * Math.PI))

export const pointField = (
  id: string,
  title: string,
  point: V3 | undefined,
  set: (x: number, y: number) => void,
): FieldCell => ({
  kind: 'field',
  id,
  title,
  text: point ? pointText(point) : '',
  apply(typed) {
    // Takes the ASCII and the full-width comma. `pointText` writes three numbers but only two are
    // read back: "42,50,1" sets 42 and 50.
    const [x = null, y = null] = typed.split(/[,，]/).map(readNumber)
    if (x !== null && y !== null) set(x, y)
  },
})

/** The fields for the position of an object. */
export const placeRow = ([x, y, z]: V3, digits: number, move: (to: V3) => void) => [
  numberField('x', 'X', short(x, digits), n => move([n, y, z])),
  numberField('y', 'Y', short(y, digits), n => move([x, n, z])),
]
