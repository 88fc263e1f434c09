/*
 * Describes everything that a match draws over its table, as nested plain data. The main function
 * takes the styles and a set of callbacks, and puts the pieces into one list whose order decides
 * what covers what. The windows start hidden with `display: 0`, and other code fades them in when
 * they are needed. Sizes are numbers or text formulas, in which FW and FH are the width and height
 * of the enclosing box. Taps leave through the callbacks, so no state of the game is kept here.
 */
import type { Color, DrawableDesc, ItemDesc, Size } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { PZGM, WHITE } from '#pool/ui/css/style.ts'
import { fade } from '../aim/buttons.ts'
import type { GameCss } from '../css/cssPoolGame.ts'
import { type TopActions, topLayout } from './topLayout.ts'

/**
 * What the controls call when they are tapped. The top bar's actions are included, so one object
 * serves the whole HUD. The members declared here, apart from `say`, are handed on as bare
 * functions and must therefore work without `this`.
 */
export interface MatchActions extends TopActions {
  startReplay(): void
  leave(): void
  hideChat(): void
  say(line: number): void
  hideMenu(): void
  otherRounds(): void
  surrender(): void
  share(): void
  hideRounds(): void
}

/**
 * Fills the enclosing box. Since both values are formulas, the same constant serves for the full
 * screen and for the background of a 600 by 300 window.
 */
const PAGE = { w: 'FW', h: 'FH' } as const
/** Height of the list of rounds without its rows, and the space between two rows. */
export const ROUNDS_FRAME = 130
/**
 * The 130 of the frame is 90 above the list, where the title stands, and 40 below it. This gap
 * goes to the list itself, so a height computed from the constant matches the rows on the screen.
 */
export const ROUND_GAP = 12
/**
 * The windows share this one object, so it must not be changed through any single item.
 */
export const PANEL: DrawableDesc = { type: '3x3', spl: PZGM, image: 'box_dlg', size3x3: [32, 32, 32, 32] }
/** A background for a box whose position is its middle. */
const PANEL_ITEM: ItemDesc = { type: 'icon', ...PAGE, ...MID, obj: PANEL }
/** Texture coordinates for a rendered view, whose rows go from bottom to top. */
export const UPRIGHT = { tex_u: 0, tex_v: 1, tex_uw: 1, tex_vh: -1 } as const
/**
 * Gives an item a tap handler, to be spread into its description. Only message 1 runs the action;
 * other click messages are dropped.
 */
const click = (tapped: () => void) => ({
  OnClick: (msg: number) => {
    if (msg === 1) tapped()
  },
})

/** A picture of the menus' table, which is shown while a game's screen opens or closes. */
export const MENU_SNAPSHOT: ItemDesc = {
  type: 'icon',
  id: 'BGBox',
  ...PAGE,
  display: 0,
  obj: { type: 'image', tex_url: 'snap://dock_video', ...UPRIGHT },
  anis: [fade(20, 0, 0)],
}

