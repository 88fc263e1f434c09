import { ItemFace, itemOf } from './face.ts'
import { HudItem } from './item.ts'
import { TextLook } from './looks/text.ts'
import type { Editing } from './parts.ts'
import { asText } from './text/runs.ts'
import type { Color, DrawableDesc, Edit, EditPicture, Flag, ItemDesc, TextFields } from './types.ts'
import type { World } from './world.ts'

const HINT: Color = [0.5, 0.5, 0.5, 1]
const BULLET = '•'

class EditFace extends ItemFace implements Edit {
  get #edit() {
    return itemOf(this) as EditItem
  }
  override getText() {
    return this.#edit.value
  }
  override setText(text: string | number | null | undefined) {
    this.#edit.put(asText(text))
  }
  startEdit(kind?: number, choose?: number) {
    const edit = this.#edit
    edit.world.clock.report(this, 'start of typing', edit.open(kind, !!choose))
  }
  endEdit() {
    const edit = this.#edit
    if (edit.typing) edit.world.clock.report(null, 'end of typing', edit.close())
  }
  setPassword(on: Flag) {
    this.#edit.hide(!!on)
  }
  setLimit(limit: number) {
    this.#edit.limit = limit
    this.#edit.put(this.#edit.value)
  }
  setHint(text: string) {
    this.#edit.hint.setText(text)
  }
}

/** "edit": a text that the player types. While he does, the browser's own input lies over it. */
export class EditItem extends HudItem {
  static override readonly Face: typeof ItemFace = EditFace
  static override readonly fields: ReadonlySet<string> = new Set([
    ...HudItem.fields,
    ...(
      'text font font_size color style align_h align_v wrap l_space c_space dotcut fit_scale edge_color shadow ' +
      'shadow_color hint hint_color password limit auto_resize return_key_type'
    ).split(' '),
  ])

  readonly text: TextLook
  readonly hint: TextLook
  value: string
  /** UTF-16 units; 0 is none. */
  limit: number
  readonly #returnKey: number
  readonly #grows: boolean
  #hidden: boolean
  #kind = 0
  #selectAllCount = 0
  #wanted = ''

  constructor(world: World, desc: ItemDesc) {
    super(world, { ...desc, w: desc.w ?? 0, h: desc.h ?? 0, ui_event: desc.ui_event ?? 1 })
    const fields = desc as TextFields & Record<string, unknown>
    // One line keeps to its box, as it does while it is typed.
    const dotcut = fields.dotcut ?? !fields.wrap
    const look = { ...fields, dotcut, id: undefined, type: 'text', display: 1, blend_mode: 0 }
    this.text = new TextLook(world, look as DrawableDesc)
    this.hint = new TextLook(world, {
      ...look,
      text: asText(fields.hint),
      color: (fields.hint_color as Color) ?? HINT,
    } as DrawableDesc)
    this.limit = Number(fields.limit ?? 0)
    this.#returnKey = Number(fields.return_key_type ?? 0)
    this.#grows = !!fields.auto_resize
    this.#hidden = !!fields.password
    this.value = this.#cut(asText(fields.text))
  }
  override dress() {
    for (const look of [this.text, this.hint]) {
      look.item = this
      look.hang()
    }
    this.#show()
    this.#wanted = this.#wants().join()
    this.sized()
  }
  protected override sized() {
    for (const look of [this.text, this.hint]) look?.place(0, 0, Math.abs(this.w), Math.abs(this.h))
  }
  override looks() {
    return [this.text]
  }
  override ownLook() {
    return this.text
  }
  override shownLook() {
    if (this.typing) return null
    return this.value === '' ? this.hint : this.text
  }
  override lookResized() {}

