import type { DescOf, Item, ItemDesc, ScrollBox } from '#host/hud/types.ts'
import { matchTexts } from '#pool/data/dlc/snooker/matchTexts.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { EASE, ROUND_FONT, UIXS, WHITE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import { fade } from '../aim/buttons.ts'
import { boxHotUser } from './hotUser.ts'
import { GOLD } from './layout.ts'
import { fadeLater } from './star.ts'

/** A link to another part of the app, below the result. */
export interface Suggestion extends Item {
  show(): void
}
const W = 635
const H = 198
const LINE_H = 28

/** Videos of famous snooker frames. The names contain the date, the event and both players. */
const FRAMES = [
  '20080428_Championship_Pardrew_Corrow',
  '20120421_Championship_Quarle_Tavish',
  '19820111_Classic_Morvane_Quessel',
  '20161116_NorthernIrelandOpen_Tredgold_Wynstan',
  '20141204_UKChampionship_Pardrew_Vorne',
]

/**
 * `fill` is called each time the card is shown. If it returns false, there is nothing to show, and the card stays
 * hidden.
 */
const card = (
  image: string,
  tapped: () => void,
  children: ItemDesc[],
  fill?: (this: Item) => unknown,
): DescOf<Suggestion> => ({
  type: 'key',
  w: W,
  h: H,
  ...MID,
  display: 0,
  down_scale: 0.95,
  audio_down: 'audio/button2.wav',
  anis: [fade(10, 0, 100)],
  ...(image && { state_up: { type: 'image', tex_url: `images/stages/${image}.png` } }),
  children,
  show(this: Item) {
    if (fill?.call(this) !== false) fadeLater(this, 5, EASE.out, 10)
  },
  ...onTap(tapped),
})
/** `indent` leaves room for the balls in the card's picture. */
const title = ({ cssLib }: Ixo, text: string, indent = 200) =>
  cssLib.txtLarge([indent - W / 2, -H / 2 + 14], 'Title', text, W - 20 - indent, 0, WHITE, 0, 0, 'b')

/** A suggestion to play the classic games. `framed`: with a picture, instead of between two lines. */
export function btnOverQuick(ixo: Ixo, framed: boolean, tapped: () => void) {
  const [middle, aside] = framed ? [90, 125] : [0, ixo.cssLib.scrW / 4]
  const ball = (image: string, x: number, scale: number): ItemDesc => ({
    type: 'icon',
    pos: [x, 20],
    w: 153 * scale,
    h: 145 * scale,
    ...MID,
    obj: { type: 'image', spl: UIXS, image },
  })
  const rule = (image: string, x: number, y: number): ItemDesc => ({
    type: 'icon',
    pos: [x, y],
    w: W,
    h: 4,
    ...MID,
    obj: { type: 'image', spl: UIXS, image },
  })
  return card(framed ? 'img_gpgame1' : '', tapped, [
    ...(framed ? [] : [rule('img_line_r', -60, -H / 2 + 62), rule('img_line', 60, H / 2)]),
    ball('icon_9ball', middle - aside, 0.7),
    ball('icon_snk', middle + aside, 0.7),
    ball('icon_8ball', middle, 0.8),
    title(ixo, ixo.txtLib.ZUVOziv.经典游戏, framed ? undefined : 20),
  ])
}

/** A line in the title of a famous frame. It can also scroll through a list of names. */
interface NameLine extends Item {
  setTexts(texts: readonly string[]): void
  play(): void
}
function nameLine({ page, cssLib }: Ixo, id: string, row: number): DescOf<NameLine> {
  const y = row * LINE_H
  const surnames = FRAMES.flatMap(frame => {
    const { player1, player2 } = matchTexts(frame, cssLib.lan)
    return [player1, player2]
  })
  let texts: readonly string[] = [...new Set(surnames)].slice(3 * row, 3 * row + 3)
  let next = 0
  const text = row === 1 ? 'vs' : ''
  return {
    type: 'icon',
    id,
    pos: [0, y],
    w: 'FW',
    h: LINE_H,
    obj: { type: 'text', text, color: GOLD, font: ROUND_FONT, font_size: 24, align_h: row, fit_scale: 1 },
    anis: [{ type: 'std' }],
    setTexts(list: readonly string[]) {
      texts = list
      next = 0
    },
    play(this: NameLine) {
      const move = this.requireAni(0)
      this.setText(texts[next++ % texts.length])
      this.setPos([-200, y])
      move.OnAniDone = () => this.play()
      move.startAniEx([450, y], 1, 1, 180 + Math.floor(page.tqz.random() * 40), EASE.brake)
    },
  }
}

/** A suggestion to replay famous snooker frames, with a video of one. */
export function btnOver147King(ixo: Ixo, tapped: () => void) {
  const { page, cssLib } = ixo
  const video: ItemDesc = {
    pos: [0, -5],
    w: 250,
    h: 150,
    ...MID,
    clip: 1,
    children: [
      { type: 'icon', w: 'FW', h: 'FH', ...MID, obj: { type: 'video', id: 'Film', loop: 1 } },
      {
        type: 'icon',
        w: 80,
        h: 80,
        ...MID,
        obj: { type: 'image', spl: UIXS, image: 'icon_videoplay' },
      },
    ],
  }
  const names: ItemDesc = {
    pos: [150, -42],
    w: 140,
    h: H - 70,
    clip: 1,
    children: ['Player1', 'Versus', 'Player2'].map((id, row) => nameLine(ixo, id, row)),
  }
  return card('bg_over147king', tapped, [video, names], function (this: Item) {
    const frame = FRAMES[Math.floor(page.tqz.random() * FRAMES.length)]
    const { player1, player2 } = matchTexts(frame, cssLib.lan)
    this.requireItem('Player1').setText(player1)
    this.requireItem('Player2').setText(player2)
    const video = this.requireObj('Film')
    video.onVideoLoadDone = () => video.play()
    video.openVideo(page.genURL(`video/${frame}.mp4`))
  })
}

/** A suggestion of players to meet. It stays hidden when there are none. */
export function btnOverPlayers(ixo: Ixo, tapped: () => void) {
  const list: ItemDesc = {
    type: 'scrollbox',
    id: 'HudList',
    pos: [-W / 2 + 40, -H / 2 + 60],
    w: W - 80,
    h: 100,
    layout: 1,
    ui_event: 0,
  }
  const parts = [title(ixo, 'Highlight players'), list]
  return card('img_gpgame2', tapped, parts, function (this: Item) {
    const { dataShowUsers, users } = ixo.appEnv.data
    const shown = dataShowUsers.curUsers.map(one =>
      users.getUserInfo(typeof one === 'string' ? one : one.userId),
    )
    const box = this.requireItem<ScrollBox>('HudList')
    box.clearItems()
    box.addItems(shown.map(user => boxHotUser(ixo.appEnv, [80, 60], 120, user, ixo.cssLib.txtSize.small, 0)))
    return shown.length > 0
  })
}