/** The HUD of a match. Later items are in front of earlier ones, and the states add theirs at the end. */
export function matchLayout(css: GameCss, actions: MatchActions): ItemDesc {
  // The gaps keep controls away from the upper and lower screen edges. With a top gap of 40 the
  // camera view starts at 60 and the chat window at 160; with a bottom gap of 30 the start button
  // is at FH-230.
  const { scrW, uiBottomGap: gap, uiTopGap, txt } = css
  return {
    id: 'UIBox',
    ...PAGE,
    ui_event: 1,
    children: [
      MENU_SNAPSHOT,
      topLayout(css, actions),
      replayLayout(css),
      offlineLayout(css),
      waitLayout(css),
      cameraLayout('CamBox', 'CamImg', ['FW/2', 20 + uiTopGap], 'FW/2', 'FW/3'),
      infoLayout(css),
      {
        css: css.btnMenu(['FW/2', `FH-${200 + gap}`], 'BtnStartRP', 'start', txt.gameInfo.开始播放),
        display: 0,
        ...click(actions.startReplay),
      },
      {
        id: 'ChatBG',
        ...PAGE,
        display: 0,
        anis: [{ ...fade(10, -500, 0, 1, 1), pos_mode: 0 }],
        ...click(actions.hideChat),
        children: [
          {
            type: 'icon',
            id: 'ChatFrm',
            pos: [20, 120 + uiTopGap],
            w: 500,
            h: 500,
            ui_event: 1,
            obj: PANEL,
            children: [
              {
                type: 'listbox',
                id: 'ChatList',
                pos: [35, 35],
                w: 430,
                h: 'FH-70',
                line_h: 60,
                OnItemClick: line => actions.say(line),
                gap: 12,
              },
            ],
          },
        ],
      },
      menuLayout(css, actions, [scrW - 100, 90 + uiTopGap]),
      {
        id: 'RndListBG',
        pos: ['FW/2', 'FH/2'],
        ...PAGE,
        ...MID,
        display: 0,
        anis: [fade(20, 0, 0, 0.8)],
        ...click(actions.hideRounds),
        children: [
          {
            type: 'icon',
            id: 'RndPanel',
            w: 690,
            h: 'FH*3/4',
            ...MID,
            ui_event: 1,
            obj: PANEL,
            children: [
              {
                css: css.txtLarge(
                  ['-FW/2+40', '-FH/2+30'],
                  'ListInfo',
                  txt.选择回合,
                  'FW-80',
                  1,
                  WHITE,
                  0,
                  0,
                ),
                fit_scale: 1,
              },
              {
                type: 'scrollbox',
                id: 'RndList',
                pos: ['-FW/2+30', '-FH/2+90'],
                w: 'FW-60',
                h: `FH-${ROUNDS_FRAME}`,
                gap: ROUND_GAP,
              },
            ],
          },
        ],
      },
      videoLayout(css),
      masterLayout(),
    ],
  }
}

/** The buttons for going through a replay step by step. No screen shows them yet. */
function replayLayout(css: GameCss): ItemDesc {
  const { txt, uiBottomGap } = css
  // The index gives both the place and the id: 160 * (i - 1) puts the three buttons at -160, 0 and
  // 160 around the middle, as BtnStep0 to BtnStep2.
  const steps = [txt.上一回合, txt.下一回合, txt.最新回合]
  return {
    type: 'icon',
    id: 'ReplayBox',
    pos: ['FW/2', `FH-${80 + uiBottomGap}`],
    w: 'FW-40',
    h: 120,
    ...MID,
    display: 0,
    obj: { type: 'box', color: [0, 0, 0, 0.5], coner: 12, edge_w: 3, edge_color: [0.8, 0.8, 0.8, 1] },
    children: [
      css.txtBig([0, -40], 'TxtReplay', txt.回放中, 'FW', 1, 1, WHITE, 1, 1),
      ...steps.map((step, i) => css.stdBtn([160 * (i - 1), 15], `BtnStep${i}`, 150, step, null, WHITE)),
    ],
  }
}

/** The notice that the opponent is offline while it is his turn. */
function offlineLayout({ txt, txtSize, uiBottomGap }: GameCss): ItemDesc {
  // Positions inside a box placed by its middle count from that middle, so the text has to go back
  // by half the size first. It starts 30 from the left and 25 from the top, and its width of FW-60
  // leaves 30 on the right as well.
  return {
    id: 'OfflineInfoBox',
    pos: ['FW/2', `FH-${200 + uiBottomGap}`],
    w: 'FW-50',
    h: 200,
    ...MID,
    display: 0,
    children: [PANEL_ITEM, text(['-FW/2+30', '-FH/2+25'], 'FW-60', 140, txt.离线Info, txtSize.mid)],
  }
}

