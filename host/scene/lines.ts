/*
 * Keeps the lines of a drawing tool and lets scripts change them through the tool's handle.
 * `addLine` fills the next spare record or makes one; the setters for colour, marks and blending
 * then change just the line added last, so they have to follow its `addSeg`. With no line in use
 * they do nothing. Place mode and turn speed belong to the tool as a whole.
 */
import { PlacedObject } from './placed.ts'
import type { Color, Flag, LineTool, ObjDef, V3 } from './types.ts'
import { copy, finiteNumber, normalize, readVec3, readVec4, set, vec3, vec4 } from './vectors.ts'

/** Lines that a tool draws, with the marks at their ends. */
export interface Lines {
  /** The first `count` lines are in use, the others wait to be used again. */
  readonly list: Line[]
  count: number
  /** True when starts of lines count from the tool's own place, and turn with it. */
  local: boolean
  turn: number
  turnSpeed: number
  readonly def: ObjDef
}

interface Line {
  readonly start: number[]
  /** Unit vector. */
  readonly direction: number[]
  length: number
  startMark: number
  endMark: number
  readonly color: number[]
  readonly endColor: number[]
  /** True when the end has a colour of its own. */
  twoColors: boolean
  add: boolean
  fade: boolean
  size1: number
  size2: number
}

export const makeLines = (def: ObjDef): Lines => ({
  list: [],
  count: 0,
  local: false,
  turn: 0,
  turnSpeed: 0,
  def,
})

export function addLine(
  lines: Lines,
  start: V3,
  direction: V3,
  length: number,
  startMark: number,
  endMark: number,
): Line {
  // With 3 records and `count` 2, the spare at index 2 is taken. With `count` 3 there is none, and
  // the push below puts the new record at that same index.
  let line = lines.list[lines.count]
  if (!line) {
    line = {
      start: vec3(),
      direction: vec3(1, 0, 0),
      length: 0,
      startMark: 0,
      endMark: 0,
      color: vec4(0, 0, 0, 0),
      endColor: vec4(0, 0, 0, 0),
      twoColors: false,
      add: true,
      fade: false,
      size1: 0,
      size2: 0,
    }
    lines.list.push(line)
  }
  readVec3(line.start, start, 'addSeg: start')
  readVec3(line.direction, direction, 'addSeg: direction')
  line.length = finiteNumber(length, 'addSeg: length')
  // A direction without length has no unit vector, so the line points to +x.
  if (normalize(line.direction) === 0) set(line.direction, 1, 0, 0)
  line.startMark = startMark ?? 0
  line.endMark = endMark ?? 0
  // A reused record still holds what the setters gave its former line, so the look goes back to
  // the defaults from here on.
  copy(line.color, [0.5, 1, 1, 0.5])
  copy(line.endColor, line.color)
  line.twoColors = false
  line.add = true
  line.fade = false
  line.size1 = lines.def.mark_size1 ?? 0.7
  line.size2 = lines.def.mark_size2 ?? 0.5
  lines.count++
  return line
}

export class LineObject extends PlacedObject implements LineTool {
  #lines(): Lines {
    return PlacedObject.of(this, 'line tool').lines!
  }
  /** The line added last, which the setters change. */
  #last(): Line | undefined {
    const lines = this.#lines()
    return lines.count > 0 ? lines.list[lines.count - 1] : undefined
  }

  addSeg(start: V3, dir: V3, length: number, startMark: number, endMark: number) {
    addLine(this.#lines(), start, dir, length, startMark, endMark)
  }
  removeSeg(index: number) {
    const lines = this.#lines()
    // NaN fails the comparisons and 1.5 the integer test, so both leave the list alone.
    if (!(index >= 0 && index < lines.count) || !Number.isInteger(index)) return
    // The record moves behind the spare ones and the rest keep their order: removing 1 from a, b,
    // c, d with `count` 3 gives a, c, d, b with `count` 2, so c is now the line that the setters
    // change.
    lines.list.push(lines.list.splice(index, 1)[0])
    lines.count--
  }
  setSegColor(color: Color) {
    const line = this.#last()
    if (!line) return
    readVec4(line.color, color, 'setSegColor')
    // The end follows the start's colour until `setSegEndColor` gives it one of its own.
    if (!line.twoColors) copy(line.endColor, line.color)
  }
  setSegEndColor(color: Color) {
    const line = this.#last()
    if (!line) return
    readVec4(line.endColor, color, 'setSegEndColor')
    line.twoColors = true
  }
  setSegAddBlend(on: Flag) {
    const line = this.#last()
    if (line) line.add = !!on
  }
  setSegFade(on: Flag) {
    const line = this.#last()
    if (line) line.fade = !!on
  }
  setSegStartMark(mark: number) {
    const line = this.#last()
    if (line) line.startMark = mark
  }
  setSegEndMark(mark: number) {
    const line = this.#last()
    if (line) line.endMark = mark
  }
  setSegMarkSize1(size: number) {
    const line = this.#last()
    if (line) line.size1 = finiteNumber(size, 'setSegMarkSize1')
  }
  setSegMarkSize2(size: number) {
    const line = this.#last()
    if (line) line.size2 = finiteNumber(size, 'setSegMarkSize2')
  }
  setPosMode(mode: number) {
    this.#lines().local = mode === 1
  }
  setRotate(turn: number) {
    this.#lines().turnSpeed = finiteNumber(turn, 'setRotate')
  }
}
