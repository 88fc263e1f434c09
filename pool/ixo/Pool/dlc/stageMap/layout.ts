/*
 * Describes the stage map's whole page as data: the map itself and, over it, the panel that picks
 * a campaign. Taps go out through the `MapActions` callbacks, and the menu finds the items again
 * by their ids, so an id changed here must be changed there as well. Texts and visibility that
 * depend on the player are left blank or hidden here and are set once the page exists. Most of the
 * map is measured up from the bottom of the page, so it stays in front of the table at any page
 * height.
 */
import type { Color, DrawableDesc, ItemDesc, Size, TextFields, TextRun } from '#host/hud/types.ts'
import { MID, rowEnd, slices } from '#pool/ui/css/layers.ts'
import { GMXS, ROUND_FONT, UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { Place } from '#pool/ui/css/texts.ts'
import type { EntryCss } from '../../ui/entry/cssPoolEntry.ts'
import { newMark } from '../../ui/entry/newMark.ts'

/**
 * Cards also place themselves at half this height.
 */
export const STRIP_H = 240
/**
 * The menu subtracts this margin when it centres a card, so both ends of the strip must keep to
 * it.
 */
export const STRIP_MARGIN = 20
/** Measured from the bottom of the page. */
const STRIP_TOP = 300
const WALLET_Y = 366
const SHADE: Color = [0.03, 0.02, 0.015, 0.8]
/** The ends of the strip, where cards fade out that go on beyond the page. `top` counts from the bottom of the page. */
const END = { w: 90, h: 312, top: 336 }

interface MapActions {
  showGroups(): void
  closeGroups(): void
  play(isAR: boolean): void
  addCash(): void
  openVideo(): void
}

export const image = (name: string): DrawableDesc => ({ type: 'image', spl: UIXS, image: name })
/**
 * `pos` is the middle of the icon, unlike `label`, where it is the left end.
 */
export const icon = (pos: Place, w: Size, h: Size, obj: DrawableDesc, id?: string): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w,
  h,
  ...MID,
  obj,
})
/** One bold line that shrinks until it fits; `pos` is the middle of its left end. */
export const label = (
  pos: Place,
  id: string,
  w: Size,
  size: number,
  text: TextFields & { color?: Color } = {},
): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w,
  h: size,
  anchor_v: 1,
  obj: {
    type: 'text',
    font: ROUND_FONT,
    font_size: size,
    style: 'b',
    color: WHITE,
    align_v: 1,
    fit_scale: 1,
    ...text,
  },
})
/**
 * `look` is spread last, so a caller can replace any default, even the sound or the click handler.
 */
export const button = (id: string, onTap: () => void, look: ItemDesc): ItemDesc => ({
  type: 'key',
  id,
  down_scale: 0.95,
  audio_up: 'audio/button4.wav',
  // Other messages than 1 reach the handler too and must not run the action.
  OnClick: msg => msg === 1 && onTap(),
  ...look,
})

/** A sprite, followed by a text. */
export const iconRuns = (sprite: string, size: number, text: string): TextRun[] => [
  { obj: image(sprite), ow: size, oh: size, dw: size, av: 1 },
  { t: ` ${text}`, av: 1 },
]

const fade = { type: 'std', play_mode: 1, ani_time: 10 }

/**
 * Name and mark are filled in by the menu: the chosen campaign's name, and the mark while some
 * unlocked campaign is unopened.
 */
const groupBar = (actions: MapActions) =>
  button('BtnGroup', actions.showGroups, {
    pos: [0, 70],
    w: 'FW-200',
    h: 100,
    anchor_v: 1,
    state_up: slices(UIXS, 'img_groupbar', [32, 0, 32, 0]),
    children: [
      icon([52, 2], 42, 28, image('img_arrow_d')),
      newMark([52, 0], 'HudNewGroup', false),
      label([96, 0], 'TxtGroup', 'FW-130', 44),
    ],
  })

const PLATE = { type: 'box', coner: 30, color: [0.05, 0.035, 0.03, 0.7] } as const
/**
 * The star rate is aligned right and ends at FW-28 (FW-328 plus 300), 16 inside its plate, which
 * ends at FW-12. So a longer text grows towards the middle.
 */
const wallet: ItemDesc = {
  pos: [0, `FH-${WALLET_Y}`],
  w: 'FW',
  children: [
    // Dark plates, so that the two numbers can be read in front of the table.
    icon([120, 0], 216, 60, PLATE),
    icon(['FW-112', 0], 200, 60, PLATE),
    icon([54, 0], 56, 56, image('img64_cash')),
    {
      type: 'icon',
      id: 'HudCash',
      pos: [92, 0],
      w: 240,
      h: 44,
      anchor_v: 1,
      obj: {
        type: 'valtext',
        id: 'ObjCashValue',
        val_min: 0,
        val_max: 999_999,
        font: ROUND_FONT,
        font_size: 36,
        style: 'b',
        align_v: 1,
      },
    },
    label(['FW-328', 0], 'TxtStarRate', 300, 36, { align_h: 2, fit_scale: 0 }),
  ],
}

/**
 * The gap of -20 makes neighbouring items overlap: ordinary cards of 288 follow each other every
 * 268, which is just the width of their keys, so the keys meet without overlapping. Clipping stays
 * off because the hot card is 292 high and stands out 26 above and below the strip of 240.
 */
const strip: ItemDesc = {
  type: 'scrollbox',
  id: 'HudStages',
  pos: [0, `FH-${STRIP_TOP}`],
  w: 'FW',
  h: STRIP_H,
  layout: 1,
  clip: 0,
  top_space: STRIP_MARGIN,
  bottom_space: STRIP_MARGIN,
  gap: -20,
  max_speed: 100,
  audio: 'audio/button4.wav',
  audio_gap: 200,
  audio_vol: 80,
}