/** The notice while the match waits until both devices have the same table. */
function waitLayout({ txt, txtSize, txtFont }: GameCss): ItemDesc {
  // The title's middle is at -100, which is 50 below the upper edge of the 300 high box. The
  // explanation runs from -260 to 260, so it stays centred in the width of 600; change its
  // position and width together.
  return {
    id: 'WaitBox',
    pos: ['FW/2', 'FH/2'],
    w: 600,
    h: 300,
    ...MID,
    display: 0,
    children: [
      PANEL_ITEM,
      {
        type: 'icon',
        id: 'InfoText',
        pos: [0, -100],
        w: 'FW-60',
        h: txtSize.large,
        ...MID,
        obj: {
          type: 'text',
          text: txt.等待同步,
          font: txtFont.large,
          font_size: txtSize.large,
          align_h: 1,
          align_v: 1,
          fit_scale: 1,
        },
      },
      { id: 'WaitInfo', ...text([-260, -60], 520, 150, txt.等同步Info, txtSize.mid) },
    ],
  }
}
/**
 * A wrapped white text whose position is its upper left corner. It sets no id, so a caller may put
 * one before the spread without losing it. The functions above can use this constant because they
 * run only after the module has loaded.
 */
const text = (pos: readonly Size[], w: Size, h: Size, words: string, font_size: number): ItemDesc => ({
  type: 'icon',
  pos,
  w,
  h,
  obj: { type: 'text', text: words, font_size, wrap: 1, l_space: 4, color: WHITE },
})

/**
 * The frame takes the size of the view that holds it. It has the same horizontal anchor as the
 * view, whose local x of 0 is in the middle; without it the frame would be shifted sideways.
 */
const CAMERA_RIM: ItemDesc = {
  type: 'icon',
  ...PAGE,
  anchor_h: 1,
  ui_event: 0,
  obj: { type: 'image', spl: PZGM, image: 'img_camview_rim' },
}
/** A view of the table with a brass frame. `pos` is the middle of its upper edge. */
export const cameraLayout = (id: string, img: string, pos: readonly Size[], w: Size, h: Size): ItemDesc => ({
  type: 'icon',
  id,
  pos,
  w,
  h,
  anchor_h: 1,
  display: 0,
  ui_event: 0,
  obj: { type: 'mskimg', id: img, msk_spl: PZGM, msk_image: 'img_camview', ...UPRIGHT },
  anis: [fade(10, 0, 0)],
  children: [CAMERA_RIM],
})

/** The window for short notices. They slide into it from below. */
export function infoLayout({ txtSize, uiBottomGap }: GameCss): ItemDesc {
  // The notice starts at y 300, exactly below the visible 300 of the clipped window, so it stays
  // unseen until "AdMove" moves it up. Its height is that of the text plus 70, which is the margin
  // of 35 above and below: a text of 60 gives 130. The limit of 300 keeps it from outgrowing the
  // window.
  return {
    id: 'InfoFrm',
    pos: ['(FW-500)/2', `FH-${550 + uiBottomGap}`],
    w: 500,
    h: 300,
    clip: 1,
    display: 0,
    ui_event: 0,
    children: [
      {
        type: 'autosize',
        id: 'InfoBox',
        pos: [0, 300],
        w: 500,
        auto_h: 1,
        auto_obj: 'InfoMemo',
        auto_dh: 70,
        min_h: 100,
        max_h: 300,
        obj: PANEL,
        anis: [{ type: 'std', id: 'AdMove' }],
        children: [
          {
            type: 'autosize',
            id: 'InfoMemo',
            pos: [25, 35],
            w: 450,
            auto_h: 1,
            obj: { type: 'text', id: 'InfoTxt', font_size: txtSize.mid, color: WHITE, wrap: 1, align_h: 1 },
          },
        ],
      },
    ],
  }
}

/**
 * `from` is the point on the screen where the fade of the menu begins, near the upper right
 * corner.
 */
