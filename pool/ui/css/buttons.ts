/*
 * Builds plain descriptions of buttons, which the host turns into live items. Where a button
 * changes its look, each state is a stack of layers with a caption drawing of its own, known by
 * the ids TextU, TextD and TextG. Spreading `captions` into a description lets its OnCreate look
 * these drawings up, after which setText and setTextEx change them together. A description with an
 * OnCreate of its own replaces the spread one and so has to call it. The colour helpers derive the
 * disabled and translucent tints from the colours that a caller passes.
 */
import type {
  Animation,
  Color,
  DescOf,
  Drawable,
  DrawableDesc,
  Item,
  ItemDesc,
  Key,
  Size,
  TextRun,
} from '#host/hud/types.ts'
import { centredButton, type Layer, picture, slices, smart } from './layers.ts'
import { BLACK, IXOUI, PZGM, UI, WHITE } from './style.ts'
import { Tabs } from './tabs.ts'
import type { Place } from './texts.ts'

/** A button whose states each carry the caption. */
export interface TextButton extends Key {
  objTextU: Drawable
  /**
   * Null where the description has no pressed caption, as in `stdBtnXS`, which only shrinks.
   */
  objTextD: Drawable | null
  objTextG: Drawable | null
}
export interface StdButton extends TextButton {
  /**
   * Absent until the first `setFlash(1)`, which creates it.
   */
  objFlash?: Item
  /** Lets the button flash, or ends that. */
  setFlash(on: 0 | 1, color?: Color): void
}
export interface AskButton extends TextButton {
  /**
   * The fade named AdFade, for the owner to start; nothing here plays it.
   */
  adFade: Animation
}
/** A caption in the middle of its band. */
const caption = (id: 'TextU' | 'TextD' | 'TextG', band: number, fields: object): Layer => ({
  type: 'text',
  id,
  align_h: 1,
  align_v: 1,
  fit_scale: 1,
  fit_scale_sync: 1,
  smtx: band,
  smtw: `FW-${2 * band}`,
  ...fields,
})

/** Gives every state of a button the same text. */
export const captions = {
  // Only the normal caption is required; the other two may be missing. Until this has run the
  // three fields are unset, and setText would pass over them silently.
  OnCreate(this: TextButton) {
    this.objTextU = this.requireObj('TextU')
    this.objTextD = this.findObjById<Drawable>('TextD')
    this.objTextG = this.findObjById<Drawable>('TextG')
  },
  // Writes to all the states at once, so that the old text does not come back when the button is
  // pressed or disabled.
  setText(this: TextButton, text: string) {
    for (const obj of [this.objTextU, this.objTextD, this.objTextG]) obj?.setText(text)
  },
  setTextEx(this: TextButton, runs: readonly TextRun[]) {
    for (const obj of [this.objTextU, this.objTextD, this.objTextG]) obj?.setTextEx(runs)
  },
}

/**
 * Moves red, green and blue half way to `towards` and sets the alpha, ignoring the one passed in.
 * A red of 0.98 towards 0.5 gives 0.98 - 0.24 = 0.74. A missing channel counts as 1.
 */
const fade = ([r = 1, g = 1, b = 1]: Color, towards: number, alpha: number): Color => [
  r + (towards - r) / 2,
  g + (towards - g) / 2,
  b + (towards - b) / 2,
  alpha,
]
/** Background of a disabled button in this colour, half way to grey. Its caption is half way to light grey. */
const disabledBackground = (color: Color) => fade(color, 0.5, 0.5)
const disabledTextColor = (color: Color) => fade(color, 0.7, 0.3)
/**
 * Halves the alpha only: 2 becomes 1, and a colour given without alpha ends at 0.5.
 */
const halfAlpha = ([r = 0, g = 0, b = 0, a = 1]: Color): Color => [r, g, b, a / 2]

