/*
 * Describes the result page as a tree of items, and gives other code the means to place and reach
 * its parts. overLayout builds the tree and ties the buttons and stars to the given actions. Once
 * the tree has become a real item, findOver looks its parts up by id and hangs them on the root as
 * an OverBox. The title, stars, badges, line and buttons have no position in the tree; resultRows
 * works out a height for each. The ids are the link between layout and lookup, so a change to one
 * has to be made in both places.
 */
import type { Animation, Item, ItemDesc, ScrollBox, TextRun } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { GMXS, PZGM, ROUND_FONT, UIXS, WHITE } from '#pool/ui/css/style.ts'
import { VIGNETTE } from '#pool/ui/css/veil.ts'
import { fade, roundButton } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { light, objOverStar, type Star } from './star.ts'

/**
 * The functions are read once, while the layout is built, and are handed on without their object.
 * They must therefore not depend on `this`, and replacing one later does not affect a page that is
 * already built.
 */
interface OverActions {
  home(): void
  retry(): void
  next(): void
  /** Lets the player earn the cash that he needs for the next stage. */
  addCash(): void
  freeCash(): void
  undo(): void
  /**
   * Shared by all three stars, so it is not told which one was tapped.
   */
  starInfo(): void
}

/**
 * One object serves every text line that shows the icon, so it must not be changed in place.
 */
const CASH = { type: 'image', spl: UIXS, image: 'img64_cash' } as const
const RED = [1, 0.35, 0.25, 1]
export const GOLD = [1, 0.83, 0.42, 1]
/** Style of the large score in a result. */
export const SCORE = { type: 'text', shader: 'shader://FontGold' } as const

/** The icon for cash, as a part of a text line. */
export const cashRun = (size: number): TextRun => ({ obj: CASH, ow: size, oh: size, av: 1 })
/** The price of a stage, which is followed by the player's cash. */
export const priceRuns = (cost: number, missing: unknown): TextRun[] => [
  cashRun(64),
  { t: ` ${cost} / `, font: ROUND_FONT, font_size: 30, color: missing ? RED : WHITE, av: 1 },
]
/**
 * Takes the same flag as priceRuns, so that the price and the player's cash change colour
 * together.
 */
export const cashColor = (missing: unknown) => (missing ? RED : WHITE)

/**
 * A centred line of text whose box is as high as its font. `more` replaces outer values, but its
 * `obj` is merged with the defaults, which is why `obj` comes after the spread. HudScore, for
 * example, passes only SCORE as `obj` and still keeps its font size of 92.
 */
export const text = (id: string, size: number, more: ItemDesc = {}): ItemDesc => ({
  type: 'icon',
  id,
  w: 'FW',
  h: size,
  ...MID,
  ...more,
  obj: {
    type: 'text',
    color: WHITE,
    font: ROUND_FONT,
    font_size: size,
    align_h: 1,
    align_v: 1,
    fit_scale: 1,
    ...more.obj,
  } as ItemDesc['obj'],
})

/** The hidden root item of a result. It covers the finished game, and takes all touches. */
export const RESULT_BOX: ItemDesc = { w: 'FW', h: 'FH', display: 0, OnClick() {}, anis: [fade(10, 0, 0)] }

/** Height of two rows of badges. */
export const BADGES_H = 240
/** Positions of a result's parts from top to bottom. Missing parts leave no gap. */
export function resultRows(
  { scrH, uiTopGap, uiBottomGap }: GameCss,
  { hasBadges = true, hasScore = true }: { hasBadges?: boolean; hasScore?: boolean } = {},
) {
  // Turns a share of the free height between the two gaps into a y position. With scrH = 1280 and
  // gaps of 40 each, 1200 are free, and at(0.5) is 40 + 600 = 640.
  const at = (share: number) => uiTopGap + share * (scrH - uiTopGap - uiBottomGap)
  const badges = at(0.5)
  // Without badges `hasScore` has no effect. The value for badges is still returned, so that
  // callers get the same fields in each case.
  if (!hasBadges) return { title: at(0.19), stars: at(0.44), badges, line: at(0.64), keys: at(0.75) }
  // Without a score, the title and the stars move down a little to use its room.
  const [title, stars] = hasScore ? [0.125, 0.375] : [0.16, 0.415]
  // Keeps the line below both rows of badges on low screens. With 1200 free and a top gap of 40,
  // at(0.69) is 868, but the badges end at 640 + 240 = 880, so 880 is taken. From about 1263 free,
  // the share alone is enough.
  const line = Math.max(at(0.69), badges + BADGES_H)
  return { title: at(title), stars: at(stars), badges, line, keys: at(0.8) }
}

