/*
 * Builds switches and text fields. A switch keeps its checked state in the host's key; the knob
 * and the lit layer merely follow it, at once when the state is set by code and animated when it
 * is clicked. A text field pairs an edit item with a hint drawing, and both typing and `setText`
 * end in one function that updates the hint and then tells the owner. The OnCreate handlers link
 * the children back to their owners, so the members of a switch or field can be used only after
 * creation.
 */
import type { Animation, DescOf, Drawable, DrawableDesc, Edit, Item, ItemDesc, Key } from '#host/hud/types.ts'
import { centredButton, type Layer, slices, smart } from './layers.ts'
import { Rows } from './rows.ts'
import { HINT, IXOUI, UI, WHITE } from './style.ts'
import type { Place } from './texts.ts'

export interface SwitchButton extends Key {
  hudOn: Item
  hudBtn: Item
  adFade: Animation
  adMove: Animation
  /**
   * Set only for a switch that is part of a `rowImgSwitch`.
   */
  hudRow?: SwitchRow
  /** Called after each click. */
  _OnClick?(checked: 0 | 1): void
  /** Sets the state without calling `_OnClick`. */
  _setChecked(checked: 0 | 1): void
}
export interface SwitchRow extends Item {
  hudBtn: SwitchButton
  OnSwitch?(checked: 0 | 1): void
  setChecked(checked: 0 | 1): void
}
/** A text field. `setText` and `getText` use the text that the player types, not the hint. */
interface EditBox extends Item {
  objHint: Drawable
  /**
   * The edit's handlers run with the edit as `this`, so they reach the field through `edBox`.
   */
  objText: Edit & { edBox?: EditBox }
  /** Called after every change of the text, typed or set. */
  OnEdit?(): void
  /**
   * Holds until the next change of the text, which sets the hint anew.
   */
  setDisplayHint(on: 0 | 1): void
}
export interface StdEditBox extends EditBox {
  objDel: Item & { owner?: StdEditBox }
  /** Called when the return key is pressed. */
  OnEditUpdate?(): void
  /** Called when the clear button is tapped. Without it the field empties itself. */
  OnDel?(): void
  startEdit(kind?: number, choose?: number): void
  endEdit(): void
}

/** Distance of the knob from the middle of a switch that is on. */
const ON = 40
/**
 * The knob is 64 wide, so at either end it reaches 40 + 32 = 72 from the middle, just inside the
 * half width of 72.5 of a switch 145 wide.
 */
const OFF = -40
/**
 * Height of the fields with one line. The underline starts at 55 - 6 = 49; in a frame the text
 * gets 55 - 12 = 43.
 */
const EDIT_H = 55

/** Members that all text fields share. */
const fieldOps = {
  // Relies on the ids Hint and Text in the description. The hint is set directly and not through
  // `changed`, so a text present from the start does not cause an OnEdit.
  OnCreate(this: EditBox) {
    this.objHint = this.requireObj('Hint')
    this.objText = this.requireItem<Edit>('Text')
    this.objText.edBox = this
    this.objHint.setDisplay(this.getText() ? 0 : 1)
  },
  setText(this: EditBox, text?: string | number | null) {
    // Null and undefined empty the field, while the number 0 is kept and passed on.
    this.objText.setText(text ?? '')
    changed(this)
  },
  getText(this: EditBox) {
    return this.objText.getText()
  },
  setDisplayHint(this: EditBox, on: 0 | 1) {
    this.objHint.setDisplay(on)
  },
}
/**
 * The hint is settled before OnEdit is called, so a handler may still override it with
 * `setDisplayHint`.
 */
function changed(box: EditBox) {
  box.objHint.setDisplay(box.getText() ? 0 : 1)
  box.OnEdit?.()
}
const OnEdit = {
  OnEdit(this: EditBox['objText']) {
    // `edBox` is missing until the field's OnCreate has run; a change before that is ignored.
    if (this.edBox) changed(this.edBox)
  },
}

