import type { MarkDef } from './types.ts'

/** A picture on the cloth and how far it has faded in. */
export interface Mark {
  def: MarkDef
  /** Fraction of its colour's alpha that shows. */
  level: number
  /** What the level gains in a tick. */
  step: number
}

export const makeMark = (def: MarkDef): Mark => ({ def, level: 1, step: 0 })

export function fadeMark(mark: Mark, direction: 1 | -1): void {
  mark.step = (mark.def.fade ?? 1) * direction
}

export function stepMark(mark: Mark): void {
  if (mark.step === 0) return
  mark.level += mark.step
  if (mark.level > 0 && mark.level < 1) return
  mark.level = mark.level <= 0 ? 0 : 1
  mark.step = 0
}
