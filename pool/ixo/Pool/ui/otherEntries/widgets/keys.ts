import type { DescOf, Flag, ItemDesc, Key, Size } from '#host/hud/types.ts'
import { centredButton, label, slices, smart } from '#pool/ui/css/layers.ts'
import { EASE, IXOUI, UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import type { WidgetCss } from './library.ts'
import {
  fade,
  handle,
  image,
  MOVE,
  part,
  ROTATE,
  SCALE,
  setPulse,
  shader,
  shrinking,
  square,
} from './parts.ts'

export interface SmallSwitch extends Key {
  /** Set by the owner, and called with the new state. */
  _OnClick?(checked: number): void
  /** Changes the state without an animation. */
  _setChecked(checked: Flag): void
}
export interface GiftButton extends Key {
  /** Enables the button. It is grey while it is disabled. */
  _setEnable(on: Flag): void
}

/** Distance of the knob from the middle of the switch, at rest and while it is pressed. */
const KNOB = { rest: 50, pressed: 40 }
const knobAt = (on: unknown, distance: number) => [on ? distance : -distance, 0]

export const keys = {
  /** Creates a `SmallSwitch`. */
  btnSwchS(this: WidgetCss, pos: Place, id: string, checked: Flag): DescOf<SmallSwitch> {
    const { System } = this.page.tqz
    const fill = image(IXOUI, 'btn_switch_s_on')
    return {
      ...centredButton(pos, id, 160, 80),
      kind: 2,
      checked,
      state_up: image(IXOUI, 'btn_switch_s_off'),
      state_checked: image(IXOUI, 'btn_switch_bg'),
      children: [
        part('HudOn', [0, 0], 160, 80, fill, {
          anchor_h: 1,
          anchor_v: 1,
          display: checked,
          anis: [fade(10, 0, 0.7)],
        }),
        square('HudBtn', knobAt(checked, KNOB.rest), 80, image(IXOUI, 'btn_switch_s_btn'), { anis: [MOVE] }),
      ],
      OnClick(this: SmallSwitch, msg: number, code: number) {
        const knob = handle(this.requireItem('HudBtn'), 'AdMove')
        if (msg === 0) knob.startAniEx(knobAt(this.getChecked(), KNOB.pressed), 1, 1, 2, EASE.linear)
        else knob.startAniEx(knobAt(this.getChecked(), KNOB.rest), 1, 1, 5, EASE.linear)
        if (msg !== 1) return
        if (code === 1) this.requireItem('HudOn').fadeIn(15)
        else this.requireItem('HudOn').fadeOut(15)
        this._OnClick?.(code)
        System.vibra(2)
      },
      _setChecked(this: SmallSwitch, on: Flag) {
        const [hudOn, hudBtn] = [this.requireItem('HudOn'), this.requireItem('HudBtn')]
        this.setChecked(on)
        handle(hudOn, 'AdFade').stop()
        handle(hudBtn, 'AdMove').stop()
        hudOn.setDisplay(on)
        hudBtn.setPos(knobAt(on, KNOB.rest))
      },
    }
  },

  /** Creates a simple button. Its text is the drawable "ObjText". */
  btnXS75(this: WidgetCss, pos: Place, id: string, w: Size, words: string, h: Size = 0): ItemDesc {
    return {
      ...centredButton(pos, id, w, h || 75),
      down_scale: 0.95,
      state_up: smart(
        slices(UIXS, 'btn75_box', [35, 35, 35, 35]),
        label(this, 'big', words, WHITE, { id: 'ObjText', smtx: 20, smtw: 'FW-40' }),
      ),
    }
  },

  /** Creates a round button with an icon. It has a hidden ring "HudHot", which the owner can show. */
  boxQuickMenu(this: WidgetCss, pos: Place, id: string, icon: string, display: Flag): ItemDesc {
    const ring = image(UIXS, 'img160_hotstage')
    return {
      ...centredButton(pos, id, 120, 120),
      ...shrinking('audio/button2.wav'),
      display,
      state_up: image(UIXS, icon),
      children: [square('HudHot', [0, 0], 175, ring, { display: 0, anis: [fade(10, 0, 0.8), ROTATE] })],
    }
  },

  /** Creates a `GiftButton`. Its "BtnIcon" can pulse, and "BtnBg" is the place for effects. */
  btnGift(this: WidgetCss, pos: Place, _btn: string, id: string): DescOf<GiftButton> {
    return {
      ...centredButton(pos, id, 120, 120),
      ...shrinking('audio/button2.wav'),
      anis: [fade(30, 0, 0.5)],
      children: [
        part('BtnBg', [0, 0], 0, 0),
        square('BtnIcon', [0, 5], 120, image(IXOUI, 'icon_100_gift'), { anis: [SCALE] }),
      ],
      OnCreate() {
        setPulse(handle(this.requireItem('BtnIcon'), 'AdSize'), 0.9)
      },
      _setEnable(this: GiftButton, on: Flag) {
        this.setEnable(on)
        this.requireItem('BtnIcon').setShader(shader(!on))
      },
    }
  },
}
