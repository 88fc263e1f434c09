import type { PuzMapDef } from '../types.ts'

export interface Cell {
  col: number
  line: number
}

export const COLUMNS = 10

/** Items in lines of cells, and their geometry at offset 0. Neighbours are those of a staggered grid. */
export class Grid<T extends Cell> {
  readonly lines: (T | null)[][] = []

  constructor(readonly def: PuzMapDef) {}

  xOf(line: number) {
    return this.def.first_x + this.def.line_gap * line
  }
  yOf({ col, line }: Cell) {
    const { first_y, col_gap, stagger = 0 } = this.def
    return first_y + col_gap * col - (line % 2) * stagger
  }

  at(col: number, line: number): T | null {
    return this.lines[line]?.[col] ?? null
  }
  /** Puts an item into its cell, and adds lines as needed. */
  put(item: T) {
    while (this.lines.length <= item.line) this.addLine()
    this.lines[item.line][item.col] = item
  }
  remove(item: T) {
    if (this.at(item.col, item.line) === item) this.lines[item.line][item.col] = null
  }
  addLine() {
    this.lines.push(Array(COLUMNS).fill(null))
  }
  /** All items, by line, then by column. */
  all(): T[] {
    return this.lines.flat().filter(item => item !== null)
  }

  neighbours({ col, line }: Cell): T[] {
    const left = col - (line % 2)
    return [
      this.at(left, line - 1),
      this.at(left + 1, line - 1),
      this.at(col - 1, line),
      this.at(col + 1, line),
      this.at(left, line + 1),
      this.at(left + 1, line + 1),
    ].filter(item => item !== null)
  }

  /** Breadth-first search: the items linked to `roots` through neighbours that `joins`, each with its distance. */
  flood(roots: readonly T[], joins: (item: T) => boolean): Map<T, number> {
    const steps = new Map(roots.map(root => [root, 0]))
    for (const [item, step] of steps) {
      for (const next of this.neighbours(item)) if (!steps.has(next) && joins(next)) steps.set(next, step + 1)
    }
    return steps
  }
  /** Items without a chain of neighbours to line 0. */
  loose(): T[] {
    const all = this.all()
    const roots = all.filter(item => item.line === 0)
    const held = this.flood(roots, () => true)
    return all.filter(item => !held.has(item))
  }

  /** The free cell that a ball arriving at a point sticks to. */
  landingCell(x: number, y: number): Cell | null {
    const sticks = (cell: Cell) =>
      !this.at(cell.col, cell.line) && (!cell.line || !!this.neighbours(cell).length)
    return this.#nearest(x, y, 0, this.lines.length, Number.POSITIVE_INFINITY, sticks)
  }
  /** The cell whose centre is nearest to a point, within `reach`. */
  cellAt(x: number, y: number, reach: number): Cell | null {
    const line = Math.round((x - this.def.first_x) / this.def.line_gap)
    return this.#nearest(x, y, Math.max(0, line - 1), line + 1, reach, () => true)
  }
  #nearest(x: number, y: number, from: number, to: number, reach: number, fits: (cell: Cell) => boolean) {
    const { max_y = Number.POSITIVE_INFINITY } = this.def
    let best: Cell | null = null
    let least = reach * reach
    for (let line = from; line <= to; line++) {
      for (let col = 0; col < COLUMNS; col++) {
        const cell = { col, line }
        const distance = (this.xOf(line) - x) ** 2 + (this.yOf(cell) - y) ** 2
        if (distance >= least || this.yOf(cell) > max_y || !fits(cell)) continue
        best = cell
        least = distance
      }
    }
    return best
  }

  /** Moves the items of each column towards `lastLine`, closing all gaps. */
  settle(lastLine: number) {
    for (let col = 0; col < COLUMNS; col++) {
      let free = lastLine
      for (let line = lastLine; line >= 0; line--) {
        const item = this.at(col, line)
        if (!item) continue
        this.remove(item)
        item.line = free--
        this.put(item)
      }
    }
  }
}
