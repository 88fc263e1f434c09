import type { HudDrawable } from '../drawable.ts'
import type { TextRun } from '../types.ts'
import type { ObjectRun, TextRun as SetRun, Style } from './typeset.ts'

/** Null and undefined give an empty text. */
export const asText = (text: unknown) => (text === null || text === undefined ? '' : String(text))

/** One run of rich text as the typesetter takes it; `base` is the style of the text around it. */
export function readRun(text: HudDrawable, base: Style, run: TextRun): SetRun | ObjectRun {
  const { world } = text
  const place = {
    centred: !!run.av,
    tap: run.OnClick?.bind(run),
    last: !!(run.l_end ?? run.line_end),
    lineH: run.line_h,
    lineCentred: !!run.ah,
  }
  const drawable = run.obj ? world.createDrawable(run.obj) : null
  if (drawable) {
    drawable.outer = text
    drawable.item = text.item
    drawable.attach()
    const [naturalW, naturalH] = drawable.natural()
    const w = run.ow ?? naturalW
    return {
      ...place,
      drawable,
      w,
      h: run.oh ?? naturalH,
      drawnW: run.dw ?? w,
      dx: run.ox ?? 0,
      dy: run.oy ?? 0,
    }
  }
  const font = run.font ?? base.font
  const style: Style = {
    font,
    // The fonts "c1", "c2" and so on have a size of their own.
    size: run.font_size ?? run.size ?? (/^c\d+$/.test(run.font ?? '') ? world.fonts.size(font) : base.size),
    bold: run.style === undefined ? base.bold : run.style.includes('b'),
    underline: run.style === undefined ? base.underline : run.style.includes('u'),
    color: run.color,
  }
  return { ...place, text: asText(Array.isArray(run.t) ? run.t[0] : run.t), style }
}