/** Buttons of all kinds. Screens add `OnClick` and act on message 1. */
export class Buttons extends Tabs {
  /**
   * `_color` has no effect, as the pictures bring their own. Pressed and disabled share one
   * picture; the pressed caption sits 2 lower. The band of 6 leaves the caption a width of FW-12.
   */
  stdBtn(pos: Place, id: string, w: Size, text: string, _color: Color | null, txtColor: Color): ItemDesc {
    const { txtSize, txtFont } = this
    const textStyle = { text, color: txtColor, font: txtFont.big, font_size: txtSize.big }
    const background = (image: string) => slices(UI, image, [7, 7, 7, 7])
    return {
      ...centredButton(pos, id, w, 64),
      audio_down: 'audio/button4.wav',
      state_up: smart(background('btn_blue_u'), caption('TextU', 6, textStyle)),
      state_down: smart(background('btn_blue_d'), caption('TextD', 6, { ...textStyle, smty: 2 })),
      state_disabled: smart(background('btn_blue_d'), caption('TextG', 6, textStyle)),
      ...captions,
    }
  }

  /** The main button: `color` tints its frame, `bgColor` and `bgColor2` the body; an alpha of 2 makes that opaque. */
  stdBtnR(
    pos: Place,
    id: string,
    w: Size,
    text: string,
    color: Color,
    txtColor: Color,
    bgColor?: Color | null,
    bgColor2?: Color | null,
    color2: Color = color,
    btnIcon = '',
  ): DescOf<StdButton> {
    const { txtSize, txtFont } = this
    // The normal and pressed captions take the larger font when `lan` is 'CN'.
    const size = this.lan === 'CN' ? 'large' : 'big'
    const textStyle = { text, color: txtColor, font: txtFont[size], font_size: txtSize[size] }
    // Two body layers, then two frame layers, all shifted by `smty` so that the pill moves as one
    // piece when pressed. A body colour left out gives plain BLACK, which is not halved.
    const background = (smty: number) => [
      slices(IXOUI, 'btn_std_bgd', [55, 0, 55, 0], { color: bgColor ? halfAlpha(bgColor) : BLACK, smty }),
      slices(IXOUI, 'btn_std_bgu', [55, 0, 55, 0], { color: bgColor2 ? halfAlpha(bgColor2) : BLACK, smty }),
      slices(IXOUI, 'btn_std_fmd', [55, 0, 55, 0], { color, smty }),
      slices(IXOUI, 'btn_std_fmu', [55, 0, 55, 0], { color: color2, smty }),
    ]
    // The pressed caption is made 2 taller instead of being shifted. As it is centred, its middle
    // goes from 50 to 51 in a button 100 high, while the background goes down by 2. The icon child
    // exists even without `btnIcon`, but is hidden.
    return {
      ...centredButton(pos, id, w, 100),
      audio_down: 'audio/button2.wav',
      state_up: smart(...background(0), caption('TextU', 15, textStyle)),
      state_down: smart(...background(2), caption('TextD', 15, { ...textStyle, smth: 'FH+2' })),
      state_disabled: smart(
        // This background is as large as the pill of the other states.
        slices(IXOUI, 'btn_switch_bg', [50, 0, 50, 0], {
          color: disabledBackground(color),
          smtx: 5,
          smty: 5,
          smtw: 'FW-10',
          smth: 'FH-12',
        }),
        caption('TextG', 15, {
          text,
          color: disabledTextColor(txtColor),
          font: txtFont.big,
          font_size: txtSize.big,
        }),
      ),
      children: [
        {
          type: 'icon',
          w: 48,
          h: 48,
          anchor_h: 1,
          anchor_v: 1,
          display: btnIcon ? 1 : 0,
          obj: { type: 'image', spl: PZGM, image: btnIcon },
        },
      ],
      ...captions,
      // The overlay is made on the first call that turns flashing on and is reused afterwards, so
      // `flashColor` counts only in that call. Turning it off before then does nothing.
      setFlash(this: StdButton, on: 0 | 1, flashColor: Color = [1, 1, 1, 0.8]) {
        if (on)
          this.objFlash ??= this.appendNewChild({
            type: 'icon',
            w: 'FW',
            h: 'FH',
            anchor_h: 1,
            anchor_v: 1,
            obj: slices(IXOUI, 'btn_std_bgu', [55, 0, 55, 0], { color: flashColor }),
            anis: [{ type: 'flash' }],
          })
        this.objFlash?.setDisplay(on)
        // Index 0 is the overlay's single animation. It is stopped as well as hidden, so that it
        // does not run on unseen.
        if (on) this.objFlash?.getAni(0)?.startAni(0, [1, 1, 1, 0], 1)
        else this.objFlash?.getAni(0)?.stop()
      },
    }
  }

