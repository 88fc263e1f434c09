import type { DescOf, Item, ItemDesc, Key } from '#host/hud/types.ts'
import type { CssLib } from '../../css/app_css.ts'
import { UIXS, WHITE } from '../../css/style.ts'

/** Games that the entry screen has a menu for. */
export type ModeTag = 'Puzzle' | 'Quick' | 'Online' | 'Prix'

/** A button of the dock's bar: it stands for a mode of the game tab, or for another tab. */
export interface DockButton extends Key {
  tag: ModeTag | ''
  tabIdx: number
  isLit: boolean
  /** Red dot beside a tab's button. Buttons of modes have none. */
  hotPoint?: Item
  tabDown(): void
  tabUp(): void
  setDisplayMark(on: 0 | 1): void
}
/** What the buttons need of their dock. */
export interface DockBar {
  OnTabCheck(button: DockButton, tag: ModeTag | ''): void
  /** Moves the highlight to this button. */
  highlight(button: DockButton): void
  updateHotPointPos(): void
}

interface ButtonVO {
  id: string
  icon: string
  caption: '闯关游戏' | '快速练习' | '好友' | '在线游戏' | '大奖赛' | '互动' | '我'
  tag: ModeTag | ''
}
/** The buttons of the bar, from left to right. */
export const BUTTONS: readonly ButtonVO[] = [
  { id: 'BtnArcade', icon: 'arcade', caption: '闯关游戏', tag: 'Puzzle' },
  { id: 'BtnQuick', icon: 'quick', caption: '快速练习', tag: 'Quick' },
  { id: 'btnTab3', icon: 'buddy', caption: '好友', tag: '' },
  { id: 'BtnOnline', icon: 'vs', caption: '在线游戏', tag: 'Online' },
  { id: 'BtnPrix', icon: 'prix', caption: '大奖赛', tag: 'Prix' },
  { id: 'btnTab2', icon: 'chat', caption: '互动', tag: '' },
  { id: 'btnTab4', icon: 'home', caption: '我', tag: '' },
]

export const BUTTON_W = 160
const BUTTON_H = 120
/** Ticks in which a button lights up or goes out. */
const HIGHLIGHT_TICKS = 10

/** One button in its place of the list. */
export function btnXSDock(dock: DockBar, css: CssLib, { id, icon, caption, tag }: ButtonVO): ItemDesc {
  const text = css.txt.uiMainDock[caption]
  const face = (button: DockButton) => button.requireItem('Face').requireAni(0)
  const label = (button: DockButton) => button.requireItem('Caption')
  const button: DescOf<DockButton> = {
    type: 'key',
    id,
    tag,
    tabIdx: 0,
    pos: ['FW/2', 'FH/2'],
    w: BUTTON_W,
    h: BUTTON_H,
    anchor_h: 1,
    anchor_v: 1,
    down_scale: 0.95,
    audio_up: 'audio/click.wav',
    children: [
      {
        type: 'icon',
        id: 'Face',
        pos: [0, 15],
        w: 100,
        h: 100,
        anchor_h: 1,
        anchor_v: 1,
        alpha: 0.75,
        anis: [{ type: 'std', id: 'AdMove' }],
        obj: { type: 'image', spl: UIXS, image: `icon80_${icon}_p` },
      },
      {
        type: 'icon',
        id: 'Caption',
        pos: [0, 52],
        w: BUTTON_W - 8,
        h: css.txtSize.small + 4,
        anchor_h: 1,
        anchor_v: 1,
        display: 0,
        obj: {
          type: 'text',
          text,
          font_size: css.txtSize.small,
          style: 'b',
          color: WHITE,
          align_h: 1,
          align_v: 1,
          fit_scale: 1,
          shader: 'shader://FontShdow2',
        },
        anis: [{ type: 'std', play_mode: 1, ani_time: HIGHLIGHT_TICKS, fade_pos: [0, 10, 0] }],
      },
    ],
    isLit: false,
    tabUp(this: DockButton) {
      this.setUIEvent(1)
      if (!this.isLit) return
      this.isLit = false
      face(this).startAniEx([0, 15, 0], 1, 0.75, HIGHLIGHT_TICKS)
      label(this).fadeOut(HIGHLIGHT_TICKS)
    },
    tabDown(this: DockButton) {
      this.setUIEvent(0)
      if (this.isLit) return
      this.isLit = true
      face(this).startAniEx([0, 0, 0], 1, 1, HIGHLIGHT_TICKS)
      label(this).fadeIn(HIGHLIGHT_TICKS)
      dock.highlight(this)
    },
    setDisplayMark(this: DockButton, on: 0 | 1) {
      this.hotPoint?.setDisplay(on)
      if (this.hotPoint) dock.updateHotPointPos()
    },
    OnClick(this: DockButton, msg: number) {
      if (msg === 1) dock.OnTabCheck(this, tag)
    },
  }
  return { type: 'item', w: BUTTON_W, h: BUTTON_H, children: [button] }
}
