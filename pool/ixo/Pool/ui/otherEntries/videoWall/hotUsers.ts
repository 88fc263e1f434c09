/*
 * Shows recommended players on a card with two sides, eight to a side, and turns the card at a
 * fixed interval. `hotUserFaces` describes the sides, which must be in the box before a `HotUsers`
 * is made, since its constructor looks them up by id. A `Users` event restarts the row from the
 * first player; after that each turn refills the side that has just gone out of sight.
 */
import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { dataViewHub } from '#pool/data/hub/data_viewhub.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { UserBox } from '#pool/ui/css/boxes.ts'
import { centredButton, onTap } from '#pool/ui/css/layers.ts'
import { PZGM } from '#pool/ui/css/style.ts'
import { handle, image, part, ROTATE } from '../widgets/parts.ts'

/** A list of recommended players. Ids that begin with "sty_" belong to characters of the story. */
export interface UserSource extends dataViewHub<{ ShowUsers: { Users: undefined; NTError: undefined } }> {
  curUsers: readonly string[]
}

export const ROW_H = 78
const TILES = 8
/** Time between two flips in ms, and duration of a flip in ticks. */
const SHOW_TIME = 6000
const TURN_TICKS = 100
const FACES = ['BoxUser1', 'BoxUser2']

/**
 * `toReversed` makes a copy, so `FACES` keeps its order and the constructor still gets `BoxUser1`
 * as the visible side.
 */
export const hotUserFaces = (): ItemDesc[] =>
  FACES.toReversed().map(id =>
    part(id, [0, ROW_H / 2], 'FW', ROW_H, undefined, { anchor_v: 1, ui_event: 1, anis: [ROTATE] }),
  )

/** A row of recommended players that flips like a card. Each time, the hidden side gets the next players. */
export class HotUsers {
  /** Both sides of the card. The visible one comes first. */
  readonly #faces: Item[]
  /** Index of the next player in the source's list. */
  #index = 0
  #timer: Handle | null = null
  /**
   * The player behind each tile, or an empty id for a character of the story, whose tile then
   * opens no card.
   */
  readonly #userIds = new Map<Item, string>()

  constructor(
    readonly appEnv: AppEnv,
    readonly box: Item,
    readonly source: UserSource,
  ) {
    this.#faces = FACES.map(id => box.requireItem(id))
    source.addHubView('ShowUsers', box, event => event === 'Users' && this.showHotUsers())
    // The list may be filled already, in which case no event has to come first. With an empty list
    // this does nothing.
    this.showHotUsers()
  }

  showHotUsers() {
    if (this.source.curUsers.length === 0) return
    // The tiles are made once, with the first players; later events only fill them again.
    if (!this.box.findItemById('user_0')) this.#addTiles()
    this.#index = 0
    this.#faces.forEach((face, i) => {
      handle(face, 'AdRot').setCurValue([i * Math.PI, 0, 0])
      face.setUIEvent(i === 0)
      this.#fill(face)
    })
    this.#armTurn()
  }
  #addTiles() {
    const { cssLib: css } = this.appEnv
    const marginOf = (step: number) => Math.floor((css.scrW - TILES * step) / 2)
    // Uses the wide step only if more than 78 is left at each side with the narrow one. A width of
    // 750 leaves 79, so the step is 78 and the margin 63; a width of 720 leaves 64, so the step
    // stays 74.
    const step = marginOf(74) > ROW_H ? ROW_H : 74
    for (const face of this.#faces) {
      for (let i = 0; i < TILES; i++) {
        const tile: Item = face.appendNewChild({
          ...centredButton([marginOf(step) + step * i + ROW_H / 2, 0], `user_${i}`, ROW_H, ROW_H),
          ...onTap(() => this.#openCard(tile)),
          state_up: image(PZGM, 'box_user_64'),
          children: [{ css: css.boxUserPic([-32, -32], 'UserPic', 64, null, 1), ui_event: 0 }],
        })
      }
    }
  }
  #openCard(tile: Item) {
    const userId = this.#userIds.get(tile)
    if (userId) this.appEnv.showUserCard(this.appEnv.data.users.getUserInfo(userId))
  }
  #fill(face: Item) {
    const { curUsers } = this.source
    for (let i = 0; i < TILES; i++) {
      // The index runs on and wraps around. With 20 players the sides start with 0 to 7 and 8 to
      // 15, and the next refill takes 16 to 19 and then 0 to 3.
      const id = curUsers[this.#index++ % curUsers.length] ?? ''
      const tile = face.requireItem(`user_${i}`)
      const picture = tile.requireItem<UserBox>('UserPic')
      const isCharacter = id.startsWith('sty_')
      this.#userIds.set(tile, isCharacter ? '' : id)
      picture.setUser(isCharacter ? null : this.appEnv.data.users.getUserInfo(id))
      if (isCharacter) picture.setUserByUrl(`ixo/Pool/images/Story/${id}_64.png`)
    }
  }

  #armTurn() {
    const { form } = this.appEnv
    // Clearing first leaves one pending turn at most, even if an event restarts the row.
    form.clearTimeout(this.#timer)
    this.#timer = form.setTimeout(SHOW_TIME, () => this.actHotUsers(), this.box)
  }
  actHotUsers() {
    // `reverse` changes the array itself, so the visible side is first again for the next turn.
    const [coming, going] = this.#faces.reverse()
    const [turnIn, turnAway] = [handle(coming, 'AdRot'), handle(going, 'AdRot')]
    // This side still has the callback from when it turned away, which would swap its players in
    // full view.
    turnIn.OnAniDone = undefined
    turnAway.OnAniDone = () => this.#fill(going)
    turnIn.startAni(3, [0, 0, 0], TURN_TICKS)
    turnAway.startAni(3, [Math.PI, 0, 0], TURN_TICKS)
    coming.setUIEvent(1)
    going.setUIEvent(0)
    this.#armTurn()
  }
}
