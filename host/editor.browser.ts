import type { EditPicture, Hud } from './hud/types.ts'
import { BASELINE, fontOf, textColor } from './paint/hud/text.ts'
import type { View } from './view.browser.ts'

type Field = HTMLInputElement | HTMLTextAreaElement

/** `keyCode` of keys that belong to an IME composition. */
const COMPOSING = 229
/** Where this API exists, it is the only source for the size of an overlaying on-screen keyboard. */
const { virtualKeyboard } = navigator as {
  virtualKeyboard?: EventTarget & { overlaysContent: boolean; readonly boundingRect: DOMRect }
}
const measuring = document.createElement('canvas').getContext('2d')!

/** A native text input, laid over the HUD edit box that has the focus. */
export class Editor {
  #hud: Hud
  #view: View
  /** Queues a callback for the next tick. */
  #post: (report: () => void) => void
  #field: Field | null = null
  #shown: EditPicture | null = null
  /** Input events that have not reached the HUD yet. */
  #pendingInputs = 0
  /** An IME composition is running: the script's changes to the text must wait. */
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

  /** Syncs with the HUD; called after ticks. */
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
    // Tab may have moved the focus since: what was typed here must not reach the next box.
    const ifCurrent = (act: () => void) => () => {
      if (this.#hud.editing()?.key === key) act()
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
      if (press.key === 'Tab' && !press.isComposing) {
        press.preventDefault()
        this.#post(ifCurrent(() => this.#hud.editTab(press.shiftKey ? -1 : 1)))
      }
      // Enter that ends an IME composition doesn't submit; some browsers mark it only by `keyCode`.
      if (press.key !== 'Enter' || press.isComposing || press.keyCode === COMPOSING) return
      press.preventDefault()
      this.#post(ifCurrent(() => this.#hud.editReturn()))
    })
    field.addEventListener('blur', () => {
      // The window lost the focus, not the field.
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

  /** Positions and styles the input so that its text lies where the HUD would draw it. */
  #applyStyle(field: Field, edit: EditPicture) {
    const { scale, left, top } = this.#view
    const [a, b, c, d, x, y] = edit.matrix
    const { size } = edit
    const font = fontOf(edit, 1)
    const lineH = edit.multiline ? edit.lineH : size * 1.5
    // Browsers place the baseline by the font's ascent and descent.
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
    field.inputMode = edit.inputMode
    field.setAttribute('autocomplete', edit.autocomplete || 'off')
    if (field instanceof HTMLInputElement) field.type = edit.password ? 'password' : 'text'
    if (!this.#pendingInputs && !this.#composing && field.value !== edit.text) field.value = edit.text
  }

  /** Reports the height of the on-screen keyboard, derived from the visual viewport. */
  #measureKeyboard() {
    const { innerHeight, visualViewport: seen } = window
    const squeezed = innerHeight - (seen?.height ?? innerHeight)
    const covered = Math.max(0, squeezed, virtualKeyboard?.boundingRect.height ?? 0)
    const height = Math.max(0, Math.round((covered - this.#view.top) / this.#view.scale))
    this.#post(() => this.#hud.keyboard(height))
  }
}
