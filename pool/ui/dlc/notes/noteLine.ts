/*
 * Turns a note into the description of its row, for lists as well as for the page with its
 * comments. One layout calculation feeds both the height that a lazy list asks for and the row
 * itself, so the two agree. The kind of actions passed in decides whether the whole row or just
 * the two counts react to taps. Depending on the note's type, the space around the text is filled
 * with pictures or with a round of a game.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { Note } from '#protocol/records.ts'
import type { AppEnv } from '../../app/app_env.ts'
import { openOnlineGame } from '../../app/onlineGames.ts'
import { MID, onTap } from '../../css/layers.ts'
import { GOLD, ROUND_FONT, UI } from '../../css/style.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import { ASIDE, NOTE, portrait, sceneRow, textBlock, textLine } from '../../lists/rowParts.ts'
import { pictureURL } from '../photos/address.ts'
import { thumbnail } from '../photos/thumbnail.ts'
import { blockHeight, following, userButton } from './userParts.ts'

interface LineOptions {
  showsDistance: boolean
  /** Height above which the text is cut. */
  maxHeight?: number
}
/** What taps on a note do. In a list its whole row is a button; above its comments, only the two counts are. */
type LineActions = { open(): void } | { isLaud: boolean; onLaud(): void; onCmt(): void }

const LEFT = 116
const RIGHT = 24
const HEAD_H = 76
const GAME_H = 100
const FOOT_H = 80
const THUMB = 80
const PITCH = 90
const COUNT_W = 130
const TEXT = { size: 30 }
const AUTHOR = { size: 32, font: ROUND_FONT, color: GOLD }

/** Describes the rows that show a note: text and pictures, or a round of a game. */
export class NoteLines {
  /**
   * Keeps the uncut height of each text, so that asking for a height and then for the row measures
   * it once. The key is the note object: a text changed within the same object would keep its old
   * height.
   */
  readonly #textHeights = new WeakMap<Note, number>()

  constructor(
    readonly appEnv: AppEnv,
    readonly options: LineOptions,
  ) {}