  /** The main button in the colour of confirming. */
  stdBtnEmerald(pos: Place, id: string, w: Size, text: string): ItemDesc {
    // The alpha of 2 is halved to 1 in `stdBtnR`, which makes the body opaque.
    const body = [0.13, 0.72, 0.56, 2]
    return this.stdBtnR(pos, id, w, text, [0.98, 0.9, 0.7, 0.7], WHITE, body, body)
  }

  /** A small button, for confirming (`bgType` 1) or refusing. It shrinks while pressed. */
  stdBtnXS(
    pos: Place,
    id: string,
    bgType: number,
    w: Size,
    h: Size,
    text: string,
    txtColor: Color,
    txtFontSize: number,
    btnIcon = '',
  ): ItemDesc {
    const textStyle = { text, color: txtColor, font: this.txtFont.big, font_size: txtFontSize }
    // `more` goes to both the background and the icon, so the grey shader of the disabled state
    // covers both but leaves the caption's colour alone.
    const stateOf = (id: 'TextU' | 'TextG', more: object) =>
      smart(
        { type: 'image', spl: IXOUI, image: bgType === 1 ? 'btn_ok' : 'btn_cancel', ...more },
        caption(id, 6, textStyle),
        picture(IXOUI, btnIcon, 32, more),
      )
    return {
      ...centredButton(pos, id, w, h),
      down_scale: 0.95,
      audio_down: 'audio/button4.wav',
      state_up: stateOf('TextU', {}),
      state_disabled: stateOf('TextG', { shader: 'shader://ImageGray' }),
      ...captions,
    }
  }

  /** A button on any picture. Uncalled. */
  stdBtnXSR(
    pos: Place,
    id: string,
    w: Size,
    text: string,
    _color: Color | null,
    txtColor: Color,
    h: Size,
    txtSize: number,
    img = 'box_rndbox40',
    spl = IXOUI,
    img3x3: readonly number[] = [24, 24, 24, 24],
  ): ItemDesc {
    const stateOf = (id: 'TextU' | 'TextD' | 'TextG', alpha = 1) => {
      // At full alpha the caption keeps its colour untouched, its own alpha included. Otherwise
      // the alpha is replaced, not multiplied: [1, 1, 1, 0.8] at 0.4 becomes [1, 1, 1, 0.4].
      const color = alpha === 1 ? txtColor : [...txtColor.slice(0, 3), alpha]
      return smart(
        slices(spl, img, img3x3, { color: [1, 1, 1, alpha] }),
        caption(id, 6, { text, color, font: this.txtFont.big, font_size: txtSize }),
      )
    }
    return {
      ...centredButton(pos, id, w, h),
      down_scale: 0.95,
      audio_down: 'audio/button4.wav',
      state_up: stateOf('TextU'),
      state_down: stateOf('TextD'),
      state_disabled: stateOf('TextG', 0.4),
      ...captions,
    }
  }

