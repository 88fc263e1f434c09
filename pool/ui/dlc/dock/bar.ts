import type { Filter, Item, ItemDesc, ScrollBox, TextureBox } from '#host/hud/types.ts'
import type { CssLib } from '../../css/app_css.ts'
import { rowEnd } from '../../css/layers.ts'
import { UIXS } from '../../css/style.ts'
import { BUTTONS, btnXSDock, type DockBar } from './buttons.ts'

/** Height of the bar above the page's lower safe gap. Pages and menus keep it free. */
export const BAR_H = 140
/** Space at the ends of the list of buttons; `ABOVE` is the space above them. */
const MARGIN = 20
const ABOVE = 10
const EDGE = 50
/** Width over which buttons fade out before they reach an arrow. */
const FADE_W = 90
/** Colours of the bar: a hairline of warm metal on dark glass. */
const HAIRLINE = [0.91, 0.76, 0.48, 0.55]
const GLASS = [0.06, 0.04, 0.03, 0.82]

/** A highlight or dot that follows a button. */
const light = (id: string, image: string, w: number, h: number, more: ItemDesc): ItemDesc => ({
  type: 'icon',
  id,
  w,
  h,
  anchor_h: 1,
  blend_mode: 2,
  ui_event: 0,
  obj: { type: 'image', spl: UIXS, image },
  anis: [{ type: 'link' }],
  ...more,
})

/** The bar along the bottom of the home screen. */
export function dockBar(dock: DockBar, css: CssLib, move: { left(): void; right(): void }): ItemDesc {
  const { scrW, scrH, uiBottomGap } = css
  const h = BAR_H + uiBottomGap
  const share = h / scrH
  /** The blurred strip at an end of the bar. It fades out towards the middle of the page. */
  const side = (left: boolean): ItemDesc => ({
    type: 'icon',
    pos: [left ? 0 : scrW - FADE_W, 0],
    w: FADE_W,
    h: BAR_H,
    ui_event: 0,
    obj: rowEnd(left, 'snap://dock_bg', FADE_W / scrW, BAR_H / h),
  })
  /** In a wide window the bar goes on beside the page, but not its blur. Here the glass hides where that ends. */
  const opaqueEnd = (left: boolean): ItemDesc => ({
    type: 'icon',
    pos: [left ? 0 : scrW - FADE_W, 0],
    w: FADE_W,
    h: 'FH',
    obj: {
      type: 'image',
      spl: UIXS,
      image: left ? 'img_sidemask_l' : 'img_sidemask_r',
      color: GLASS.slice(0, 3),
    },
  })
  const arrow = (left: boolean): ItemDesc => ({
    type: 'key',
    id: left ? 'BtnMoveL' : 'BtnMoveR',
    pos: [left ? 0 : scrW - EDGE, 0],
    w: EDGE,
    h: BAR_H,
    down_scale: 0.9,
    children: [
      {
        type: 'icon',
        id: left ? 'HudArrowL' : 'HudArrowR',
        pos: ['FW/2', 'FH/2'],
        w: 34,
        h: 46,
        anchor_h: 1,
        anchor_v: 1,
        display: 0,
        obj: { type: 'image', spl: UIXS, image: left ? 'img_arrow_l' : 'img_arrow_r' },
      },
    ],
    OnClick: msg => {
      if (msg === 1) (left ? move.left : move.right)()
    },
  })
  return {
    type: 'item',
    id: 'DockBox',
    pos: [0, scrH - h],
    w: scrW,
    h,
    ui_event: 1,
    OnClick: () => {},
    anis: [{ type: 'std', id: 'AdFade', play_mode: 1, ani_time: 10, fade_pos: [0, h, 0] }],
    children: [
      {
        type: 'r2tex',
        id: 'DockBG',
        w: scrW,
        h,
        use_r2tex: 1,
        update: 1,
        snap_url: 'snap://dock_bg',
        children: [
          {
            type: 'icon',
            w: 'FW',
            h: 'FH',
            obj: {
              type: 'image',
              tex_url: 'snap://dock_video',
              tex_u: 0.015,
              tex_uw: 0.97,
              tex_v: share,
              tex_vh: -0.97 * share,
            },
          },
          { type: 'icon', w: 'FW', h: 'FH', obj: { type: 'box', color: GLASS } },
          opaqueEnd(true),
          opaqueEnd(false),
        ],
      },
      {
        type: 'scrollbox',
        id: 'HudList',
        w: scrW,
        h: BAR_H,
        layout: 1,
        gap: 0,
        top_space: MARGIN,
        bottom_space: MARGIN,
        side_space: ABOVE,
        clip: 1,
      },
      side(true),
      side(false),
      {
        type: 'icon',
        id: 'HudFrame',
        w: scrW,
        h: 2,
        obj: { type: 'box', color: HAIRLINE },
      },
      light('HudHot', 'img_btnlight', 240, 120, { display: 0 }),
      ...[1, 2, 3].map(n => light(`HudHotPoint${n}`, 'img_redpoint', 50, 50, { anchor_v: 1, display: 0 })),
      arrow(true),
      arrow(false),
    ],
    OnCreate(this: Item) {
      const list = this.requireItem<ScrollBox>('HudList')
      list.addItems(BUTTONS.map(button => btnXSDock(dock, css, button)))
      list.setSideIcon(0, this.requireItem('HudArrowL'))
      list.setSideIcon(1, this.requireItem('HudArrowR'))
      const background = this.requireItem<TextureBox>('DockBG')
      for (let i = 0; i < 2; i++) background.addFilter(blur(background))
    },
  }
}

function blur(background: TextureBox): Filter {
  const filter = background.createFilter('GaussBlurAni', 1)
  filter.sigma = 3.6
  return filter
}

/** Items of the bar that the dock changes. */
export type DockParts = ReturnType<typeof findDockParts>
export function findDockParts(box: Item) {
  return {
    dockBox: box.requireItem('DockBox'),
    background: box.requireItem<TextureBox>('DockBG'),
    hudList: box.requireItem<ScrollBox>('HudList'),
    hudHot: box.requireItem('HudHot'),
    /** Unread dots of the tabs for chats, for players and for the player himself. */
    hotPoints: [
      box.requireItem('HudHotPoint1'),
      box.requireItem('HudHotPoint2'),
      box.requireItem('HudHotPoint3'),
    ] as const,
  }
}
