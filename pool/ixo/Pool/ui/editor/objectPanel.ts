import type { Item, ItemDesc, Key, ScrollBox } from '#host/hud/types.ts'
import { GOLD } from '#pool/ui/css/style.ts'
import type { SidePanel } from './hud.ts'
import { button, caption, editOf, FIELD_H, field, neighbour, ROW_W } from './widgets.ts'

/** A field with a title. `apply` ignores a text that it cannot read, and the field shows its old value again. */
export interface FieldCell {
  kind: 'field'
  id: string
  title: string
  text: string
  apply(text: string): void
}
export type Cell =
  | FieldCell
  | { kind: 'text'; id: string; title: string }
  | { kind: 'button'; id: string; title: string; checked?: boolean; click(): void }
/** Cells side by side, which share the panel's width. */
export type Row = readonly Cell[]

const HEIGHTS = { field: FIELD_H, text: 36, button: 48 }
const GAP = 5

/**
 * The panel at the right, for the selected object. It is rebuilt only when its rows change. So a drag only updates
 * texts, and a field keeps the focus.
 */
export class ObjectPanel {
  readonly #list: ScrollBox
  #cells: Cell[] = []

  /** `changed` is called after the designer has used a field or a button. */
  constructor(
    private readonly panel: SidePanel,
    private readonly changed: () => void,
  ) {
    this.#list = panel.box.requireItem<ScrollBox>('AttList')
  }

  show(rows: readonly Row[]) {
    const before = this.#cells
    this.#cells = rows.flat()
    if (`${before.map(cell => cell.id)}` !== `${this.#cells.map(cell => cell.id)}`) {
      const { pos } = this.#list
      this.#list.clearItems()
      this.#list.addItems(rows.map(row => this.#rowLook(row)))
      if (this.#cells.length > before.length) this.#list.setShowPos(pos, 1)
      this.panel.setOpen(rows.length > 0)
    }
    for (const cell of this.#cells) this.#fill(cell)
  }
  #fill(cell: Cell) {
    if (cell.kind === 'button') return this.#list.requireItem<Key>(cell.id).setChecked(!!cell.checked)
    const item = this.#list.requireItem(cell.id)
    if (cell.kind === 'text') return item.setText(cell.title)
    item.requireItem('Title').setText(cell.title)
    if (editOf(item).getText() !== cell.text) editOf(item).setText(cell.text)
  }

  #rowLook(row: Row): ItemDesc {
    const h = HEIGHTS[row[0].kind]
    const pitch = (ROW_W + GAP) / row.length
    const children = row.map(({ kind, id, title }, i) => {
      const rect = { pos: [i * pitch, 0], w: pitch - GAP, h }
      if (kind === 'text') return caption(id, rect, title, 19, GOLD)
      if (kind === 'button')
        return button(id, { ...rect, pos: [i * pitch, 3], h: h - 7 }, title, () => this.#act(id))
      return {
        ...field(
          rect,
          title,
          () => this.#act(id),
          step => this.#tab(id, step),
        ),
        id,
      }
    })
    return { w: ROW_W, h, children }
  }
  #act(id: string) {
    const cell = this.#cells.find(cell => cell.id === id)
    const item = this.#list.findItemById(id)
    if (!cell || !item || cell.kind === 'text') return
    if (cell.kind === 'button') cell.click()
    else if (editOf(item).getText() === cell.text) return
    else cell.apply(editOf(item).getText())
    this.changed()
  }
  #tab(id: string, step: number) {
    const ids = this.#cells.flatMap(cell => (cell.kind === 'field' ? [cell.id] : []))
    this.#act(id)
    const next: Item = this.#list.requireItem(neighbour(ids, ids.indexOf(id), step))
    this.#list.showItem(this.#list.indexOf(next.getFather() ?? next), 1)
    editOf(next).startEdit(0, 1)
  }
}