  get #width() {
    return this.appEnv.cssLib.scrW - LEFT - RIGHT
  }
  /**
   * Part of the right margin is lent to the last picture, whose own gap needs no room. On a screen
   * 750 wide, `#width` is 610 and (610 + 24) / 90 gives 7 pictures; the last ends at 6 * 90 + 80 =
   * 620, still within the margin of 24.
   */
  get #perRow() {
    return Math.floor((this.#width + RIGHT) / PITCH)
  }
  /**
   * Places the parts from top to bottom: head, game, text, pictures, foot. Only the text gives way
   * to `maxHeight`. With a limit of 800, nine pictures at seven per row take 2 * 90 + 8 = 188,
   * which leaves a plain note 800 - 76 - 188 - 80 = 456 for its text. Without a limit the text
   * keeps its whole height.
   */
  #layout(note: Note) {
    const whole = this.#textHeights.get(note) ?? blockHeight(this.appEnv, note.text, this.#width, TEXT)
    this.#textHeights.set(note, whole)
    const textY = HEAD_H + (note.type === 'game' ? GAME_H : 0)
    const gridH = note.pic?.length ? Math.ceil(note.pic.length / this.#perRow) * PITCH + 8 : 0
    const textH = Math.min(
      whole,
      (this.options.maxHeight ?? Number.POSITIVE_INFINITY) - textY - gridH - FOOT_H,
    )
    return { textY, textH, h: textY + textH + gridH + FOOT_H }
  }
  height(note: Note) {
    return this.#layout(note).h
  }

  row(note: Note, actions: LineActions): ItemDesc {
    const { appEnv } = this
    const { users, editUserInfo } = appEnv.data
    const { textY, textH, h } = this.#layout(note)
    const author = users.getUserInfo(note.userId)
    const footY = h - FOOT_H / 2
    const showsDistance = this.options.showsDistance && note.type === 'note'
    const distance = showsDistance ? appEnv.getDistance(editUserInfo.user?.geoPos, note.geoPos) : ''
    // Null in a list. The counts then get no handler, and their icons stay in the plain variants
    // because `isLaud` is not known there.
    const buttons = 'open' in actions ? null : actions
    const children = [
      userButton(appEnv, [LEFT / 2, 60], 72, author),
      {
        ...textLine('Name', [LEFT, 44], this.#width - 250, '', AUTHOR),
        ...following([author], name => name.setText(author.userName)),
      },
      textLine('Time', [`FW-${RIGHT + 240}`, 44], 240, appEnv.getTimeText(note.time), {
        ...ASIDE,
        shrink: true,
      }),
      ...(note.type === 'game' ? this.#game(note) : this.#pictures(note, textY + textH + 18)),
      textBlock('Text', [LEFT, textY], this.#width, textH, note.text, TEXT),
      textLine('Distance', [LEFT, footY], 300, distance, { ...NOTE, size: 24 }),
      count('Laud', 2, footY, buttons?.isLaud ? 'g' : 'g1', note.laudnum, buttons?.onLaud),
      count('Cmt', 1, footY, buttons ? 'c' : 'c1', note.cmnt, buttons?.onCmt),
    ]
    // `sceneRow` gets a tap handler only in a list; above the comments the row itself must not
    // open anything.
    return { ...sceneRow(h, children, 'open' in actions ? actions.open : undefined), id: 'Note' }
  }

  #pictures({ pic: pics = [] }: Note, top: number) {
    const { appEnv } = this
    return pics.map((name, idx) => {
      // With seven pictures per row, index 8 falls in column 1 of row 1: x = 116 + 90 + 40 = 246,
      // and y = `top` + 90 + 40.
      const x = LEFT + (idx % this.#perRow) * PITCH + THUMB / 2
      const y = top + Math.floor(idx / this.#perRow) * PITCH + THUMB / 2
      // The row loads the small size, while the viewer gets the whole list and the index, so it
      // can start at the tapped picture.
      return thumbnail(`Pic${idx}`, [x, y], THUMB, pictureURL(appEnv.cssLib, name, '80'), () =>
        appEnv.showUI('ui', 'uiPicView', uiPadFrmStack, { pics, idx, picSize: '640', thmbSize: '80' }),
      )
    })
  }
  #game({ ixo = 'Pool', mode, users = [], gameId, round }: Note): ItemDesc[] {
    const { appEnv } = this
    const css = appEnv.cssLib
    const y = HEAD_H + 46
    // Does nothing for a note without a game id. A missing round opens the game at round 0.
    const watch = () => gameId && openOnlineGame(appEnv, gameId, round ?? 0)
    return [
      css.boxIXOPic([LEFT, y - 40], 'GamePic', 80, ixo, mode),
      ...users.map((id, i) => portrait(css, [LEFT + 135 + i * 70, y], 56, appEnv.data.users.getUserInfo(id))),
      {
        css: css.stdBtnSure([`FW-${RIGHT + 95}`, y], 'BtnView', 230, css.txt.note.观看),
        scale: 0.8,
        ...onTap(watch),
      },
    ]
  }
}

/** An icon with a number, the `place`th from the right. */
function count(
  id: string,
  place: number,
  y: number,
  icon: string,
  value: number,
  tap?: () => void,
): ItemDesc {
  const obj = { type: 'image', spl: UI, image: `ui_icon_sof_${icon}` } as const
  // Places are counted from the right edge in steps of 130: place 1 is centred at 65 from the
  // edge, place 2 at 195. Without `tap` the item gets no key type and a smaller icon.
  return {
    id: `Btn${id}`,
    pos: [`FW-${COUNT_W * (place - 0.5)}`, y],
    w: COUNT_W,
    h: FOOT_H,
    ...MID,
    ...(tap && { type: 'key', down_scale: 0.9, audio_down: 'audio/button2.wav', ...onTap(tap) }),
    children: [
      { type: 'icon', pos: [-28, 0], w: tap ? 48 : 36, h: tap ? 48 : 36, ...MID, obj },
      textLine(`${id}Num`, [2, 0], 56, String(value), { ...NOTE, shrink: true }),
    ],
  }
}