  #cut(text: string) {
    if (!(this.limit > 0) || text.length <= this.limit) return text
    const cut = text.slice(0, this.limit)
    // Half of a pair is no character.
    return /[\uD800-\uDBFF]$/.test(cut) ? cut.slice(0, -1) : cut
  }
  put(text: string) {
    this.value = this.#cut(text)
    this.#show()
    this.#askSize()
  }
  hide(on: boolean) {
    this.#hidden = on
    this.#show()
  }
  #show() {
    this.text.setText(this.#hidden ? BULLET.repeat([...this.value].length) : this.value)
    this.mark()
  }

  #wants() {
    const w = Math.abs(this.w)
    const [, h] = this.text.natural(w)
    return [w, h] as const
  }
  #askSize() {
    if (!this.#grows) return
    const size = this.#wants()
    if (size.join() === this.#wanted) return
    this.#wanted = size.join()
    this.world.clock.report(this.face, 'size of an edit box', () => this.#tell('OnEditBoxSize', ...size))
  }
  #tell(hook: string, ...args: unknown[]) {
    if (!this.freed) this.world.call(this.face, hook, ...args)
  }

  // ---------------------------------------------------------------------------------------------- typing

  get typing() {
    return this.world.typing.box === this
  }
  override get handles() {
    return true
  }
  override clicked() {
    if (!this.typing) this.open(undefined, false)()
    return 0
  }

  /** Takes the keyboard. Answers with the callbacks that are due. */
  open(kind: number | undefined, choose: boolean): () => void {
    const { typing } = this.world
    const others = typing.box !== this && typing.box instanceof EditItem ? typing.box.close() : null
    const anew = !this.typing
    if (anew) this.#selectAllCount = 0
    this.#kind = kind ?? this.#kind
    if (choose) this.#selectAllCount++
    typing.box = this
    this.mark()
    const shown = this.#kind
    return () => {
      others?.()
      if (anew) this.#tell('OnEditStart')
      // The script may have changed the text.
      if (anew && choose) this.#selectAllCount++
      if (this.typing) this.#tell('OnShowKeyBoard', typing.covered, shown)
    }
  }
  close(): () => void {
    if (!this.typing) return () => {}
    this.world.typing.box = null
    this.mark()
    return () => {
      this.#tell('OnEditEnd')
      this.#tell('OnHideKeyBoard', this.#kind)
    }
  }
  typed(text: string) {
    const was = this.value
    this.put(text)
    if (this.value !== was) this.#tell('OnEdit')
  }
  returned() {
    this.#tell('OnEditUpdate')
  }
  covered(was: number, now: number) {
    if (was > 0) this.#tell('OnKeyBoardSize', now)
    else this.#tell('OnShowKeyBoard', now, this.#kind)
  }

  editPicture(): EditPicture {
    const m = this.pageMatrix()
    const { left, top } = this
    return {
      key: this.key,
      matrix: [m[0], m[1], m[2], m[3], m[0] * left + m[2] * top + m[4], m[1] * left + m[3] * top + m[5]],
      rect: { x: 0, y: 0, w: Math.abs(this.w), h: Math.abs(this.h) },
      text: this.value,
      hint: this.hint.getText(),
      color: this.text.getColor(),
      hintColor: this.hint.getColor(),
      ...this.text.setting(),
      password: this.#hidden,
      limit: this.limit,
      returnKey: this.#returnKey,
      keyboard: this.#kind,
      selectAllCount: this.#selectAllCount,
    }
  }
}

const box = (world: World) => (world.typing.box instanceof EditItem ? world.typing.box : null)

/** The player has turned to something else. */
export const endTyping = (world: World) => box(world)?.close()()

/** What the browser's input element tells. */
export const createEditing = (world: World): Editing => ({
  input: text => box(world)?.typed(text),
  returned: () => box(world)?.returned(),
  closed: () => endTyping(world),
  keyboard(height) {
    const { typing } = world
    const was = typing.covered
    if (height === was) return
    typing.covered = height
    if (height > 0) box(world)?.covered(was, height)
    else endTyping(world)
  },
  picture: () => box(world)?.editPicture() ?? null,
})
