/*
 * Describes the parts of a screen that stand around its list of modes: the area for clips, the bar
 * at the top and the foot. The functions only compute descriptions from the screen's measures and
 * pass taps on to the given callbacks. `uiPoolEntry` finds several of the items by their ids
 * later, so a changed id has to be changed there too.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import { centredButton, onTap, slices } from '#pool/ui/css/layers.ts'
import { PZUI } from '#pool/ui/css/style.ts'
import { BAR_H } from '#pool/ui/dlc/dock/bar.ts'
import { chipSlot, userSlot } from '../plates.ts'
import type { WidgetCss } from '../widgets/library.ts'
import { clipBox, image, part, shader, square } from '../widgets/parts.ts'
import { hotUserFaces, ROW_H } from './hotUsers.ts'

const BANNER_H = 100

/** The area of the video clips, and a picture that darkens its edges. */
export function cover({ scrW, scrH }: WidgetCss): ItemDesc[] {
  // Keeps the proportions 640 to 1386 at full width. On a screen of 750 by 1334 the height is
  // about 1624 and the top about -145, so equal strips are cut off above and below.
  const h = (scrW * 1386) / 640
  const pos = [0, (scrH - h) / 2]
  return [
    part('Cover', pos, scrW, h),
    part('CoverMsk', pos, scrW, h, { type: 'image', tex_url: 'ixo/Pool/images/cover_msk.png' }),
  ]
}

export function topBar(css: WidgetCss, taps: { user(): void; gifts(): void }): ItemDesc {
  const { scrW } = css
  // One description of the box serves both the name and the chips.
  const plate = slices(PZUI, 'box_dlg', [52, 52, 52, 52])
  const chips = chipSlot(css, {
    obj: plate,
    hiddenX: 170,
    chip: image(PZUI, 'img_chip'),
    gem: image(PZUI, 'img_gem'),
    divider: part('', [12, 46], 150, 8, image(PZUI, 'line1')),
  })
  return {
    id: 'TopBox',
    pos: [0, css.menuTop - 80],
    w: scrW,
    h: 112,
    children: [
      clipBox([100, 6], 360, 100, [{ pos: [-64, 0], children: [userSlot(css, plate)] }]),
      square('', [70, 56], 112, image(PZUI, 'box_userpic')),
      { css: css.boxUserPic([24.5, 10.5], 'UserPic', 91), ...onTap(taps.user) },
      clipBox([scrW - 290, 6], 230, 100, [chips]),
      { css: css.btnGift([scrW - 64, 51], 'add', 'BtnAddChip'), ...onTap(taps.gifts) },
      css.mrkUnread([scrW - 26, 16], 'giftTip', 1, 32, 32),
    ],
  }
}

/** The recommended players and the banner above the dock, and the buttons at the right edge. */
export function foot(css: WidgetCss, onMusic: (checked: 0 | 1) => void): ItemDesc[] {
  const { scrW, scrH } = css
  // Adds up from the bottom edge what lies below the row, the banner included. The box is only as
  // high as the row, so the banner hangs below it in that reserved space.
  const top = scrH - BAR_H - css.uiBottomGap - css.adH - BANNER_H - ROW_H
  const moreGames = image(PZUI, 'btn_moregames')
  return [
    {
      id: 'BtmBox',
      pos: [0, top],
      w: scrW,
      h: ROW_H,
      children: [
        ...hotUserFaces(),
        part('ADBanner', [(scrW - 640) / 2, ROW_H], 640, BANNER_H, image(css.txtPzuiSpl, 'ad_banner')),
      ],
    },
    {
      ...centredButton([scrW / 2, scrH - 100], 'BtnMoreGames', 200, 96),
      display: 0,
      state_up: moreGames,
      state_disabled: { ...moreGames, shader: shader(true) },
    },
    {
      ...centredButton([scrW - 60, top - 50], 'BtnMusic', 96, 96),
      kind: 2,
      audio_down: 'audio/button2.wav',
      state_up: image(PZUI, 'btn_music_on'),
      state_checked: image(PZUI, 'btn_music_off'),
      // Checked shows the picture `btn_music_off` and is passed on as 1. `uiPoolEntry` sets the
      // button from the stored option in the same sense, so both must agree.
      OnClick: (msg, checked) => msg === 1 && onMusic(checked ? 1 : 0),
    },
  ]
}