  stdBtnSure(pos: Place, id: string, w: Size, text: string, _color?: Color): ItemDesc {
    return this.askButton(pos, id, w, text, 'btn_ask_ok')
  }
  stdBtnCancel(pos: Place, id: string, w: Size, text: string, _color?: Color): ItemDesc {
    return this.askButton(pos, id, w, text, 'btn_ask_cancel')
  }
  /**
   * Shared by the confirming and the refusing button, which differ only in the picture.
   */
  private askButton(pos: Place, id: string, w: Size, text: string, image: string): ItemDesc {
    const textStyle = { text, color: WHITE, font: this.txtFont.big, font_size: this.txtSize.big }
    const faint = [1, 1, 1, 0.45]
    // When pressed, only the caption goes down, from 0 to 2. When disabled, background and caption
    // both sit 2 lower than normal, at 4 and 2. Spreading `false` adds no fields, so the faint
    // colour reaches TextG alone.
    const stateOf = (
      id: 'TextU' | 'TextD' | 'TextG',
      backgroundY: number,
      textY: number,
      more: object = {},
    ) =>
      smart(
        slices(UI, image, [42, 0, 42, 0], { smty: backgroundY, ...more }),
        caption(id, 16, { ...textStyle, smty: textY, ...(id === 'TextG' && { color: faint }) }),
      )
    return {
      ...centredButton(pos, id, w, 84),
      down_scale: 0.95,
      audio_up: 'audio/button2.wav',
      state_up: stateOf('TextU', 2, 0),
      state_down: stateOf('TextD', 2, 2),
      state_disabled: stateOf('TextG', 4, 2, { shader: 'shader://ImageGray', color: [0.5, 0.46, 0.42, 1] }),
      anis: [
        {
          type: 'std',
          id: 'AdFade',
          play_mode: 1,
          ani_time: 20,
          pos_mode: 1,
          fade_scale: 0.5,
          fade_alpha: 0,
        },
      ],
      ...captions,
      // Stands after the spread `captions` and so replaces its OnCreate. Without the call below,
      // the caption fields would stay unset. Index 0 relies on AdFade being first in `anis`.
      OnCreate(this: AskButton) {
        captions.OnCreate.call(this)
        this.adFade = this.requireAni(0)
      },
    }
  }

  /** Uncalled. */
  stdBtnIcon(
    pos: Place,
    id: string,
    w: Size,
    text: string,
    color: Color,
    txtColor: Color,
    icon: string,
  ): ItemDesc {
    const textStyle = { text, color: txtColor, font: this.txtFont.big, font_size: this.txtSize.big }
    // Overrides the band of 6 given to `caption`. The icon covers 20 to 84, the text starts at 88
    // and ends at FW-18.
    const beside = { smtx: 88, smtw: 'FW-106' }
    const background = (borders: readonly number[], tint: Color, smty = 0) =>
      slices(IXOUI, 'btn_switch_bg', borders, { color: tint, smty })
    // Pressed and disabled draw everything 2 lower. For the icon that is a `smty` of 20, as
    // centring 64 in 100 gives 18.
    return {
      ...centredButton(pos, id, w, 100),
      audio_down: 'audio/button2.wav',
      state_up: smart(
        background([50, 0, 50, 7], color),
        caption('TextU', 6, { ...textStyle, ...beside }),
        picture(IXOUI, `icon_64_${icon}`, 64, { smtx: 20 }),
      ),
      state_down: smart(
        background([50, 0, 50, 0], color, 2),
        caption('TextD', 6, { ...textStyle, ...beside, smty: 2 }),
        picture(IXOUI, `icon_64_${icon}`, 64, { smtx: 20, smty: 20 }),
      ),
      state_disabled: smart(
        background([50, 0, 50, 0], disabledBackground(color), 2),
        caption('TextG', 6, { ...textStyle, ...beside, color: disabledTextColor(txtColor), smty: 2 }),
        picture(IXOUI, `icon_64_${icon}`, 64, { smtx: 20, smty: 20, color: [1, 1, 1, 0.3] }),
      ),
    }
  }

  /** Uncalled. */
  chkBtn(pos: Place, id: string, checked: 0 | 1): ItemDesc {
    const stateOf = (image: string): DrawableDesc => ({ type: 'image', spl: UI, image })
    return {
      ...centredButton(pos, id, 48, 48),
      kind: 2,
      checked,
      state_up: stateOf('ui_chat_check_u'),
      state_down: stateOf('ui_chat_check_d'),
      state_checked: stateOf('ui_chat_check_c'),
    }
  }
}
