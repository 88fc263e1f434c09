import type { Edit, Item, ScrollBox } from '#host/hud/types.ts'
import type { CssLib } from '../../css/app_css.ts'
import { FIELD_TEXT, fieldFrame } from '../../forms/fieldLook.ts'

/** Length of the longest comment that the server takes, in UTF-16 units. */
const MAX_LENGTH = 200
const PADDING = 16
const MIN_TEXT_H = 44
const MAX_TEXT_H = 260

/** The line at the foot of the page in which a comment is typed. It grows upwards and follows the keyboard. */
export class CommentInput {
  readonly edit: Edit
  readonly #bar: Item
  readonly #veil: Item
  #keyboardH = 0
  #textH = MIN_TEXT_H

  constructor(
    readonly css: CssLib,
    page: Item,
    readonly list: ScrollBox,
    send: (text: string) => void,
  ) {
    const box = (alpha: number) => ({ type: 'box', color: [0.03, 0.02, 0.015, alpha] }) as const
    const onKeyboard = (height: number) => {
      this.#keyboardH = height
      this.#layOut()
    }
    this.#veil = page.appendNewChild({ type: 'icon', w: 'FW', h: 'FH', display: 0, obj: box(0.3) })
    this.#bar = page.appendNewChild({
      type: 'icon',
      w: 'FW',
      display: 0,
      obj: box(1),
      OnClick() {},
      children: [
        { ...fieldFrame(`FW-${2 * PADDING}`, 0), id: 'Frame', pos: [PADDING, PADDING] },
        {
          type: 'edit',
          id: 'EdComment',
          pos: [PADDING + 24, 2 * PADDING],
          w: css.scrW - 2 * (PADDING + 24),
          h: MIN_TEXT_H,
          ...FIELD_TEXT,
          hint: css.txt.note.评论_,
          limit: MAX_LENGTH,
          wrap: 1,
          auto_resize: 1,
          OnEditUpdate: () => {
            const text = this.edit.getText().trim()
            this.edit.setText('')
            if (text) send(text)
          },
          OnEditBoxSize: (_, h) => {
            this.#textH = Math.min(MAX_TEXT_H, Math.max(MIN_TEXT_H, h + 8))
            this.#layOut()
          },
          OnShowKeyBoard: onKeyboard,
          OnKeyBoardSize: onKeyboard,
          OnHideKeyBoard: () => onKeyboard(0),
        },
      ],
    })
    this.edit = this.#bar.requireItem<Edit>('EdComment')
  }

  open() {
    this.#bar.setDisplay(1)
    this.#layOut()
    this.edit.startEdit()
  }
  /** Puts a text that could not be sent back into the field, in front of what has been typed since. */
  restore(text: string) {
    this.edit.setText(`${text} ${this.edit.getText()}`.trim())
  }

  #layOut() {
    const { css } = this
    if (this.#bar.deadOut || !this.#bar.getDisplay()) return
    const h = this.#textH + 4 * PADDING + (this.#keyboardH || css.uiBottomGap)
    this.edit.setH(this.#textH)
    this.#bar.requireItem('Frame').setH(this.#textH + 2 * PADDING)
    this.#bar.setH(h)
    this.#bar.setPos([0, css.scrH - h])
    this.#veil.setDisplay(this.#keyboardH > 0)
    this.list.setBottomSpace(h, 0)
    if (this.#keyboardH) this.list.showItem(this.list.getItemNum() - 1, 0)
  }
}
