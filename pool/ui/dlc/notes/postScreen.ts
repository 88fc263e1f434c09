import type { Edit, ItemDesc } from '#host/hud/types.ts'
import type { Acted } from '#pool/data/notes/comments.ts'
import { FIELD_TEXT, fieldFrame, lengthText, usedLength } from '../../forms/fieldLook.ts'
import { uiPadUIPage } from '../../frames/uiPadUIPage.ts'

/** Length of the shortest and of the longest note that the server takes, in UTF-16 units. */
const MIN_LENGTH = 2
const MAX_LENGTH = 500
export const MARGIN = 24

/** A screen that posts a note: a text field, and a button "BtnPost" in the title bar. */
export abstract class PostScreen extends uiPadUIPage {
  #isPosting = false

  /** Sends the note; `OnPostDone` or `fail` must follow. */
  protected abstract send(text: string): void

  protected override _OnUICreated() {
    this.#changed()
  }
  get #edit() {
    return this.uiBox.requireItem<Edit>('EdText')
  }
  get #canPost() {
    return !this.#isPosting && this.#edit.getText().trim().length >= MIN_LENGTH
  }
  #changed() {
    this.uiBox.requireItem('TextLength').setText(usedLength(this.#edit.getText(), MAX_LENGTH))
    this.#updateButton()
  }
  #updateButton() {
    const button = this.uiBox.requireItem('BtnPost')
    button.setEnable(this.#canPost)
    button.setCurShowAlpha(this.#canPost ? 1 : 0.45)
  }
  protected postButton(text: string) {
    return { id: 'BtnPost', text, onTap: () => this.postNote() }
  }
  /** A row with the text field. `more` are further fields of its edit box. */
  protected textField(h: number, more: ItemDesc): ItemDesc {
    const w = this.css.scrW - 2 * MARGIN
    const edit = {
      type: 'edit',
      id: 'EdText',
      pos: [MARGIN + 24, 30],
      w: w - 48,
      h: h - 40,
      limit: MAX_LENGTH,
    }
    return {
      w: 'FW',
      h: h + 56,
      children: [
        { ...fieldFrame(w, h), pos: [MARGIN, 10] },
        { ...edit, ...FIELD_TEXT, ...more, OnEdit: () => this.#changed() },
        lengthText('TextLength', [`FW-${MARGIN + 8}`, h + 30], '', MAX_LENGTH),
      ],
    }
  }

  postNote() {
    if (!this.#canPost) return
    this.#isPosting = true
    this.#edit.endEdit()
    this.#updateButton()
    this.send(this.#edit.getText().trim())
  }
  protected readonly OnPostDone: Acted = (event, reply) => {
    if (reply.code !== 0) this.fail(event === 'DONE' ? reply.info : undefined)
    else if (!this.deadOut) {
      this.appEnv.endBusy()
      this.closeUI()
    }
  }
  /** Tells the player that the note could not be sent. The form keeps what it holds for another try. */
  protected fail(info = this.txt.error.检查网络) {
    this.#isPosting = false
    this.appEnv.inform(info)
    if (!this.deadOut) this.#updateButton()
  }
}
