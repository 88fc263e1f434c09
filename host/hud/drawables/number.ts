/*
 * Shows a number as text and lets it grow, catch up and roll its digits. The real value is kept
 * apart from the shown one: setters and growth move the value, and each step brings the shown
 * number closer, reports the marks it passes and rebuilds the text through the base class. Digits
 * that change are remembered by position and drawn twice until their roll is over. The drawable is
 * on the clock only while one of these movements is going on, so a change to them must be followed
 * by a call of the private run method.
 */
import type { Color, DrawableDesc, DrawablePicture, GlyphLine, ValueTextDesc } from '../types.ts'
import type { World } from '../world.ts'
import { TextDrawable } from './text.ts'

/** Ticks between two steps of a growing number. */
const GROWTH = 30

/** "valtext": a text with a counting number whose digits roll. */
export class NumberDrawable extends TextDrawable {
  /**
   * Where the number is heading. This is what getValue returns, even while the text still shows
   * less or more.
   */
  #value: number
  /**
   * What the text is made from. It can be a fraction between two whole numbers.
   */
  #shown: number
  readonly #min: number
  readonly #max: number
  #prefix: string
  readonly #suffix: string
  #grows: boolean
  #follows: boolean
  #speed: number
  readonly #factor: number
  readonly #rollFactor: number
  readonly #digits: number
  readonly #fixed: number
  #ticks = 0
  /** Rolling digits by their position from the left: the old digit, and how far the new one has come. */
  readonly #rolls = new Map<number, { from: string; progress: number }>()

  constructor(world: World, desc: DrawableDesc) {
    super(world, desc)
    const number = desc as ValueTextDesc
    this.#value = number.value ?? 0
    this.#shown = this.#value
    this.#min = number.val_min ?? Number.NEGATIVE_INFINITY
    this.#max = number.val_max ?? Number.POSITIVE_INFINITY
    this.#prefix = number.prefix ?? ''
    this.#suffix = number.suffix ?? ''
    this.#grows = number.val_mode === 3
    this.#follows = number.show_mode === 2
    this.#speed = number.val_speed ?? 0
    this.#factor = number.val_factor ?? 1
    this.#rollFactor = number.scroll_factor ?? 1
    this.#digits = number.int_num ?? 0
    this.#fixed = number.fix_w ?? 0
    // Replaces the text that the base class took from the description. Nothing rolls at the start.
    this.#show(false)
    this.#run()
  }

  #run() {
    const { clock } = this.world
    const busy = this.#grows || (this.#follows && this.#shown !== this.#value) || this.#rolls.size > 0
    // Starting or stopping only on a change means that this can be called after any setter without
    // registering twice.
    if (busy === clock.runs(this)) return
    if (busy) clock.start(this)
    else clock.stop(this)
  }
  #limit(value: number) {
    return Math.min(this.#max, Math.max(this.#min, value))
  }
  #show(rolls: boolean) {
    // A number that follows its value shows the next whole number only when it has reached it.
    const whole = Math.floor(this.#shown + 1e-6)
    // The sign stays outside the padding: with three digits, -7 becomes -007.
    const digits = String(Math.abs(whole)).padStart(this.#digits, '0')
    const text = `${this.#prefix}${whole < 0 ? '-' : ''}${digits}${this.#suffix}`
    const old = this.getText()
    if (text === old) return
    // Positions count from the left, so digits can be matched only between texts of equal length.
    // 099 to 100 rolls three digits, while 99 to 100 switches at once.
    if (rolls && this.#rollFactor < 1 && text.length === old.length) {
      for (let i = 0; i < text.length; i++) {
        if (text[i] !== old[i]) this.#rolls.set(i, { from: old[i], progress: 0 })
      }
    } else this.#rolls.clear()
    this.setText(text)
  }

  step() {
    // Ticks are counted only while the number grows, because the increment is skipped otherwise.
    if (this.#grows && ++this.#ticks % GROWTH === 0) this.#value = this.#limit(this.#value + this.#speed)
    const before = this.#shown
    if (this.#follows && before !== this.#value) {
      const gap = this.#value - before
      // Covers a fixed share of the remaining gap, so the movement slows down. From 98 to 99 with
      // factor 0.3 it shows 98.3, then 98.51. Without the jump below 0.01 it would take very long
      // to arrive, and the last digit would lag.
      this.#shown = Math.abs(gap) < 0.01 ? this.#value : before + gap * this.#factor
      // Marks go by the shown number, so a mark is reported when the reader sees it reached, not
      // when the value is set.
      this.marks?.pass(before, this.#shown)
      this.#show(true)
    }
    for (const [place, roll] of this.#rolls) {
      roll.progress += (1 - roll.progress) * this.#rollFactor
      // Removing an entry during the loop is allowed for a Map. With factor 0.6 the progress runs
      // 0.6, 0.84, 0.936, 0.974, so a roll ends on its fourth step.
      if (roll.progress > 0.97) this.#rolls.delete(place)
      this.changed()
    }
    this.#run()
  }

  override setValue(value: number) {
    this.#value = this.#limit(value)
    this.#run()
  }
  override getValue() {
    return this.#value
  }
  /**
   * Jumps without rolling and without reporting the marks in between. If the number follows its
   * value, it then moves from here.
   */
  override setShowValue(value: number) {
    this.#shown = this.#limit(value)
    this.#rolls.clear()
    this.#show(false)
    this.#run()
  }
  override setValSpeed(speed: number) {
    this.#speed = speed
  }
  override setValMode(mode: number) {
    this.#grows = mode === 3
    // Growth begins with a full interval after each change of mode.
    this.#ticks = 0
    this.#run()
  }
  override setShowMode(mode: number) {
    this.#follows = mode === 2
    this.#run()
  }
  override setPrefix(text: string) {
    this.#prefix = text
    this.#show(false)
  }

  /**
   * A fixed width replaces only the measured width, so the item keeps its width while digits
   * change.
   */
  override natural(w?: number): readonly [number, number] {
    const size = super.natural(w)
    return this.#fixed > 0 ? [this.#fixed, size[1]] : size
  }

  /** A rolling digit leaves upwards while the next one comes from below. */
  protected override draw(): readonly DrawablePicture[] {
    const pictures = super.draw()
    const [picture] = pictures
    // Digits are placed one by one only on a single line of text; otherwise the base picture is
    // drawn as it is.
    if (this.#rolls.size === 0 || picture?.kind !== 'text' || picture.lines.length !== 1) return pictures
    const [line] = picture.lines
    const lines: GlyphLine[] = []
    const { fonts } = this.world
    let { x } = line
    for (const [i, char] of [...line.text].entries()) {
      const w = fonts.width(char, this.style, line.size, line.space)
      const roll = this.#rolls.get(i)
      const progress = roll?.progress ?? 1
      // With size 20 and progress 0.6 the new digit stands 8 below its place at 0.6 of its
      // opacity, and the old one 12 above at 0.4. Characters that don't roll have progress 1 and
      // stay in place.
      lines.push({
        ...line,
        text: char,
        x,
        w,
        y: line.y + (1 - progress) * line.size,
        color: fade(line.color, progress),
      })
      if (roll) {
        const y = line.y - progress * line.size
        lines.push({ ...line, text: roll.from, x, w, y, color: fade(line.color, 1 - progress) })
      }
      x += w
    }
    return [{ ...picture, lines }]
  }
}

const fade = ([r, g, b, a = 1]: Color, share: number): Color =>
  share === 1 ? [r, g, b, a] : [r, g, b, a * share]
