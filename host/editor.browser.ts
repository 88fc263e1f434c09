import type { EditPicture, Hud } from './hud/types.ts'
import type { View } from './view.browser.ts'

type Field = HTMLInputElement | HTMLTextAreaElement

/** The browser's own input, which lies over the edit box that the player types in. */
export class Editor {
  #hud: Hud
  #view: View
  /** Brings what was typed into the next tick. */
  #post: (report: () => void) => void
  #field: Field | null = null
  #shown: EditPicture | null = null
  /** Texts that were typed and have not reached the interface yet. */
  #onTheirWay = 0

  constructor(hud: Hud, view: View, post: (report: () => void) => void) {
    this.#hud = hud
    this.#view = view
    this.#post = post
    visualViewport?.addEventListener('resize', () => this.#measureKeyboard())
  }

  /** Follows the interface; called after its ticks. */
  update() {
    const edit = this.#hud.editing()
    const before = this.#shown
    this.#shown = edit
    if (!edit) {
      this.#close()
      return
    }
    if (!this.#field || before?.key !== edit.key || before.multiline !== edit.multiline) this.#open(edit)
    const field = this.#field!
    if (before !== edit) this.#dress(field, edit)
    if (edit.chooses !== (before?.key === edit.key ? before.chooses : 0)) field.select()
  }

  #open(edit: EditPicture) {
    this.#close()
    const field = document.createElement(edit.multiline ? 'textarea' : 'input')
    const { key } = edit
    const mine = (act: () => void) => () => {
      if (this.#shown?.key === key) act()
    }
    field.className = 'edit'
    field.autocapitalize = 'off'
    field.spellcheck = false
    field.addEventListener('input', () => {
      const text = field.value
      this.#onTheirWay++
      this.#post(() => {
        this.#onTheirWay--
        mine(() => this.#hud.editInput(text))()
      })
    })
    field.addEventListener('keydown', event => {
      const press = event as KeyboardEvent
      if (press.key !== 'Enter' || press.isComposing) return
      press.preventDefault()
      this.#post(mine(() => this.#hud.editReturn()))
    })
    field.addEventListener('blur', () => {
      if (this.#field === field) this.#post(mine(() => this.#hud.editClosed()))
    })
    this.#field = field
    document.body.append(field)
    this.#dress(field, edit)
    field.focus({ preventScroll: true })
  }

  #close() {
    const field = this.#field
    this.#field = null
    field?.remove()
  }

  #dress(field: Field, edit: EditPicture) {
    const { scale, left, top } = this.#view
    const [a, b, c, d, x, y] = edit.matrix
    const { rect } = edit
    const [r = 1, g = 1, blue = 1] = edit.color
    Object.assign(field.style, {
      width: `${rect.w}px`,
      height: `${rect.h}px`,
      font: `${edit.bold ? 700 : 500} ${edit.size}px ${edit.font}, sans-serif`,
      color: `rgb(${[r, g, blue].map(part => Math.round(part * 255)).join(' ')})`,
      textAlign: ['left', 'center', 'right'][edit.align] ?? 'left',
      transform:
        `translate(${left}px, ${top}px) scale(${scale}) ` +
        `matrix(${a}, ${b}, ${c}, ${d}, ${x}, ${y}) translate(${rect.x}px, ${rect.y}px)`,
    })
    field.placeholder = edit.hint
    if (edit.limit > 0) field.maxLength = edit.limit
    else field.removeAttribute('maxlength')
    field.enterKeyHint = edit.returnKey === 3 ? 'send' : edit.returnKey === 4 ? 'search' : 'done'
    if (field instanceof HTMLInputElement) field.type = edit.password ? 'password' : 'text'
    if (!this.#onTheirWay && field.value !== edit.text) field.value = edit.text
  }

  /** The screen keyboard takes its height from what is seen of the window. */
  #measureKeyboard() {
    const { innerHeight, visualViewport: seen } = window
    const covered = Math.max(0, innerHeight - (seen?.height ?? innerHeight))
    const height = Math.max(0, Math.round((covered - this.#view.top) / this.#view.scale))
    this.#post(() => this.#hud.keyboard(height))
  }
}
