/*
 * Lays out, scales, cuts and draws text, either one plain string or a list of styled runs with
 * objects in between. A change of content or font size drops the stored layout, and the next
 * measuring or drawing sets the text again for its width and scale. Drawing first finds the scale,
 * then the lines that are left after cutting, and then turns their spans into glyph lines and
 * pictures, up to the letter that a running reading has reached. Texts that share a scale must
 * tell each other when their content or rectangle changes.
 */
import { HudDrawable } from '../drawable.ts'
import type { HudItem } from '../item.ts'
import { asText, readRun } from '../text/runs.ts'
import {
  cutLine,
  type ObjectRun,
  type Rules,
  type TextRun as SetRun,
  type Span,
  type Style,
  type Typeset,
  typeset,
} from '../text/typeset.ts'
import type {
  Color,
  DrawableDesc,
  DrawablePicture,
  Flag,
  GlyphLine,
  Rect,
  TextFields,
  TextRun,
} from '../types.ts'
import type { World } from '../world.ts'

const WHITE: Color = [1, 1, 1, 1]
const SHADOW: Color = [0, 0, 0, 0.25]

/** "text", and the base class of clocks and counting numbers. */
export class TextDrawable extends HudDrawable {
  /**
   * The plain text as it was set. It is empty while runs are shown, so getText then returns an
   * empty string.
   */
  #given: string
  /**
   * Null for plain text. An empty list still counts as rich text.
   */
  #runs: (SetRun | ObjectRun)[] | null = null
  protected readonly style: Style
  #alignH: number
  readonly #alignV: number
  wraps: boolean
  readonly #lineSpace: number
  readonly #charSpace: number
  #cuts: boolean
  #fits: boolean
  /** True when all such texts of one key take the smallest scale among them. */
  readonly #fitsAlike: boolean
  readonly #outline: Color | undefined
  readonly #shadow: number
  readonly #shadowColor: Color