export function overLayout(css: GameCss, actions: OverActions, random: () => number): ItemDesc {
  // The stars are listed left, right, middle, and the map below numbers them 1, 3, 2 to match. Ids
  // thus run from left to right although the middle star comes last. The map also moves y to count
  // from the upper edge of the star box, and adds the tilt and scale by index, so all these lists
  // must keep the same order.
  const star = (x: number, y: number, flareAng: number, reach: number, dots: number) =>
    objOverStar([x, y], { flareAng, reach, dots, random, tapped: actions.starInfo })
  // The spread makes a new root, so adding children leaves RESULT_BOX as it is for other results.
  return {
    ...RESULT_BOX,
    children: [
      {
        type: 'icon',
        id: 'HudBG',
        w: 'FW',
        h: 'FH',
        ui_event: 0,
        obj: { type: 'box' },
        anis: [fade(10, 0, 0)],
      },
      VIGNETTE,
      light('fx_over_01', 1100, 900, [1, 0.5, 0.14, 0.34], {
        id: 'ImgWarmth',
        display: 0,
        anis: [fade(20, 0, 0, 0.7)],
      }),
      {
        type: 'icon',
        id: 'ImgGlow',
        pos: ['FW/2', 0],
        w: 500,
        h: 500,
        ...MID,
        ui_event: 0,
        blend_mode: 1,
        obj: { type: 'image', spl: PZGM, image: 'img_glow', color: [1, 0.86, 0.5, 1], blend_mode: 1 },
        anis: [fade(20, 0, 0, 0.5), { type: 'tmfx', id: 'AdRot', mode: 'rotate' }],
      },
      {
        type: 'icon',
        id: 'BoxStage',
        w: 'FW*7/10',
        h: 96,
        ...MID,
        obj: { type: '3x3', spl: GMXS, image: 'box_over_stage', size3x3: [46, 46, 46, 46] },
        children: [text('TxtStage', css.txtSize.huge, { w: 'FW-80' })],
      },
      {
        id: 'HudStarBox',
        w: 'FW',
        h: 'FH/4',
        ...MID,
        children: [
          // The middle star is in front of the others.
          ...[star(-220, 50, 0.55, 1.2, 25), star(220, 50, 2.7, 1.2, 25), star(0, 0, 1.6, 0.7, 10)].map(
            ({ pos = [0, 0], ...one }, i) => ({
              ...one,
              id: `HudStar${[1, 3, 2][i]}`,
              pos: [pos[0], `-FH/2+${pos[1]}`],
              rot: [-0.14, 0.14, 0][i],
              scale: i === 2 ? 1.12 : 0.94,
            }),
          ),
          {
            type: 'icon',
            id: 'ImgCup',
            pos: [0, -110],
            w: 340,
            h: 340,
            ...MID,
            ui_event: 0,
            obj: { type: 'image', spl: GMXS, image: 'img_over_cup' },
            anis: [fade(20, 0, 0, 0.5)],
          },
          clipped('BoxScore', 25, 100, {
            ...text('HudScore', 92, { obj: SCORE }),
            anis: [fade(10, 0, 100, 1, 1)],
          }),
          clipped('BoxHiScore', 92, 40, {
            ...text('HudHiScore', 30),
            anis: [fade(10, 0, -40, 1, 1)],
          }),
          summaryLayout(),
        ],
      },
      { type: 'scrollbox', id: 'HudBages', w: 'FW', h: BADGES_H },
      {
        type: 'icon',
        id: 'HudLine',
        w: 'FW*6/10',
        h: 36,
        ...MID,
        ui_event: 0,
        blend_mode: 1,
        obj: { type: 'image', spl: GMXS, image: 'fx_over_05', blend_mode: 1 },
        anis: [fade(10, 0, 0, 0.7)],
      },
      buttonsLayout(css, actions),
    ],
  }
}

/** A line of text that slides into a window of the same height. */
export const clipped = (id: string, y: number, h: number, line: ItemDesc): ItemDesc => ({
  id,
  pos: [0, y],
  w: 'FW',
  h,
  ...MID,
  clip: 1,
  ui_event: 0,
  children: [line],
})

/** An empty box, which some modes fill with a summary of their own. */
function summaryLayout(): ItemDesc {
  // Centred at 112 with a height of 160, the box reaches from 32 to 192 and overlaps the windows
  // of both score lines. It starts hidden.
  return {
    id: 'BoxDefeat',
    pos: [0, 112],
    w: 'FW/2',
    h: 160,
    ...MID,
    display: 0,
    ui_event: 0,
    anis: [fade(10, 0, 0, 1, 1)],
  }
}

/**
 * BtnNext, BtnVideo and BtnUndoBig have no position of their own and lie on the same spot, so only
 * one of them should be shown at a time. CashGate swaps the first two when it unlocks the stage.
 */