function menuLayout(css: GameCss, actions: MatchActions, from: readonly number[]): ItemDesc {
  const { gameInfo } = css.txt
  // `down` is the distance from the line at two fifths of the height, which the panel uses too.
  const button = (id: string, icon: string, words: string, down: number, tapped: () => void): ItemDesc => ({
    css: css.btnMenu(['FW/2', `FH*2/5+${down}`], id, icon, words),
    ...click(tapped),
  })
  // The buttons are 128 apart, from -128 to 256, so their common middle is 64, where the panel has
  // its own. The panel reaches from -216 to 344, which leaves 88 beyond the middle of the first
  // and last button. Another button needs a new middle and height for the panel.
  return {
    id: 'MenuBG',
    ...PAGE,
    display: 0,
    anis: [{ ...fade(30, 0, 0, 0.1, 1), pos_mode: 0, fade_pos: from }],
    ...click(actions.hideMenu),
    children: [
      { type: 'icon', pos: ['FW/2', 'FH*2/5+64'], w: 480, h: 560, ...MID, ui_event: 0, obj: PANEL },
      button('BtnMenuRound', 'rounds', gameInfo.其他回合, -128, actions.otherRounds),
      button('BtnMenuGG', 'gg', gameInfo.主动投降, 0, actions.surrender),
      button('BtnMenuExit', 'exit', gameInfo.暂时退出, 128, actions.leave),
      button('BtnMenuShare', 'share', gameInfo.分享游戏, 256, actions.share),
    ],
  }
}

/** The overlay while a round is recorded as a video. The video shows what is in "VcrBox". */
function videoLayout(css: GameCss): ItemDesc {
  const { txt } = css
  // The panel runs from -230 to 230, so it is centred sideways, and the recorded area has 70 on
  // either side: 70 + 320 + 70 = 460. The title is outside that area and does not get into the
  // video. The camera view is 280 by 560 / 3, which keeps the ratio of 3 to 2 that the other views
  // have.
  return {
    id: 'VcrBG',
    pos: ['FW/2', 'FH/2'],
    ...PAGE,
    ...MID,
    display: 0,
    anis: [fade(20, 0, 0, 0.8)],
    // Blocks touches of what is behind.
    OnClick() {},
    children: [
      {
        type: 'icon',
        pos: [-230, -350],
        w: 460,
        h: 620,
        obj: PANEL,
        children: [
          css.txtLarge([40, 30], 'VcrInfo', txt.录制ing, 380, 1, WHITE, 0, 0),
          {
            type: 'r2tex',
            id: 'VcrBox',
            pos: [70, 86],
            w: 320,
            h: 480,
            use_r2tex: 1,
            use_depth: 1,
            clear_color: [0, 0, 0, 0],
            children: [
              css.boxUserPic([5, 5], 'UserPic', 48),
              css.txtSmall([0, 448], 'AppName', txt.翠柠台球, 320, 1, WHITE, 0, 0),
              cameraLayout('VcrCamBox', 'VcrCamImg', ['FW/2', 30], 280, 560 / 3),
            ],
          },
        ],
      },
    ],
  }
}

/** The master view in AR, from behind the object ball. Two strips show that it can be dragged to the left and right. */
export function masterLayout(): ItemDesc {
  // Places along a strip, from its outer end to just past the middle. Each is paired by index with
  // an opacity below, so both lists need the same length. The strip fades in from 0 at 260, is
  // full from 180 to 80, and is gone again at -80.
  const ways = [260, 180, 80, 0, -80]
  const alphas = [0, 255, 255, 64, 0]
  const color: Color = [1, 1, 1, 0.3]
  // `side` mirrors the strip: the first point is at 260 for 1 and at -260 for -1. It lies 10 below
  // the lower edge of the view.
  const strip = (side: 1 | -1): ItemDesc => ({
    type: 'icon',
    id: 'HudDragTip',
    pos: [0, 'FH+10'],
    blend_mode: 1,
    ui_event: 0,
    obj: {
      type: 'path',
      tex_url: 'ixo/Pool/images/path_btn.png',
      points: ways.map((x, i) => [side * x, 0, 0, alphas[i]]),
      line_w: 80,
      len_factor: 0.012,
      u_speed: 0.01,
      color,
    },
    anis: [{ type: 'flash', color: [1, 1, 1, 0.1], speed: 1, play: 1 }],
  })
  // The new `children` replace those of the camera view, so the rim has to be listed again. The
  // upper edge is FW/2 above FH-600 and the height is FW/2, so the lower edge is always at FH-600.
  // On a page of 720 by 1280, the view reaches from 320 to 680.
  return {
    ...cameraLayout('BoxMasterCam', 'ImgMasterCam', ['FW/2', 'FH-600-FW/2'], 'FW*3/4', 'FW/2'),
    children: [CAMERA_RIM, strip(1), strip(-1)],
  }
}