/** Switches and fields to type in. */
export class Edits extends Rows {
  /**
   * Both states draw the same track, as the lit look comes from the child HudOn, faded in and out
   * above it. The description shows the switch as on, with the knob at ON, and `initSwitch`
   * corrects this for one that starts off.
   */
  swchBtn(pos: Place, id: string, checked: 0 | 1): DescOf<SwitchButton> {
    const track: DrawableDesc = {
      type: 'image',
      spl: IXOUI,
      image: 'btn_switch_bg',
      color: [0.3, 0.23, 0.18, 1],
    }
    return {
      ...centredButton(pos, id, 145, 68),
      kind: 2,
      checked,
      state_up: track,
      state_checked: track,
      children: [
        {
          type: 'icon',
          id: 'HudOn',
          anchor_h: 1,
          anchor_v: 1,
          obj: { type: 'image', spl: IXOUI, image: 'btn_switch_on' },
          anis: [{ type: 'std', id: 'AdFade', play_mode: 1, ani_time: 0, fade_scale: 0.7, fade_alpha: 0 }],
        },
        {
          type: 'icon',
          id: 'HudBtn',
          pos: [ON, 1],
          w: 64,
          h: 64,
          anchor_h: 1,
          anchor_v: 1,
          obj: { type: 'image', spl: IXOUI, image: 'btn_switch_btn' },
          anis: [{ type: 'std', id: 'AdMove' }],
        },
      ],
      OnCreate: initSwitch,
      _setChecked(this: SwitchButton, on: 0 | 1) {
        // The state has to be set first, because `showSwitch` reads it back from the button.
        this.setChecked(on)
        showSwitch(this)
      },
      OnClick: this.switchClick(),
    }
  }
  /**
   * Reads System once, while the description is built, and returns a plain function so that `this`
   * is the clicked button.
   */
  private switchClick() {
    const { System } = this.page.tqz
    return function (this: SwitchButton, msg: number, code: number) {
      // Message 0 nudges the knob 5 towards the other side, from 40 to 35 or from -40 to -35. Any
      // other message slides it to the end that fits the checked state, so a nudge is undone even
      // without a click.
      if (msg === 0) slideKnob(this, this.getChecked() ? ON - 5 : OFF + 5, 2)
      else slideKnob(this, this.getChecked() ? ON : OFF, 5)
      if (msg !== 1) return
      // `code` carries the new state with message 1; whatever is not zero is reported as 1.
      if (code) this.adFade.fadeIn(15)
      else this.adFade.fadeOut(15)
      this._OnClick?.(code ? 1 : 0)
      System.vibra(2)
    }
  }

  /** A row with a switch, which the screen finds by `id`. Uncalled. */
  swchRow(pos: Place, text: string, _line: number, id: string): ItemDesc {
    // The switch is placed by its middle, and 73 is half its width of 145, rounded up. With a
    // `scrW` of 640 and a `rowSmtxL` of 20 the middle is at 547 and the right edge at 619.5, which
    // leaves the row's margin free.
    const { scrW, rowH, rowSmtxL, txtSize, txtFont, colorTxt } = this
    return {
      type: 'icon',
      pos,
      w: scrW,
      h: rowH,
      ui_event: 1,
      obj: smart({
        type: 'text',
        text,
        color: colorTxt[0],
        font: txtFont.big,
        font_size: txtSize.big,
        smtx: rowSmtxL,
        smty: (rowH - txtSize.big) / 2,
      }),
      children: [this.swchBtn([scrW - 73 - rowSmtxL, rowH / 2], id, 0)],
    }
  }
  rowImgSwitch(pos: Place, id: string, text: string, icon: string): DescOf<SwitchRow> {
    // The icon covers 20 to 120 and the label goes on to scrW-220. The switch begins at scrW - 130
    // - 72.5, so a gap of 17.5 remains.
    const { scrW, rowH } = this
    return {
      type: 'item',
      id,
      pos,
      w: scrW,
      h: rowH,
      ui_event: 1,
      children: [
        this.swchBtn([scrW - 130, rowH / 2], 'HudSwchBtn', 0),
        {
          type: 'icon',
          pos: [20, (rowH - 100) / 2],
          w: 100,
          h: 100,
          obj: { type: 'image', spl: IXOUI, image: `icon_80_${icon}` },
        },
        this.txtLarge([120, rowH / 2], 'Label', text, scrW - 340, 0, WHITE, 1, 0, 'b'),
      ],
      OnCreate(this: SwitchRow) {
        this.hudBtn = this.requireItem<SwitchButton>('HudSwchBtn')
        this.hudBtn.hudRow = this
        // Takes over the button's `_OnClick`, so screens should set the row's OnSwitch instead.
        // That is looked up at each click and may be assigned later.
        this.hudBtn._OnClick = checked => this.OnSwitch?.(checked)
      },
      // Does not call OnSwitch, as `_setChecked` bypasses `_OnClick`.
      setChecked(this: SwitchRow, checked: 0 | 1) {
        this.hudBtn._setChecked(checked)
      },
    }
  }