  /**
   * The last layout only, with the width and scale it was made for. It must be dropped whenever
   * content or style changes, as neither is compared.
   */
  #laid: { width: number; scale: number; set: Typeset } | null = null
  /**
   * A reading in progress. It is an object of its own on the clock, because subclasses use their
   * own step for other things.
   */
  #reading: { step(): void; letters: number } | null = null
  #readSpeed = 1
  #wait = 0

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const text = desc as TextFields
    const font = text.font ?? 's'
    const marks = text.style ?? ''
    this.#given = asText(text.text)
    this.style = {
      font,
      size: text.font_size ?? world.fonts.size(font),
      bold: marks.includes('b'),
      underline: marks.includes('u'),
    }
    this.#alignH = text.align_h ?? 0
    this.#alignV = text.align_v ?? 0
    this.wraps = !!text.wrap
    this.#lineSpace = text.l_space ?? 0
    this.#charSpace = text.c_space ?? 0
    this.#cuts = !!text.dotcut
    // Values 1 and 3 both shrink the text to its rectangle; others leave it at full size.
    this.#fits = text.fit_scale === 1 || text.fit_scale === 3
    this.#fitsAlike = !!text.fit_scale_sync
    this.#outline = text.edge_color
    // Takes effect only with the shader that draws shadows.
    this.#shadow = text.shadow ?? 2
    this.#shadowColor = text.shadow_color ?? SHADOW
  }

  // --------------------------------------------------------------------------------------------- measuring

  #setAt(width: number, scale: number): Typeset {
    const old = this.#laid
    // Measuring and drawing ask for the same layout many times over, and this saves setting it
    // again.
    if (old && old.width === width && old.scale === scale) return old.set
    const rules: Rules = {
      width,
      scale,
      lineSpace: this.#lineSpace,
      charSpace: this.#charSpace,
      rich: this.#runs !== null,
    }
    const set = typeset(this.world.fonts, this.#runs ?? [{ text: this.#given, style: this.style }], rules)
    this.#laid = { width, scale, set }
    return set
  }
  /**
   * Rich text breaks at its width even when wrapping is off.
   */
  get #breaks() {
    return this.wraps || this.#runs !== null
  }
  #wrapWidth(w: number | undefined) {
    // An unknown or zero width means that lines aren't broken at all.
    return this.#breaks && w && w > 0 ? w : Number.POSITIVE_INFINITY
  }

  /** Scale at which the text fits its rectangle, at most 1. */
  #fit(): number {
    const { w, h } = this
    const fits = (scale: number) => {
      const set = this.#setAt(this.#wrapWidth(w), scale)
      // A side of 0 or less sets no limit, and the small tolerance keeps rounding errors from
      // shrinking a text that fits exactly.
      return (w <= 0 || set.w <= w + 0.01) && (h <= 0 || set.h <= h + 0.01)
    }
    if (!this.#fits || fits(1)) return 1
    // Without line breaks the size grows evenly with the scale, so one division is enough: 200
    // wide in a room of 100 gives 0.5.
    if (!this.#breaks) {
      const set = this.#setAt(Number.POSITIVE_INFINITY, 1)
      return Math.min(w > 0 ? w / set.w : 1, h > 0 ? h / set.h : 1)
    }
    // With line breaks the number of lines changes with the scale, so the scale is searched by
    // halving. Seven rounds narrow 0.1 to 1 down to about 0.007.
    let low = 0.1
    let high = 1
    for (let i = 0; i < 7; i++) {
      const middle = (low + high) / 2
      if (fits(middle)) low = middle
      else high = middle
    }
    // The largest scale found to fit. If even the smallest tries are too big, it stays at 0.1,
    // which isn't tested itself.
    return low
  }
  #scale(): number {
    const own = this.#fit()
    // Asks the others for their own fit and not for their shared scale, which would call back here
    // without end.
    return this.#fitsAlike ? Math.min(own, ...this.#alike().map(text => text.#fit())) : own
  }
  /** Texts of the same key that share one scale. */
  #alike(): TextDrawable[] {
    let key: HudItem | null = this.item
    // Climbs to the nearest key around the item. Without one the list stays empty and the text
    // keeps its own scale.
    while (key && key.type !== 'key') key = key.parent
    const found: TextDrawable[] = []
    const visit = (item: HudItem) => {
      for (const drawable of item.drawables()) {
        // Texts inside stacked drawables count too, one level deep.
        for (const one of [drawable, ...drawable.layers()])
          if (one instanceof TextDrawable && one.#fitsAlike) found.push(one)
      }
      for (const child of item.children) visit(child)
    }
    if (key) visit(key)
    return found
  }

  override natural(w?: number): readonly [number, number] {
    // Measured at full scale, since the rectangle may itself depend on this size.
    const set = this.#setAt(this.#wrapWidth(w), 1)
    return [set.w, set.h]
  }
  /** Size of the text when it wraps at its present width. */
  wrapped() {
    return this.natural(this.w)
  }
  /** What a native text input needs to show the text in the same way. */
  setting() {
    // The top offset follows the vertical alignment: a text 40 high in a height of 100 starts at
    // 30 when the alignment is 1. A text that is too high starts at 0.
    const { font, size, bold } = this.style
    const { fonts } = this.world
    const face = fonts.text(font)
    return {
      font: fonts.family(face.face),
      size,
      bold: face.bold || bold,
      align: this.#alignH,
      top: (Math.max(0, this.h - this.wrapped()[1]) * this.#alignV) / 2,
      lineH: size * 1.2 + this.#lineSpace,
      space: this.#charSpace,
      multiline: this.wraps,
    }
  }
  /** The text laid out as it is drawn. */
  #drawn() {
    return this.#setAt(this.#wrapWidth(this.w), this.#scale())
  }
  override getTextW() {
    const { w } = this.#drawn()
    // Lines are shortened only when drawn, so the layout can still be wider than what is seen.
    return this.#cuts && this.w > 0 ? Math.min(w, this.w) : w
  }
  override getTextH() {
    return this.#drawn().h
  }

  /** Called when text or style has changed: the text must be laid out again. */
  protected textChanged() {
    this.#laid = null
    // A longer or shorter text can change the common scale, so the others have to be drawn again.
    if (this.#fitsAlike) for (const text of this.#alike()) if (text !== this) text.changed()
    this.resized()
  }
  protected override placed() {
    // A new rectangle can change the common scale as well.
    if (this.#fitsAlike) for (const text of this.#alike()) if (text !== this) text.changed()
  }

  // -------------------------------------------------------------------------------------------- operations

  override setText(text: string | number | null | undefined) {
    const next = asText(text)
    // Ends a reading even when the same text is set again, and then without OnReadDone.
    this.#endReading()
    // Equal plain text costs no new layout. Runs are always replaced, even by an equal string.
    if (next === this.#given && !this.#runs) return
    this.#given = next
    this.#dropRuns()
    this.textChanged()
  }
  override getText() {
    return this.#given
  }
  override setTextEx(runs: readonly TextRun[]) {
    this.#endReading()
    // The old objects are freed before the new runs are read.
    this.#dropRuns()
    this.#given = ''
    this.#runs = (runs ?? []).filter(run => run).map(run => readRun(this, this.style, run))
    this.textChanged()
  }
  #dropRuns() {
    // Objects in the text belong to it, so they are freed when their runs go.
    for (const run of this.#runs ?? []) if ('drawable' in run) run.drawable.freed()
    this.#runs = null
  }
  /** Objects may have been set before the text had its item. */
  override attach() {
    for (const drawable of this.layers()) drawable.item = this.item
  }
  override layers() {
    return (this.#runs ?? []).flatMap(run => ('drawable' in run ? [run.drawable] : []))
  }

  override setFontSize(size: number) {
    // A new size moves every line break, so the layout is dropped. Alignment and cutting only need
    // a redraw.
    this.style.size = size
    this.textChanged()
  }
  override setAlignH(align: number) {
    this.#alignH = align
    this.changed()
  }
  override setDotCut(on: Flag) {
    this.#cuts = !!on
    this.changed()
  }
  override setFitScale(on: number) {
    this.#fits = on === 1 || on === 3
    this.changed()
  }

  // ----------------------------------------------------------------------------------------------- reading

  override startRead() {
    const reading = {
      letters: 0,
      step: () => {
        // Only every second step shows more letters, beginning with the second. At speed 1, ten
        // letters take 20 steps.
        this.#wait = (this.#wait + 1) % 2
        if (this.#wait > 0) return
        reading.letters += this.#readSpeed
        this.changed()
        if (reading.letters < this.#letters()) return
        // Ended before the report, so that a hook that starts a new reading isn't undone here.
        this.#endReading()
        this.world.clock.report(this, 'OnReadDone', () => this.world.call(this, 'OnReadDone'))
      },
    }
    // Only one reading runs at a time; an earlier one stops without a report.
    this.#endReading()
    this.#wait = 0
    this.#reading = reading
    this.world.clock.start(reading)
    this.changed()
  }
  override setReadSpeed(speed: number) {
    this.#readSpeed = speed
  }
  #endReading() {
    if (!this.#reading) return
    this.world.clock.stop(this.#reading)
    this.#reading = null
    this.changed()
  }
  #letters() {
    let count = 0
    for (const line of this.#drawn().lines) {
      // Must count as drawing does: one for an object and one for each code point, blanks
      // included. Otherwise the reading would end too early or too late.
      for (const one of line.spans) count += 'drawable' in one.run ? 1 : [...one.text].length
    }
    return count
  }
  override freed() {
    super.freed()
    this.#endReading()
    this.#dropRuns()
  }

  // ----------------------------------------------------------------------------------------------- drawing

  /** The lines that are drawn, with their left ends and tops. Lines that don't fit are cut off. */
  #shownLines() {
    const { fonts } = this.world
    const scale = this.#scale()
    const set = this.#drawn()
    let { lines, h } = set
    const { w: width, h: height } = this
    if (this.#cuts && width > 0) {
      const space = this.#charSpace * scale
      // Number of whole lines that fit the height, or 0 when height doesn't matter.
      const room =
        this.#breaks && height > 0 ? lines.filter(line => line.y + line.h <= height + 0.01).length : 0
      // If not even one line fits, all are kept, so the text doesn't vanish. Of five lines with
      // room for three, three stay, and the third is told that more follows.
      const count = room > 0 && room < lines.length ? room : lines.length
      const more = count < lines.length
      lines = lines.slice(0, count).map((line, i) => {
        // The lines belong to the stored layout, so cutting works on copies of them and their
        // spans.
        const copy = { ...line, spans: line.spans.map(one => ({ ...one })) }
        cutLine(fonts, copy, width, space, more && i === count - 1)
        return copy
      })
      const end = lines.at(-1)
      // Vertical alignment goes by the lines that are left, not by the whole text.
      h = end ? end.y + end.h : 0
    }
    // Alignment 0, 1 and 2 give top, middle and bottom: 40 in a height of 100 starts at 0, 30 or
    // 60.
    const top = ((height - h) * this.#alignV) / 2
    return lines.map(line => ({
      line,
      left: ((width - line.w) * (line.centred ? 1 : this.#alignH)) / 2,
      top: top + line.y,
    }))
  }

  protected draw(): readonly DrawablePicture[] {
    const lines: GlyphLine[] = []
    const objects: DrawablePicture[] = []
    const { tint } = this
    // Letters that may still be shown; without a reading there is no limit.
    let letters = this.#reading ? Math.floor(this.#reading.letters) : Number.POSITIVE_INFINITY
    for (const { line, left, top } of this.#shownLines()) {
      for (const one of line.spans) {
        // Leaves only this line, but the count stays used up, so the lines after it end here at
        // once.
        if (letters <= 0) break
        const x = left + one.x
        const y = top + one.y
        if ('drawable' in one.run) {
          letters--
          const { drawable, drawnW, h, dx, dy } = one.run
          // Placed relative to the text's own corner, like the glyph lines around it.
          drawable.place(x + dx, y + dy, drawnW, h)
          objects.push(...drawable.pictures(null))
          continue
        }
        const chars = [...one.text]
        const text = letters < chars.length ? chars.slice(0, letters).join('') : one.text
        // Takes off the whole span even when only part was shown; the count then falls to 0 or
        // below and ends the drawing.
        letters -= chars.length
        // Skipped only after counting, so blanks take their time in a reading.
        if (one.blank) continue
        if (one.glyph) objects.push(this.#glyph(one, x, y))
        else lines.push(this.#line(one, one.run.style, text, x, y, one.run.style.color ?? tint))
      }
    }
    if (lines.length === 0 && objects.length === 0) return []
    return [
      {
        kind: 'text',
        rect: this.rect(),
        tint: WHITE,
        shader: this.shader,
        blend: this.blend,
        lines,
        objects,
        shadow: this.shader === 'FontShdow2' ? this.#shadow : 0,
        shadowColor: this.#shadowColor,
        ...(this.#outline && { outline: this.#outline }),
      },
    ]
  }
  #line(one: Span, style: Style, text: string, x: number, y: number, color: Color): GlyphLine {
    const { fonts } = this.world
    const { face, bold } = fonts.text(style.font)
    return {
      text,
      x,
      y,
      w: one.w,
      font: fonts.family(face),
      size: one.size,
      bold: bold || style.bold,
      underline: style.underline,
      color,
      space: this.#charSpace * (one.size / style.size),
    }
  }
  #glyph(one: Span, x: number, y: number): DrawablePicture {
    const { sheet, sprite, w, h } = one.glyph!
    const { style } = one.run as SetRun
    // The sprite is scaled like its font and centred on the text size. At size 30 with a font of
    // 20, a height of 16 becomes 24 and starts 3 lower.
    const scale = one.size / this.world.fonts.size(style.font)
    return {
      kind: 'image',
      rect: { x, y: y + (one.size - h * scale) / 2, w: w * scale, h: h * scale },
      tint: style.color ?? this.tint,
      shader: '',
      blend: this.blend,
      source: { sheet, sprite },
      drawable: this,
      window: [0, 0, 1, 1],
    }
  }

  override tapAt(x: number, y: number) {
    // Saves the layout work when no run can be tapped.
    if (!this.#runs?.some(run => run.tap)) return null
    for (const { line, left, top } of this.#shownLines()) {
      for (const one of line.spans) {
        const { tap } = one.run
        // The area takes the full height of the line, and unlike drawing it includes the text's
        // own position, as taps come in outer coordinates.
        const rect: Rect = { x: this.x + left + one.x, y: this.y + top, w: one.w, h: line.h }
        // The right and bottom edges don't belong to the area, so a tap on a shared border hits
        // one span and not two.
        const inside = x >= rect.x && x < rect.x + rect.w && y >= rect.y && y < rect.y + rect.h
        if (inside && tap) return { rect, tap }
      }
    }
    return null
  }
}