function buttonsLayout(css: GameCss, actions: OverActions): ItemDesc {
  const { txtSize } = css
  // Each button starts hidden. Values written after the spread of a result win, which is how
  // BtnFreeCash becomes 230 wide but stays 74 high.
  const button = (id: string, image: string, size: number, far: ItemDesc['anis'], tapped: () => void) =>
    roundButton(id, image, tapped, {
      w: size,
      h: size,
      display: 0,
      audio_down: '',
      audio_up: 'audio/button2.wav',
      anis: far,
    })
  // In HudCashValue the price takes x from 0 to 175 and the player's cash from 175 to 411, within
  // a width of 420.
  return {
    id: 'BtnBox',
    w: 'FW',
    ...MID,
    children: [
      { ...button('BtnHome', 'btn_over_home', 100, [fade(10, -20, 0)], actions.home), pos: [-220, 0] },
      { ...button('BtnReset', 'btn_over_reset', 100, [fade(10, 20, 0)], actions.retry), pos: [220, 0] },
      button('BtnNext', 'btn_over_next', 160, [fade(10, 0, 0, 0.8)], actions.next),
      button('BtnVideo', 'btn_over_video', 160, [fade(10, 0, 0, 0.8)], actions.addCash),
      {
        ...button('BtnUndoBig', 'btn_undo2', 160, [fade(10, 20, 0)], actions.undo),
        children: [text('TxtUndo', txtSize.large, { pos: [0, 100], w: 160 })],
      },
      {
        ...button('BtnFreeCash', 'btn_over_freecash', 74, [fade(10, 20, 0)], actions.freeCash),
        pos: [0, 160],
        w: 230,
        children: [
          text('TxtFreeCash', 24, { pos: [0, -14], w: 200 }),
          {
            type: 'icon',
            id: 'TxtFreeCash2',
            pos: [0, 13],
            w: 200,
            h: 24,
            ...MID,
            obj: { type: 'text', font: ROUND_FONT, font_size: 22, align_h: 1, align_v: 1 },
          },
        ],
      },
      {
        id: 'HudCashValue',
        pos: [-140, 80],
        w: 420,
        h: 64,
        display: 0,
        ui_event: 0,
        anis: [fade(10, 0, 20)],
        children: [
          {
            type: 'icon',
            id: 'ObjCashIcon',
            w: 175,
            h: 64,
            obj: { type: 'text', font: ROUND_FONT, align_h: 2, align_v: 1 },
          },
          {
            type: 'icon',
            pos: [175, 32],
            w: 236,
            h: txtSize.large,
            anchor_v: 1,
            clip: 1,
            obj: {
              type: 'valtext',
              id: 'ObjCashValueTxt',
              font: ROUND_FONT,
              font_size: txtSize.large,
              value: 50,
              channel: 0,
              val_min: 0,
              val_max: 999_999,
              show_mode: 2,
              val_mode: 3,
              val_speed: 0.5,
              val_factor: 0.3,
              scroll_factor: 0.6,
              int_num: 1,
              align_v: 1,
            },
          },
        ],
      },
    ],
  }
}

/** The items of the result page. */
export type OverBox = ReturnType<typeof findOver>
/**
 * Needs the finished item tree, not its description. The fields are added to `root` itself, so the
 * result is the same item and can still be shown or hidden as a whole.
 */
export function findOver(root: Item) {
  // The type argument is only a promise to the compiler; nothing checks at run time that the item
  // is a Star or a ScrollBox.
  const item = <T extends Item = Item>(id: string) => root.requireItem<T>(id)
  // HudScore and HudHiScore are each reachable under two names that stand for the same item.
  // ObjCashValueTxt is fetched with requireObj, because its id belongs to the drawn object and not
  // to the item around it.
  return Object.assign(root, {
    hudBG: item('HudBG'),
    imgWarmth: item('ImgWarmth'),
    imgGlow: item('ImgGlow'),
    imgCup: item('ImgCup'),
    boxStage: item('BoxStage'),
    txtStage: item('TxtStage'),
    hudStarBox: item('HudStarBox'),
    stars: [item<Star>('HudStar1'), item<Star>('HudStar2'), item<Star>('HudStar3')] as const,
    hudScore: item('HudScore'),
    txtScore: item('HudScore'),
    hudHiScore: item('HudHiScore'),
    txtHiScore: item('HudHiScore'),
    boxDefeat: item('BoxDefeat'),
    hudBages: item<ScrollBox>('HudBages'),
    hudLine: item('HudLine'),
    btnBox: item('BtnBox'),
    btnHome: item('BtnHome'),
    btnReset: item('BtnReset'),
    btnNext: item('BtnNext'),
    btnVideo: item('BtnVideo'),
    btnUndoBig: item('BtnUndoBig'),
    txtUndo: item('TxtUndo'),
    btnFreeCash: item('BtnFreeCash'),
    txtFreeCash: item('TxtFreeCash'),
    hudCashValue: item('HudCashValue'),
    objCashIcon: item('ObjCashIcon'),
    objCashValueTxt: root.requireObj('ObjCashValueTxt'),
  })
}
/**
 * Depends on the order in `anis`: ImgGlow lists its fade first and the rotation second, at index
 * 1. Putting another animation between them would make this return the wrong one.
 */
export const rotationOf = (item: Item): Animation => item.requireAni(1)