  /** A text field on an underline, with a button that clears it if `bDel` is set. Uncalled. */
  stdEdit(
    pos: Place,
    id: string,
    w: number,
    text: string,
    hint: string,
    return_type = 0,
    bDel: 0 | 1 | boolean = 0,
  ): DescOf<StdEditBox> {
    const { txtSize, txtFont } = this
    const big = { font: txtFont.big, font_size: txtSize.big }
    // The text starts at 40 and stops 10 short of what follows. With a `w` of 400 it ends at 390,
    // or with the clear button at 40 + 286 = 326, before the button at 336.
    return {
      type: 'icon',
      id,
      pos,
      w,
      h: EDIT_H,
      ui_event: 1,
      obj: smart(
        slices(UI, 'img_line_mid', [3, 6, 3, 0], { smtx: 30, smty: EDIT_H - 6, smtw: 'FW-60', smth: 6 }),
        {
          type: 'text',
          id: 'Hint',
          text: hint,
          color: [0.8, 0.8, 0.8, 1],
          ...big,
          align_v: 1,
          smtx: 40,
          smtw: 'FW-50',
        },
      ),
      children: [
        {
          type: 'edit',
          id: 'Text',
          pos: [40, 0],
          w: w - (bDel ? 114 : 50),
          h: 'FH',
          text,
          color: WHITE,
          ...big,
          align_v: 1,
          return_key_type: return_type,
          ...OnEdit,
          OnEditUpdate(this: EditBox['objText']) {
            this.edBox?.OnEditUpdate?.()
          },
        },
        {
          type: 'icon',
          id: 'ObjDel',
          pos: [w - 64, 0],
          w: 64,
          h: 'FH',
          display: bDel,
          ui_event: bDel,
          obj: smart({
            type: 'image',
            spl: UI,
            image: 'ui_ebtn_clear',
            smtx: 16,
            smty: '(FH-32)/2',
            smtw: 32,
            smth: 32,
          }),
          OnClick(this: StdEditBox['objDel'], msg: number) {
            if (msg !== 1) return
            // OnDel replaces the clearing, so a handler that wants the field empty must do that
            // itself. The default goes through `setText`, which brings the hint back and calls
            // OnEdit.
            if (this.owner?.OnDel) this.owner.OnDel()
            else this.owner?.setText('')
          },
        },
      ],
      ...fieldOps,
      // Replaces the spread OnCreate and therefore calls it first. ObjDel can be required even
      // without `bDel`, since it is then only hidden and deaf to taps.
      OnCreate(this: StdEditBox) {
        fieldOps.OnCreate.call(this)
        this.objDel = this.requireItem('ObjDel')
        this.objDel.owner = this
      },
      startEdit(this: StdEditBox, kind?: number, choose?: number) {
        this.objText.startEdit(kind, choose)
      },
      endEdit(this: StdEditBox) {
        this.objText.endEdit()
      },
    }
  }

