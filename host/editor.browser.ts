import type { EditPicture, Hud } from './hud/types.ts'
import { BASELINE, fontOf, textColor } from './paint/hud/text.ts'
import type { View } from './view.browser.ts'

type Field = HTMLInputElement | HTMLTextAreaElement

/** Code of keys that go into a composition. */
const COMPOSING = 229
/** Where it is there, it alone tells of a screen keyboard that lies over the page. */
const { virtualKeyboard } = navigator as {
  virtualKeyboard?: EventTarget & { overlaysContent: boolean; readonly boundingRect: DOMRect }
}
const measuring = document.createElement('canvas').getContext('2d')!

/** The browser's own input, which lies over the edit box that the player types in. */
export class Editor {
  #hud: Hud
  #view: View
  /** Brings what was typed into the next tick. */
  #post: (report: () => void) => void
  #field: Field | null = null
  #shown: EditPicture | null = null
  /** Texts that were typed and have not reached the interface yet. */
  #pendingInputs = 0
  /** Letters become a Chinese word: what the script makes of the text has to wait. */
  #composing = false

  constructor(hud: Hud, view: View, post: (report: () => void) => void) {
    this.#hud = hud
    this.#view = view
    this.#post = post
    visualViewport?.addEventListener('resize', () => this.#measureKeyboard())
    if (!virtualKeyboard) return
    virtualKeyboard.overlaysContent = true
    virtualKeyboard.addEventListener('geometrychange', () => this.#measureKeyboard())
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
    const same = this.#field && before?.key === edit.key && before.multiline === edit.multiline
    const field = (same && this.#field) || this.#open(edit)
    this.#applyStyle(field, edit)
    if (!same) field.focus({ preventScroll: true })
    if (edit.selectAllCount !== (before?.key === edit.key ? before.selectAllCount : 0)) field.select()
  }

  #open(edit: EditPicture): Field {
    this.#close()
    const field = document.createElement(edit.multiline ? 'textarea' : 'input')
    const { key } = edit
    const ifCurrent = (act: () => void) => () => {
      if (this.#shown?.key === key) act()
    }
    field.className = 'edit'
    field.autocapitalize = 'off'
    field.spellcheck = false
    this.#composing = false
    field.addEventListener('compositionstart', () => {
      this.#composing = true
    })
    field.addEventListener('compositionend', () => {
      this.#composing = false
    })
    field.addEventListener('input', () => {
      const text = field.value
      this.#pendingInputs++
      this.#post(() => {
        this.#pendingInputs--
        ifCurrent(() => this.#hud.editInput(text))()
      })
    })
    field.addEventListener('keydown', event => {
      const press = event as KeyboardEvent
      // The key that ends a composition is none; some browsers tell it only by this number.
      if (press.key !== 'Enter' || press.isComposing || press.keyCode === COMPOSING) return
      press.preventDefault()
      this.#post(ifCurrent(() => this.#hud.editReturn()))
    })
    field.addEventListener('blur', () => {
      // Another window has the keyboard for a while.
      if (document.activeElement === field) return
      if (this.#field === field) this.#post(ifCurrent(() => this.#hud.editClosed()))
    })
    this.#field = field
    document.body.append(field)
    return field
  }

  #close() {
    const field = this.#field
    this.#field = null
    field?.remove()
  }

  /** Sets its text where the interface would draw it. */
  #applyStyle(field: Field, edit: EditPicture) {
    const { scale, left, top } = this.#view
    const [a, b, c, d, x, y] = edit.matrix
    const { size } = edit
    const font = fontOf(edit, 1)
    const lineH = edit.multiline ? edit.lineH : size * 1.5
    // Browsers set the base line by the font's own heights.
    measuring.font = font
    const { fontBoundingBoxAscent: above, fontBoundingBoxDescent: below } = measuring.measureText('')
    const base = size * BASELINE - (lineH + above - below) / 2
    const [padding, dy] = edit.multiline ? [edit.top, base] : [0, edit.top + base]
    Object.assign(field.style, {
      width: `${edit.rect.w}px`,
      height: `${edit.multiline ? edit.rect.h : lineH}px`,
      paddingTop: `${padding}px`,
      font,
      lineHeight: `${lineH}px`,
      letterSpacing: `${edit.space}px`,
      color: textColor(edit.color),
      textAlign: ['left', 'center', 'right'][edit.align] ?? 'left',
      transform:
        `translate(${left}px, ${top}px) scale(${scale}) ` +
        `matrix(${a}, ${b}, ${c}, ${d}, ${x}, ${y}) translate(0, ${dy}px)`,
    })
    field.style.setProperty('--hint', textColor(edit.hintColor))
    field.placeholder = edit.hint
    if (edit.limit > 0) field.maxLength = edit.limit
    else field.removeAttribute('maxlength')
    field.enterKeyHint = edit.returnKey === 3 ? 'send' : edit.returnKey === 4 ? 'search' : 'done'
    if (field instanceof HTMLInputElement) field.type = edit.password ? 'password' : 'text'
    if (!this.#pendingInputs && !this.#composing && field.value !== edit.text) field.value = edit.text
  }

  /** The screen keyboard takes its height from what is seen of the window. */
  #measureKeyboard() {
    const { innerHeight, visualViewport: seen } = window
    const squeezed = innerHeight - (seen?.height ?? innerHeight)
    const covered = Math.max(0, squeezed, virtualKeyboard?.boundingRect.height ?? 0)
    const height = Math.max(0, Math.round((covered - this.#view.top) / this.#view.scale))
    this.#post(() => this.#hud.keyboard(height))
  }
}
