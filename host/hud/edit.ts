/*
 * Implements a text box that the player can type in: the script's interface, the item itself and
 * the link to the browser's input. `world.typing.box` holds the box that has the keyboard, and
 * reports from the browser go to that one. `open` and `close` change this state at once but return
 * their callbacks as a function, which a tap or the browser's report runs immediately and a script
 * call hands to the world's clock. Text set later, typed or by script, passes through `put`, which
 * applies the limit, refreshes the display and checks the wanted size.
 */
import { TextDrawable } from './drawables/text.ts'
import { HudItem } from './item.ts'
import { ItemApi, itemOf } from './itemApi.ts'
import type { Editing } from './subsystems.ts'
import { asText } from './text/runs.ts'
import type { Color, DrawableDesc, Edit, EditPicture, Flag, ItemDesc, TextFields } from './types.ts'
import type { World } from './world.ts'

const HINT: Color = [0.5, 0.5, 0.5, 1]
const BULLET = '•'

class EditApi extends ItemApi implements Edit {
  get #edit() {
    return itemOf(this) as EditItem
  }
  override getText() {
    return this.#edit.value
  }
  override setText(text: string | number | null | undefined) {
    this.#edit.put(asText(text))
  }
  startEdit(kind?: number, selectAll?: number) {
    const edit = this.#edit
    edit.world.clock.report(this, 'start of typing', edit.open(kind, !!selectAll))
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
    // Putting the same text again cuts it to the new limit. A higher limit does not bring back
    // what was cut before.
    this.#edit.put(this.#edit.value)
  }
  setHint(text: string) {
    this.#edit.hint.setText(text)
  }
}

/** "edit": a text that the player types. While he does, the browser's own input lies over it. */
export class EditItem extends HudItem {
  static override readonly Api: typeof ItemApi = EditApi
  static override readonly fields: ReadonlySet<string> = new Set([
    ...HudItem.fields,
    ...(
      'text font font_size color style align_h align_v wrap l_space c_space dotcut fit_scale edge_color shadow ' +
      'shadow_color hint hint_color password limit auto_resize return_key_type input_mode autocomplete'
    ).split(' '),
  ])

  readonly text: TextDrawable
  readonly hint: TextDrawable
  /**
   * The real text. The `text` drawable may hold bullets instead, so read this one.
   */
  value: string
  /** Longest text, in UTF-16 units; 0 for no limit. */
  limit: number
  readonly #returnKey: number
  readonly #inputMode: string
  readonly #autocomplete: string
  readonly #grows: boolean
  #masked: boolean
  #kind = 0
  /**
   * A count, not a flag, so that a repeated request to select everything still shows as a change
   * in the picture.
   */
  #selectAllCount = 0
  #reportedSize = ''

  constructor(world: World, desc: ItemDesc) {
    super(world, { ...desc, w: desc.w ?? 0, h: desc.h ?? 0, ui_event: desc.ui_event ?? 1 })
    const fields = desc as TextFields & Record<string, unknown>
    // A single line is cut at the edge of its box, as it is while the player types.
    const dotcut = fields.dotcut ?? !fields.wrap
    // These fields belong to the item as a whole, so the inner texts get neutral values instead of
    // inheriting them.
    const drawable = { ...fields, dotcut, id: undefined, type: 'text', display: 1, blend_mode: 0 }
    this.text = new TextDrawable(world, drawable as DrawableDesc)
    this.hint = new TextDrawable(world, {
      ...drawable,
      text: asText(fields.hint),
      color: (fields.hint_color as Color) ?? HINT,
    } as DrawableDesc)
    this.limit = Number(fields.limit ?? 0)
    this.#returnKey = Number(fields.return_key_type ?? 0)
    this.#inputMode = asText(fields.input_mode)
    this.#autocomplete = asText(fields.autocomplete)
    this.#grows = !!fields.auto_resize
    this.#masked = !!fields.password
    // Needs `limit`, which must be set before this.
    this.value = this.#truncate(asText(fields.text))
  }
  override createDrawables() {
    for (const drawable of [this.text, this.hint]) {
      drawable.item = this
      drawable.attach()
    }
    this.#show()
    // The size at creation is the baseline; only a later change is reported.
    this.#reportedSize = this.#preferredSize().join()
    this.sized()
  }
  protected override sized() {
    for (const drawable of [this.text, this.hint]) drawable?.place(0, 0, Math.abs(this.w), Math.abs(this.h))
  }
  override drawables() {
    return [this.text]
  }
  override ownDrawable() {
    return this.text
  }
  override shownDrawable() {
    if (this.typing) return null
    return this.value === '' ? this.hint : this.text
  }
  override drawableResized() {}

