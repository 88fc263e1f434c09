/*
 * Builds the descriptions of a player card's parts: the head with picture and album, the profile
 * and game panels, the thumbnails and the bar of actions. Nothing here keeps state or loads data.
 * Most values start as "--" or as a hidden list, and the screen fills them later by id, so the ids
 * are a contract with it. Taps are passed in as callbacks.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { dataUserInfo } from '#pool/data/users/dataUserInfo.ts'
import type { CssLib } from '../../css/app_css.ts'
import { centredButton, MID, onTap, smart } from '../../css/layers.ts'
import { GOLD, UI } from '../../css/style.ts'
import { LABEL_ROW_H, labelGroup, labelRow, VALUE_X, valueText } from '../../lists/labelRows.ts'
import { genderSign, NAME, NOTE, portrait, textLine } from '../../lists/rowParts.ts'

const HEAD_H = 250
const THUMB = 80
const BAR_H = 140
const SYSTEM_COLOR = [0.5, 1, 1, 1]

/** A horizontal list in place of a row's value. The text "<id>None" is shown while the list is empty. */
const strip = (id: string, tap?: () => void): ItemDesc[] => [
  valueText(`${id}None`, '--'),
  {
    type: 'scrollbox',
    id,
    layout: 1,
    gap: 8,
    pos: [VALUE_X, (LABEL_ROW_H - THUMB) / 2],
    w: `FW-${VALUE_X + 80}`,
    h: THUMB,
    display: 0,
    ...(tap && onTap(tap)),
  },
]

/**
 * The item "Who" is left empty here; the screen fills it with whoTexts and can redo it without
 * rebuilding the picture. The album callback goes to the strip as well as to its row, so that a
 * tap on either opens the album.
 */
export function headPanel(css: CssLib, user: dataUserInfo, openAlbum: () => void): ItemDesc {
  const album = labelRow('Photo', css.txt.uiMineTab.相册, strip('Photos', openAlbum), openAlbum)
  const head = {
    w: 'FW',
    h: HEAD_H,
    children: [portrait(css, [130, HEAD_H / 2], 180, user), { id: 'Who', w: 'FW', h: 'FH' }],
  }
  return labelGroup('Head', [head, album])
}

/** The texts and signs beside the player's picture. */
export function whoTexts(css: CssLib, user: dataUserInfo, distance: string): ItemDesc[] {
  const x = 256
  // The width leaves out the left offset and a margin of 24, which gives "FW-280".
  const w = `FW-${x + 24}`
  const color = user.userId === 'System' ? SYSTEM_COLOR : undefined
  return [
    genderSign([196, 190], 56, user.gender),
    textLine('UserName', [x, 72], w, user.userName, { ...NAME, size: 46, color, shrink: true }),
    textLine('UserID', [x, 134], w, css.txt.帐号_ + user.userId, NOTE),
    {
      type: 'icon',
      pos: [x + 14, 184],
      w: 34,
      h: 34,
      ...MID,
      obj: { type: 'image', spl: UI, image: 'ui_icon_gps' },
    },
    textLine('distance', [x + 42, 184], 380, distance || '--', { ...NOTE, color: GOLD }),
  ]
}

/**
 * The row gets the id with "Row" in front, the value the bare id. The screen sets the texts
 * through the bare ids Signature, Interest and From.
 */
export function profilePanel({ txt: { uiMineTab } }: CssLib): ItemDesc {
  const row = (id: string, text: string) => labelRow(`Row${id}`, text, [valueText(id, '--')])
  return labelGroup('PepInfo', [
    row('Signature', uiMineTab.个性签名),
    row('Interest', uiMineTab.兴趣爱好),
    row('From', uiMineTab.来自),
  ])
}

/**
 * Each strip id also exists with "None" at its end. The screen shows one of the two, depending on
 * whether the list has items.
 */
export function gamesPanel(css: CssLib, openMedals: () => void): ItemDesc {
  const { uiMineTab } = css.txt
  return labelGroup('HudGameInfo', [
    labelRow('Games', uiMineTab.游戏中, strip('CurGameList')),
    labelRow('Invites', uiMineTab.等待中, strip('InviteList')),
    labelRow('Medal', uiMineTab.勋章, strip('Medals', openMedals), openMedals),
  ])
}

/** The picture of the other player in a game or an invitation, with the kind of game at its corner. */
export const gameThumb = (
  css: CssLib,
  user: dataUserInfo,
  ixo: string,
  mode: string,
  tap: () => void,
): ItemDesc => ({
  w: THUMB + 6,
  h: THUMB,
  children: [
    {
      ...centredButton([THUMB / 2, THUMB / 2], `User${user.userId}`, THUMB, THUMB),
      down_scale: 0.95,
      children: [portrait(css, [0, 0], THUMB - 8, user), css.boxIXOPic([12, 8], '', 32, ixo, mode)],
      ...onTap(tap),
    },
  ],
})

export function actionBar(css: CssLib, tap: Record<'chat' | 'challenge' | 'follow', () => void>) {
  const { scrW, scrH, uiBottomGap, txt } = css
  const h = BAR_H + uiBottomGap
  const w = (scrW - 40) / 3
  // Centre of a column. With scrW 1000 the columns are 320 wide and their centres lie at 180, 500
  // and 820; buttons of 314 leave gaps of 6. The height uses BAR_H alone, so the bottom gap stays
  // free below the buttons.
  const at = (column: number) => [20 + w * (column + 0.5), BAR_H / 2]
  const bar: ItemDesc = {
    type: 'icon',
    id: 'Actions',
    pos: [0, scrH - h],
    w: 'FW',
    ui_event: 1,
    obj: smart(
      { type: 'box', color: [0.08, 0.055, 0.043, 0.96] },
      { type: 'box', color: [0.91, 0.76, 0.48, 0.5], smth: 2 },
    ),
    OnClick() {},
    children: [
      { css: css.stdBtnCancel(at(0), 'BtnChat', w - 6, txt.uiMineTab.对话), ...onTap(tap.chat) },
      { css: css.stdBtnCancel(at(1), 'BtnGame', w - 6, txt.uiMineTab.挑战), ...onTap(tap.challenge) },
      { css: css.stdBtnSure(at(2), 'BtnLike', w - 6, txt.uiMineTab.关注), ...onTap(tap.follow) },
    ],
  }
  // Added outside the annotated literal, so that the return type has h as a plain number and not
  // as the wider type of ItemDesc.
  return { ...bar, h }
}
