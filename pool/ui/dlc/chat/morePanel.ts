/*
 * Lays out two pages of keys side by side in one item, twice as wide as the screen, and slides
 * that item to show one or the other. Entries are plain tuples that `key` turns into descriptions,
 * so adding a button means adding a tuple. Most taps close the panel before they act; the keys
 * that change the page leave it open.
 */
import type { DrawableDesc, Item, ItemDesc } from '#host/hud/types.ts'
import { MID, onTap } from '../../css/layers.ts'
import { IXOUI, SAND } from '../../css/style.ts'
import { pickPicture } from '../../forms/pickers.ts'
import { textLine } from '../../lists/rowParts.ts'
import { PHOTO_SIZE } from '../photos/address.ts'
import type { uiChat } from './uiChat.ts'

export const PANEL_H = 190
const SLIDE_TICKS = 20
const COLUMNS = 4
const GAMES = [
  ['8Ball', '8球'],
  ['9Ball', '9球'],
  ['Snk', '斯诺克'],
] as const

type Entry = [id: string, picture: DrawableDesc, caption: string, tap: () => void]
const icon = (name: string): DrawableDesc => ({ type: 'image', spl: IXOUI, image: `icon_100_${name}` })

/** The panel under the input line: pictures, gems and invitations on one page, the games to invite to on the next. */
export class MorePanel {
  /**
   * Holds both pages; its x is 0 for the buttons and `-scrW` for the games.
   */
  readonly #pages: Item

  constructor(
    readonly ui: uiChat,
    parent: Item,
    close: () => void,
  ) {
    // `games` is read from `ui` once, here, so `ui.games` must be set before the panel is built.
    const { appEnv, chatSsn, games } = ui
    const { scrW, txt, ixoPrefix } = appEnv.cssLib
    const closing = (action: () => void) => () => {
      close()
      action()
    }
    // The panel stays open while the player picks; it closes when the callback brings a picture,
    // just before that is sent.
    const pick = (source: 'choosePhoto' | 'takePhoto') => () =>
      pickPicture(ui, source, PHOTO_SIZE, picture => closing(() => chatSsn.sendImage('photo', picture))())
    const buttons: Entry[] = [['BtnAlbum', icon('btnalbum'), txt.chat.照片, pick('choosePhoto')]]
    if (appEnv.page.tqz.Dialogs.takePhoto)
      buttons.push(['BtnCamera', icon('btncam'), txt.chat.拍摄, pick('takePhoto')])
    // Invitations and gems go to one player.
    if (!chatSsn.ssnId)
      buttons.push(
        ['BtnInvite', icon('btngame'), txt.chat.游戏邀请, () => this.showPage('games')],
        ['BtnGem', icon('btngem'), txt.chat.赠送钻石, closing(() => games.onMoreGiftBtn())],
      )
    const invitations = GAMES.map(
      ([mode, name]): Entry => [
        `Btn${mode}`,
        { type: 'image', tex_url: `${ixoPrefix}Pool_${mode}_128.png` },
        txt.games[name],
        closing(() => games.sendGameInvite(mode)),
      ],
    )
    const back: Entry = ['BtnGameBack', icon('back'), '', () => this.showPage('buttons')]
    // With `scrW` 820 a cell is 200 wide: the centres on the first page are 110, 310, 510 and 710,
    // and the second page begins at 930. Each page has room for `COLUMNS` entries; a fifth one on
    // the first page would land at 910, on the second.
    const cellW = (scrW - 20) / COLUMNS
    const page = (index: number, entries: Entry[]) =>
      entries.map((entry, i) => key(entry, scrW * index + 10 + cellW * (i + 0.5), cellW))
    this.#pages = parent.appendNewChild({
      w: 2 * scrW,
      h: PANEL_H,
      anis: [{ type: 'std' }],
      children: [...page(0, buttons), ...page(1, [back, ...invitations])],
    })
  }

  /**
   * Slides by the animation at index 0, so the `std` entry must stay first in `anis`.
   */
  showPage(page: 'buttons' | 'games', ticks = SLIDE_TICKS) {
    const x = page === 'games' ? -this.ui.appEnv.cssLib.scrW : 0
    this.#pages.requireAni(0).startAniEx([x, 0], 1, 1, ticks)
  }
}

const key = ([id, obj, caption, tap]: Entry, x: number, w: number): ItemDesc => ({
  type: 'key',
  id,
  pos: [x, PANEL_H / 2 - 8],
  w,
  h: PANEL_H - 16,
  ...MID,
  down_scale: 0.95,
  audio_down: 'audio/button4.wav',
  children: [
    { type: 'icon', pos: [0, -20], w: 112, h: 112, ...MID, auto_size: 0, obj },
    textLine('', [6 - w / 2, 60], w - 12, caption, { size: 24, color: SAND, align: 1, shrink: true }),
  ],
  ...onTap(tap),
})
