/*
 * Describes the look of a contest room as plain item descriptions: the whole screen, the rows of
 * its top list, and small parts such as `button` and `emblem` that are used elsewhere too. The
 * functions hold no state; what varies comes in as texts, gaps, entry data and callbacks. Texts
 * that depend on a reply start empty, and the room looks their items up by id to fill them, so an
 * id must change in both places together. Strings such as 'FW-160' measure from the right edge,
 * and those with FH from the bottom.
 */
import type { Color, ItemDesc, TextRun } from '#host/hud/types.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { CssLib } from '#pool/ui/css/app_css.ts'
import { flagOf } from '#pool/ui/css/boxes.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { GOLD, IXOUI, ROUND_FONT, SAND, UIXS, WHITE } from '#pool/ui/css/style.ts'
import { portrait, sceneRow, type TextStyle, textBlock, textLine } from '#pool/ui/lists/rowParts.ts'
import type { EntryCss } from '../../ui/entry/cssPoolEntry.ts'

/**
 * `number` picks the pictures, `title` is a key into the texts, and `color` tints that title. A
 * week thus shows icon_dparoom_02.png and the plate img_dpachallenge_bg2_2.
 */
export const PERIODS = {
  day: { number: 1, title: 'DPA每日', color: [1, 0.5, 0.4, 1] },
  week: { number: 2, title: 'DPA每周', color: [0.46, 0.7, 0.76, 1] },
  month: { number: 3, title: 'DPA每月', color: [0.78, 0.6, 1, 1] },
} as const
/**
 * The keys are the row kinds of `RankList`, which gives these heights to its lazy list. The row
 * builders below read the same values, so a row stays as high as the space kept for it.
 */
export const ROW_H = { filled: 115, empty: 80, header: 50 }
/** Left edge of the texts beside the emblem. */
const TEXT_X = 340
const LIST_Y = 510
const BAR_H = 130
const MEDAL_BANDS = ['img_rank_bg1', 'img_rank_bg', 'img_rank_bg2']

interface RoomActions {
  play(): void
  rules(): void
  switchList(): void
  switchPeriod(): void
  close(): void
}

const style = (size: number, color: Color = WHITE, align: 0 | 1 | 2 = 0): TextStyle => ({
  size,
  color,
  align,
  font: ROUND_FONT,
  shrink: true,
})
const picture = (pos: ItemDesc['pos'], size: number, obj: ItemDesc['obj']): ItemDesc => ({
  type: 'icon',
  pos,
  w: size,
  h: size,
  ...MID,
  ui_event: 0,
  obj,
})
const pill = (image: string, cap: number) =>
  ({ type: '3x3', spl: UIXS, image, size3x3: [cap, 0, cap, 0] }) as const
/**
 * `more` is spread last, so a caller's values win over the defaults: BtnClose silences `audio_up`
 * with '' and sounds on `audio_down` instead.
 */
export const button = (
  id: string,
  pos: ItemDesc['pos'],
  [w, h]: number[],
  tap: () => void,
  more: ItemDesc,
): ItemDesc => ({
  type: 'key',
  id,
  pos,
  w,
  h,
  ...MID,
  down_scale: 0.95,
  audio_up: 'audio/button2.wav',
  ...onTap(tap),
  ...more,
})
/** The text of a button of width `w`. */
export const label = (id: string, w: number, text: string, size: number) =>
  textLine(id, [22 - w / 2, 0], w - 44, text, style(size, WHITE, 1))

/** The text of a switch. Both switches have the same font size, so the longer text takes two lines. */
const switchLabel = (id: string) => textBlock(id, [-143, -42], 286, 76, '', style(27, WHITE, 1), 1)

/** A picture within a line of text. */
export const iconRun = (spl: string, image: string, ow: number, oh = ow): TextRun => ({
  obj: { type: 'image', spl, image },
  ow,
  oh,
  av: 1,
})

/** The coloured plate of the play button. */
export const playPlate = (period: number): ItemDesc => ({
  type: 'icon',
  w: 296,
  h: 90,
  ...MID,
  obj: pill(`img_dpachallenge_bg2_${period}`, 45),
})