  #truncate(text: string) {
    // Written this way round so that a limit that is not a number also means no limit.
    if (!(this.limit > 0) || text.length <= this.limit) return text
    const cut = text.slice(0, this.limit)
    // Never cut a surrogate pair in two.
    return /[\uD800-\uDBFF]$/.test(cut) ? cut.slice(0, -1) : cut
  }
  put(text: string) {
    this.value = this.#truncate(text)
    this.#show()
    this.#reportSize()
  }
  hide(on: boolean) {
    this.#masked = on
    this.#show()
  }
  #show() {
    // Spreading counts code points, so an emoji of two UTF-16 units gets one bullet.
    this.text.setText(this.#masked ? BULLET.repeat([...this.value].length) : this.value)
    this.markDirty()
  }

  #preferredSize() {
    const w = Math.abs(this.w)
    // The width stays that of the box; only the height follows the text.
    const [, h] = this.text.natural(w)
    return [w, h] as const
  }
  #reportSize() {
    if (!this.#grows) return
    const size = this.#preferredSize()
    if (size.join() === this.#reportedSize) return
    this.#reportedSize = size.join()
    // The box does not resize itself here. The script is told the wanted size and may act on it.
    this.world.clock.report(this.api, 'size of an edit box', () => this.#notify('OnEditBoxSize', ...size))
  }
  #notify(hook: string, ...args: unknown[]) {
    // Callbacks can run ticks after they were made, when the item may be gone.
    if (!this.freed) this.world.call(this.api, hook, ...args)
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

  /** Gives the keyboard to this box. Returns a function that runs the callbacks. */
  open(kind: number | undefined, selectAll: boolean): () => void {
    const { typing } = this.world
    // The previous box gives up the keyboard first, and its end callbacks run before OnEditStart
    // of this one.
    const others = typing.box !== this && typing.box instanceof EditItem ? typing.box.close() : null
    // Must be read before `typing.box` is set below, or it would always be false.
    const anew = !this.typing
    if (anew) this.#selectAllCount = 0
    this.#kind = kind ?? this.#kind
    if (selectAll) this.#selectAllCount++
    typing.box = this
    this.markDirty()
    // Keeps the kind of this call, even if another `open` changes it before the callbacks run.
    const shown = this.#kind
    return () => {
      others?.()
      if (anew) this.#notify('OnEditStart')
      // `OnEditStart` may have changed the text, so all of it is selected again.
      if (anew && selectAll) this.#selectAllCount++
      // The script may have ended typing in OnEditStart, and then no keyboard is announced.
      if (this.typing) this.#notify('OnShowKeyBoard', typing.covered, shown)
    }
  }
  close(): () => void {
    // An empty function lets callers run the result without checking.
    if (!this.typing) return () => {}
    this.world.typing.box = null
    this.markDirty()
    return () => {
      this.#notify('OnEditEnd')
      this.#notify('OnHideKeyBoard', this.#kind)
    }
  }
  typed(text: string) {
    const was = this.value
    this.put(text)
    // Compared after the cut, so typing beyond the limit raises no OnEdit.
    if (this.value !== was) this.#notify('OnEdit')
  }
  returned() {
    this.#notify('OnEditUpdate')
  }
  tabbed(step: 1 | -1) {
    this.#notify('OnEditTab', step)
  }
  covered(was: number, now: number) {
    // Going from 0 to 500 announces the keyboard; from 500 to 300 reports only a new size.
    if (was > 0) this.#notify('OnKeyBoardSize', now)
    else this.#notify('OnShowKeyBoard', now, this.#kind)
  }

  editPicture(): EditPicture {
    // The box's corner is moved into the matrix, so the rect can start at 0,0. With scale 2, shift
    // 10,20 and corner 5,3 the origin lands on 20,26.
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
      password: this.#masked,
      limit: this.limit,
      returnKey: this.#returnKey,
      inputMode: this.#inputMode,
      autocomplete: this.#autocomplete,
      selectAllCount: this.#selectAllCount,
    }
  }
}

const box = (world: World) => (world.typing.box instanceof EditItem ? world.typing.box : null)

/** Ends text input, as when the player taps elsewhere. */
export const endTyping = (world: World) => box(world)?.close()()

/** What the browser's input element reports. */
export const createEditing = (world: World): Editing => ({
  // Input that arrives when no edit box has the keyboard is dropped.
  input: text => box(world)?.typed(text),
  returned: () => box(world)?.returned(),
  tabbed: step => box(world)?.tabbed(step),
  closed: () => endTyping(world),
  keyboard(height) {
    const { typing } = world
    const was = typing.covered
    if (height === was) return
    // Stored before the calls below, and kept without a box too, since `open` passes it to
    // OnShowKeyBoard.
    typing.covered = height
    if (height > 0) box(world)?.covered(was, height)
    else endTyping(world)
  },
  picture: () => box(world)?.editPicture() ?? null,
})
