import type { DescOf, Item, ScrollBox } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import { SAND } from '#pool/ui/css/style.ts'
import { CheckError } from '#protocol/check.ts'
import type { LayoutRecord } from '../../game/editor/layoutFile.ts'
import { editorTexts } from './texts.ts'
import { editOf, FAULT, FIELD_H, field, neighbour, ROW_W } from './widgets.ts'

/** Longest time between the first press and the second click of a double click, ms. */
const DOUBLE_CLICK = 500

interface Row extends Item {
  name: string
}

/**
 * List of a layout's settings, each with a name and a JSON text. A double click on the last row lets the designer name
 * it; on other rows it removes them.
 */
export class AttributeList {
  readonly #rows: Row[] = []
  #firstPress: { row: Item; time: number; clicks: number } | null = null

  constructor(
    private readonly page: Page,
    private readonly list: ScrollBox,
  ) {}

  /** Shows all fields except the lists of balls and coins. */
  loadAttFmVO({ balls: _balls, coins: _coins, ...settings }: LayoutRecord) {
    this.list.clearItems()
    this.#rows.length = 0
    for (const [name, value] of Object.entries(settings)) this.#append(name, this.page.tqz.toJSON(value))
    this.#append('', '')
  }

  /** The settings as a record, without rows that lack a name or a value. Throws a `CheckError` for invalid JSON. */
  getAttToVO(): LayoutRecord {
    const fields = this.#rows.flatMap(row => {
      const value = this.#read(row)
      if (value === undefined) {
        this.list.showItem(this.list.indexOf(row), 0)
        throw new CheckError(row.name, 'a JSON value is wanted, such as 1, "text" or [1, 2]')
      }
      return value === null || value === '' ? [] : [[row.name, value]]
    })
    return Object.fromEntries(fields)
  }
  /** The value of a row. If its text is not JSON, the row turns red and undefined is returned. */
  #read(row: Row) {
    const text = editOf(row).getText().trim()
    const value = row.name && text ? this.page.tqz.fromJSON(text) : null
    row.requireItem('Title').setColor(value === undefined ? FAULT : SAND)
    return value
  }

  #append(name: string, text: string) {
    const { list } = this
    const tab = (step: number) => {
      const next = neighbour(this.#rows, this.#rows.indexOf(row), step)
      list.showItem(list.indexOf(next), 1)
      editOf(next).startEdit(0, 1)
    }
    const look = field({ w: ROW_W, h: FIELD_H }, name || '+', () => this.#read(row), tab)
    const press = (msg: number) => this.#clicked(row, msg)
    const desc: DescOf<Row> = { ...look, type: 'key', id: `Att_${name}`, name, OnClick: press }
    list.addItem(desc)
    const row = list.itemAt<Row>(this.#rows.length) ?? list.requireItem<Row>(`Att_${name}`)
    this.#rows.push(row)
    editOf(row).setText(text)
  }
  #clicked(row: Row, msg: number) {
    const time = this.page.tqz.now()
    const first = this.#firstPress
    const isRunning = first?.row === row && time - first.time <= DOUBLE_CLICK
    if (msg === 0 && !isRunning) this.#firstPress = { row, time, clicks: 0 }
    if (msg !== 1 || !isRunning || ++first.clicks < 2) return
    this.#firstPress = null
    if (row.name) this.delAtt(row)
    else this.addNewAtt(row)
  }
  addNewAtt(row: Row) {
    const name = this.page.tqz.Dialogs.prompt(editorTexts(this.page).输入属性名字).trim()
    if (!name) return
    row.name = name
    row.requireItem('Title').setText(name)
    this.#append('', '')
  }
  delAtt(row: Row) {
    if (!this.page.tqz.Dialogs.confirm(editorTexts(this.page).是否删除此属性)) return
    this.#rows.splice(this.#rows.indexOf(row), 1)
    this.list.removeItem(this.list.indexOf(row))
  }
}