export function roomLayout({ txt, uiTopGap: top, uiBottomGap }: EntryCss, actions: RoomActions): ItemDesc[] {
  // The text starts at 340 and is FW-364 wide, which leaves 24 units free at the right edge.
  const line = (id: string, y: number, look: TextStyle) =>
    textLine(id, [TEXT_X, top + y], `FW-${TEXT_X + 24}`, '', look)
  // Both buttons sit at half the height of the bottom bar. Their centres are 356 apart and each is
  // 330 wide, so 26 units stay between them.
  const switchButton = (n: number, x: string, tap: () => void) =>
    button(`BtnSwitchRank${n}`, [x, `FH-${uiBottomGap + BAR_H / 2}`], [330, 94], tap, {
      state_up: pill('img_btnRank_bg', 40),
      children: [switchLabel(`TxtBtnSwitchRank${n}`)],
    })
  // HudToken and HudPlate are empty holders, which the room fills with the emblem and the plate of
  // its period on entry. BoxRank begins at `top + LIST_Y`, and its height also takes off the bar
  // and the bottom gap, so the list ends where the bar with the two switches begins.
  return [
    { type: 'icon', w: 'FW', h: 'FH', obj: { type: 'box', color: [0.03, 0.02, 0.015, 0.72] } },
    { id: 'HudToken', pos: [180, top + 250] },
    line('TxtTitle', 140, style(60)),
    line('TxtRank', 212, style(28, SAND)),
    line('TxtTicket', 258, style(28)),
    button('BtnPlay', [TEXT_X + 148, top + 346], [296, 90], actions.play, {
      children: [
        { id: 'HudPlate' },
        { type: 'icon', id: 'HudRim', w: 296, h: 90, ...MID, obj: pill('img_dpachallenge_bg1', 45) },
        label('TxtPlay', 296, txt.DPAGame.挑战, 44),
      ],
    }),
    textLine('TxtTime', [32, top + 460], 'FW-340', '', style(26, GOLD)),
    button('BtnContest', ['FW-160', top + 460], [280, 80], actions.rules, {
      children: [textLine('TxtBtnContest', [-140, 0], 270, '', style(26, WHITE, 2))],
    }),
    {
      type: 'scrollbox',
      id: 'BoxRank',
      pos: [0, top + LIST_Y],
      w: 'FW',
      h: `FH-${top + LIST_Y + BAR_H + uiBottomGap}`,
      clip: 1,
    },
    switchButton(1, 'FW/2-178', actions.switchList),
    switchButton(2, 'FW/2+178', actions.switchPeriod),
    button('BtnClose', [60, top + 60], [100, 100], actions.close, {
      audio_up: '',
      audio_down: 'audio/button4.wav',
      state_up: { type: 'image', spl: IXOUI, image: 'icon_100_back' },
    }),
  ]
}

export const emblem = (period: number) =>
  picture([0, 0], 256, { type: 'image', tex_url: `images/stages/icon_dparoom_0${period}.png` })

/**
 * The number is centred in a column from 10 to 94, just short of the portrait button, which starts
 * at 98.
 */
const rankNumber = (rank: number, h: number, color: Color) =>
  textLine('TxtPlace', [10, h / 2], 84, String(rank), style(44, color, 1))

interface RankedPlayer {
  rank: number
  score: number
  loc: string
  user: dataUserInfo
  /** The player at this device. */
  isOwn: boolean
}

export function boxDPARank(
  appCss: CssLib,
  css: EntryCss,
  { rank, score, loc, user, isOwn }: RankedPlayer,
  actions: { user(): void; view(): void },
): ItemDesc {
  const h = ROW_H.filled
  // Rank 1 reads index 0 and rank 3 index 2; from rank 4 on this is undefined and the row gets no
  // band.
  const band = MEDAL_BANDS[rank - 1]
  // `RankList.show` finds this item by its id and delays its first animation, so the fade must
  // stay first in `anis`.
  const medal: ItemDesc = {
    type: 'icon',
    id: 'HudBG',
    w: 'FW',
    h: h - 3,
    ui_event: 0,
    obj: { type: 'image', spl: UIXS, image: band },
    anis: [{ type: 'std', play_mode: 1, ani_time: 20, fade_pos: [-240, 0], fade_alpha: 0 }],
  }
  const name = { size: 32, font: ROUND_FONT, color: isOwn ? GOLD : WHITE }
  // The columns must not run into each other on a narrow screen: the name ends at FW-316, the
  // score fills FW-310 to FW-194, and the view button starts at FW-178. The flag, 166 to 198
  // across, overlaps the lower right corner of the portrait.
  return sceneRow(h, [
    ...(band ? [medal] : []),
    rankNumber(rank, h, WHITE),
    button('UserPic', [146, h / 2], [96, 96], actions.user, {
      children: [portrait(appCss, [0, 0], 86, user)],
    }),
    picture([182, h / 2 + 30], 32, { type: 'image', tex_url: flagOf(loc) }),
    textLine('UserName', [214, h / 2], 'FW-530', user.userName, name),
    textLine('TxtScore', ['FW-310', h / 2], 116, css.txt.RankStore(rank, score), style(40, GOLD, 2)),
    button('BtnView', ['FW-98', h / 2], [160, 69], actions.view, {
      state_up: pill('img_dpaview_bg', 34),
      children: [label('TxtView', 160, css.txt.DPAGame.观看, 30)],
    }),
  ])
}

/**
 * Number, picture and text use the same x positions as in `boxDPARank` (10, 146 and 214), so the
 * columns line up although this row is lower.
 */
export function boxDPARankEmpty({ txt }: EntryCss, rank: number): ItemDesc {
  const h = ROW_H.empty
  return sceneRow(h, [
    rankNumber(rank, h, SAND),
    picture([146, h / 2], 62, { type: 'image', spl: UIXS, image: 'icon100_user', color: [1, 1, 1, 0.5] }),
    textLine('UserName', [214, h / 2], 300, txt.RankNoStore(rank), style(28, SAND)),
  ])
}

export const lastContestHeader = ({ txt }: EntryCss): ItemDesc => ({
  type: 'icon',
  w: 'FW',
  h: ROW_H.header,
  obj: { type: 'box', color: [0, 0, 0, 0.5] },
  children: [textLine('TxtHeader', [20, ROW_H.header / 2], 'FW-40', txt.DPA上一场排名, style(26, SAND, 1))],
})
