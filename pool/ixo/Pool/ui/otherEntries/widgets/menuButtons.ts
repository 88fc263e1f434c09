import type { Color, DescOf, Flag, ItemDesc, Key, TextRun } from '#host/hud/types.ts'
import { centredButton, label, MID, slices, smart } from '#pool/ui/css/layers.ts'
import { IXOUI, PZUI, WHITE } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import { marks } from '#pool/ui/css/unreadMarks.ts'
import { BAR_KEY } from './ballButtons.ts'
import type { WidgetCss } from './library.ts'
import { appear, fade, GRAY, image, part, SCALE, scaleTo, shader, shrinking, square, text } from './parts.ts'

interface RoomButton extends Key {
  setChipAndColor(chip: number | string, color: Color): void
}
interface ContestButton extends Key {
  setBtnEnable(enable: Flag, rankTxt: string): void
}
export interface MenuRow extends Key {
  isGray?: Flag
  /** Set by the owner, and called on a tap. */
  _OnClick?(): void
  /** Fades the button in after `time` ticks. */
  show(time: number): void
  setGray(gray: Flag): void
}

/** `btn` is the name of the button's pictures. It fades in from `offset` beside its place, with the size `isize`. */
type PictureArgs = [pos: Place, btn: string, id: string, isize: number, offset: number]
type RowArgs = [pos: Place, id: string, text: string, icon: string]

const DIM: Color = [0.5, 0.5, 0.5, 1]

/** Creates a button with pictures. `pictures` is the beginning of their names. */
function pictureButton(
  css: WidgetCss,
  pictures: string,
  iconY: number,
  ...[pos, , id, isize, offset]: PictureArgs
): ItemDesc {
  const look = (isGray: boolean) => {
    const layers = [
      { type: 'sprite', spl: PZUI, sprite: 'btnmain', frame_speed: isGray ? 0 : 0.3 } as const,
      image(css.txtPzuiSpl, `${pictures}_txt`, { smtx: 185, smty: 25, smtw: 256, smth: 70 }),
      image(PZUI, `${pictures}_icon`, { smtx: -10, smty: iconY, smtw: 226, smth: 152 }),
    ]
    return smart(...layers.map(layer => ({ ...layer, shader: shader(isGray) })))
  }
  return {
    ...centredButton(pos, id, 468, 128),
    ...shrinking('audio/button6.wav'),
    state_up: look(false),
    state_disabled: look(true),
    anis: [fade(30, offset, isize)],
  }
}

const roomKey = (pos: Place, id: string) => ({
  ...centredButton(pos, id, 450, 342),
  ...shrinking('audio/button2.wav'),
})
const chipLine = (chip: number | string, color: Color): TextRun[] => [
  { obj: image(PZUI, 'img_chip'), ow: 48, oh: 48, av: 1 },
  { t: String(chip), color, av: 1 },
]

/** Creates a row of a menu. `isLeft`: the text is left of the icon, and the row is disabled while it is grey. */
function menuRow(isLeft: boolean, ...[pos, id, words, icon]: RowArgs): DescOf<MenuRow> {
  return {
    ...BAR_KEY,
    id,
    pos,
    ...(!isLeft && { isGray: 0 }),
    children: [
      part('HudHot', [0, 0], 'FW', 'FH', slices(IXOUI, 'box_rndbox20', [32, 32, 32, 32]), { display: 0 }),
      part('HudText', [isLeft ? -110 : 110, 0], 'FW', 'FH', text(words, 70, { align_h: isLeft ? 2 : 0 }), {
        anis: [fade(20, isLeft ? -50 : 50)],
      }),
      square('HudIcon', [isLeft ? 600 : 50, 50], 120, image(IXOUI, `icon_100_${icon}`), {
        anis: [isLeft ? fade(10, 0, 0.6) : fade(20, 0, 0.5), SCALE],
      }),
    ],
    show(this: MenuRow, time: number) {
      for (const shown of ['HudText', 'HudIcon']) appear(this.requireItem(shown), 10, time)
    },
    OnClick(this: MenuRow, msg: number) {
      scaleTo(this.requireItem('HudIcon'), msg === 0 ? 1.1 : 1, 4)
      this.requireItem('HudHot').setDisplay(msg === 0)
      if (msg === 1) this._OnClick?.()
    },
    setGray(this: MenuRow, gray: Flag) {
      if (gray === this.isGray) return
      if (gray) this.cancelTouch()
      this.requireItem('HudIcon').setColor(gray ? GRAY : WHITE)
      this.requireItem('HudText').setColor(gray ? DIM : WHITE)
      if (isLeft) this.setEnable(!gray)
      this.isGray = gray
    },
  }
}

export const menuButtons = {
  /** Creates a large button with a picture, which can be `Marked`. */
  btnMainUI(this: WidgetCss, ...args: PictureArgs): ItemDesc {
    return { ...pictureButton(this, `btnmain_${args[1]}`, -20, ...args), ...marks(this, () => [185, -40]) }
  },
  btnGameType(this: WidgetCss, ...args: PictureArgs) {
    return pictureButton(this, `btngame_${args[1]}`, -20, ...args)
  },

  /** Creates a `RoomButton`, with the room's picture and its stake. */
  btnRoom(
    this: WidgetCss,
    ...[pos, btn, id, , , chip, line]: [...PictureArgs, chip: number | string, line?: string]
  ): DescOf<RoomButton> {
    const stake = smart(
      label(this, 'mid', '', WHITE, { id: 'ChipLine', smty: 5, smth: 48, fit_scale: 0 }),
      image(PZUI, line || 'line2', { smty: 'FH-8', smth: 8 }),
    )
    return {
      ...roomKey(pos, id),
      state_up: image(this.txtHuiSpl, `btnr_${btn}`),
      children: [part('ChipBox', [0, 100], 400, 60, stake, MID)],
      OnCreate(this: RoomButton) {
        this.setChipAndColor(chip, WHITE)
      },
      setChipAndColor(this: RoomButton, amount: number | string, color: Color) {
        this.requireObj('ChipLine').setTextEx(chipLine(amount, color))
      },
    }
  },

  /** Creates a `ContestButton`, with the contest's picture, the player's rank and a line of information. */
  boxDpaGame(
    this: WidgetCss,
    pos: Place,
    btn: string,
    id: string,
    info: string,
    line?: string,
  ): DescOf<ContestButton> {
    const { mid } = this.txtSize
    return {
      ...roomKey(pos, id),
      children: [
        part('Bg', [0, -10], 'FW', 'FH', image(this.txtHuiSpl, `btnr_${btn}`), MID),
        part('', [0, 95], 400, 8, image(PZUI, line || 'line2'), MID),
        part('HudRank', [0, 80], 200, mid, label(this, 'small', '当前排名：30000000', WHITE), MID),
        part('HudInfo', [0, 115], 200, mid, label(this, 'mid', info, WHITE), MID),
      ],
      setBtnEnable(this: ContestButton, enable: Flag, rankTxt: string) {
        this.requireItem('HudRank').setText(rankTxt)
        this.requireItem('HudInfo').setColor(enable ? WHITE : DIM)
        this.setUIEvent(enable)
      },
    }
  },

  /** Create a `MenuRow`, with the text to the left or to the right of the icon. */
  btnMainMenuItemL: (...args: RowArgs) => menuRow(true, ...args),
  btnMainMenuItemR: (...args: RowArgs) => menuRow(false, ...args),
}