/**
 * Covers FH-336 to FH-24, which takes in the hot card with 10 to spare above and below. `rowEnd`
 * gets its measures as parts of the screen, not of the page, hence `menuTop`: with a screen height
 * of 1000, a menu top of 100 and a menu height of 800, the last value is (100 + 800 - 336) / 1000
 * = 0.564. Events are off, so the end does not take taps meant for the cards.
 */
const stripEnd = (isLeft: boolean, { scrW, scrH, menuTop, menuH }: EntryCss): ItemDesc => ({
  type: 'icon',
  id: isLeft ? 'HudEndL' : 'HudEndR',
  pos: [isLeft ? 0 : `FW-${END.w}`, `FH-${END.top}`],
  w: END.w,
  h: END.h,
  display: 0,
  ui_event: 0,
  obj: rowEnd(isLeft, 'snap://dock_video', END.w / scrW, END.h / scrH, (menuTop + menuH - END.top) / scrH),
})

/** Lies across the lower edge of the chosen card, and follows it. */
const playButtons = ({ txt }: EntryCss, actions: MapActions): ItemDesc => ({
  id: 'HudBtnPlay',
  anis: [{ type: 'link' }],
  children: [
    {
      id: 'BoxPlay',
      display: 0,
      anis: [{ ...fade, fade_pos: [0, 20, 0] }],
      children: [
        button('BtnPlay', () => actions.play(false), {
          w: 216,
          h: 98,
          ...MID,
          state_up: image('btn_play_bg'),
          children: [
            label([-86, -17], 'TxtPlay', 120, 36, { text: txt.uiMu.开始, align_h: 1 }),
            label([-86, 18], 'TxtCashNum', 120, 24, { align_h: 1, fit_scale: 0 }),
            icon([62, -3], 34, 41, image('btn_play_icon')),
            newMark([58, -3], 'HudNewPlay', true),
          ],
        }),
        button('BtnPlayAR', () => actions.play(true), {
          pos: [110, 0],
          w: 96,
          h: 72,
          ...MID,
          state_up: slices(UIXS, 'btn_quick_bg', [40, 0, 40, 0]),
          children: [label([-40, -2], 'TxtAR', 80, 32, { text: 'AR', align_h: 1 })],
        }),
      ],
    },
  ],
})

/**
 * Shown in turn with the play button: the menu displays this one while the cash is below the
 * chosen stage's price.
 */
const addCash = ({ txt }: EntryCss, actions: MapActions): ItemDesc => ({
  id: 'HudAddCash',
  pos: ['FW/2', `FH-${WALLET_Y + 150}`],
  display: 0,
  children: [
    button('BtnAddCash', actions.addCash, {
      w: 160,
      h: 160,
      ...MID,
      state_up: { type: 'image', spl: GMXS, image: 'btn_over_video' },
    }),
    label([-200, 100], 'TxtNoCash', 400, 32, { text: txt.资金不足, align_h: 1 }),
  ],
})

/**
 * Clip and still picture fill the same place, and `MiniVideo` displays one of them. The info line
 * starts at -550 and is 700 wide, so its right end meets the frame's right edge at 150.
 */
const miniVideo = (actions: MapActions) =>
  button('HudMiniVideo', actions.openVideo, {
    pos: ['FW-174', 270],
    w: 300,
    h: 168,
    ...MID,
    display: 0,
    children: [
      icon([0, 0], 'FW-8', 'FH-8', { type: 'video', loop: 1 }, 'ObjVideo'),
      icon([0, 0], 'FW-8', 'FH-8', { type: 'image' }, 'ObjMiniPic'),
      icon([0, 0], 'FW', 'FH', image('videobox')),
      icon([0, 0], 64, 64, image('icon_videoplay'), 'IconVideoPlay'),
      label([-550, -110], 'TxtVideoInfo', 700, 28, { align_h: 2 }),
    ],
  })

const groupPanel = ({ txt }: EntryCss, actions: MapActions): ItemDesc => ({
  type: 'key',
  id: 'BoxPickStory',
  w: 'FW',
  h: 'FH',
  display: 0,
  anis: [fade],
  OnClick: msg => msg === 1 && actions.closeGroups(),
  children: [
    { type: 'icon', w: 'FW', h: 'FH', obj: { ...image('img_sidemask_l'), color: SHADE } },
    label([32, 62], 'TxtPickStory', 'FW-64', 36, { text: txt.uiMu.选择模式, color: [0.97, 0.8, 0.5, 1] }),
    {
      type: 'scrollbox',
      id: 'HudGroups',
      pos: [0, 104],
      w: 'FW',
      h: 'FH-104',
      clip: 1,
      // The list covers the panel below its heading, so it needs the same handler for taps that
      // hit no row.
      OnClick: msg => msg === 1 && actions.closeGroups(),
    },
  ],
})

/**
 * The map starts visible and the campaign panel hidden; the menu then fades one in as the other
 * fades out.
 */
export const mapLayout = (css: EntryCss, actions: MapActions): ItemDesc[] => [
  {
    id: 'BoxPickStage',
    w: 'FW',
    h: 'FH',
    anis: [fade],
    children: [
      groupBar(actions),
      miniVideo(actions),
      wallet,
      strip,
      stripEnd(true, css),
      stripEnd(false, css),
      playButtons(css, actions),
      addCash(css, actions),
    ],
  },
  groupPanel(css, actions),
]