  /** A text field in a frame. Uncalled. */
  hintEdit(pos: Place, id: string, w: number, text: string, hint: string): ItemDesc {
    return this.framedEdit(pos, id, w, text, hint, 6)
  }
  /** Uncalled. */
  iconEdit(pos: Place, id: string, w: number, text: string, hint: string, icon: string): ItemDesc {
    return this.framedEdit(pos, id, w, text, hint, 40, {
      type: 'image',
      spl: UI,
      image: icon,
      smtx: 5,
      smty: '(FH-32)/2',
      smtw: 32,
      smth: 32,
    })
  }
  /**
   * `left` is where hint and text both begin, so typing starts where the hint stood. Both end 6
   * before the right edge: a `w` of 300 with `left` 40 gives a width of 254. The icon of
   * `iconEdit` ends at 37 and fits before that.
   */
  private framedEdit(
    pos: Place,
    id: string,
    w: number,
    text: string,
    hint: string,
    left: number,
    ...more: Layer[]
  ): ItemDesc {
    const { txtSize, txtFont, colorTxt } = this
    const big = { font: txtFont.big, font_size: txtSize.big }
    return {
      type: 'icon',
      id,
      pos,
      w,
      h: EDIT_H,
      ui_event: 1,
      obj: smart(
        slices(UI, 'ui_inputbox', [8, 8, 8, 8]),
        {
          type: 'text',
          id: 'Hint',
          text: hint,
          color: HINT,
          ...big,
          align_v: 1,
          smtx: left,
          smtw: w - left - 6,
        },
        ...more,
      ),
      children: [
        {
          type: 'edit',
          id: 'Text',
          pos: [left, 6],
          w: w - left - 6,
          h: EDIT_H - 12,
          text,
          color: colorTxt[0],
          ...big,
          align_v: 1,
          ...OnEdit,
        },
      ],
      ...fieldOps,
    }
  }
  /** A text field with several lines. Uncalled. */
  memoEdit(pos: Place, id: string, w: number, text: string, hint: string, h: number): ItemDesc {
    const { txtSize, txtFont, colorTxt } = this
    // Shared by hint and text, so both wrap in the same font and, with margins of 12 on each side,
    // in the same width.
    const mid = { font: txtFont.mid, font_size: txtSize.mid, wrap: 1 } as const
    return {
      type: 'icon',
      id,
      pos,
      w,
      h,
      clip: 1,
      ui_event: 1,
      obj: smart(slices(UI, 'ui_inputbox', [8, 8, 8, 8]), {
        type: 'text',
        id: 'Hint',
        text: hint,
        color: HINT,
        ...mid,
        smtx: 12,
        smty: 12,
        smtw: w - 24,
        smth: h - 24,
      }),
      children: [
        {
          type: 'edit',
          id: 'Text',
          pos: [12, 12],
          w: w - 24,
          h: h - 24,
          text,
          color: colorTxt[0],
          ...mid,
          l_space: 5,
          ...OnEdit,
        },
      ],
      ...fieldOps,
    }
  }
}

function initSwitch(this: SwitchButton) {
  this.hudOn = this.requireItem('HudOn')
  this.hudBtn = this.requireItem('HudBtn')
  this.adFade = this.hudOn.requireAni(0)
  this.adMove = this.hudBtn.requireAni(0)
  // A switch that starts on already looks right from its description. The animations must be
  // fetched before this, as `showSwitch` may use them.
  if (!this.getChecked()) showSwitch(this)
}
function showSwitch(button: SwitchButton) {
  const on = button.getChecked()
  // A fade of length 0 shows the lit layer at once, also after a click has faded it out.
  if (on) button.adFade.fadeIn(0)
  else button.hudOn.setDisplay(0)
  button.hudBtn.setPos([on ? ON : OFF, 1])
}
/**
 * Only the target is given, and the height stays at 1 as in `showSwitch`.
 */
const slideKnob = (button: SwitchButton, x: number, ticks: number) =>
  button.adMove.startAniEx([x, 1], 1, 1, ticks)
