/*
 * Result state for an online match, seen by either player or by a spectator. On entering, decide
 * fills the two player boxes from the match's user list and turns the winner's id into an outcome
 * for the video. When the video has ended, reveal spins the glow behind the winner and leaves the
 * rest to the base class. Seats are indexes into that user list, and a seat of -1 stands for
 * somebody who is not in it.
 */
import type { ItemDesc } from '#host/hud/types.ts'
import type { RoundUserBox } from '#pool/ui/css/boxes.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { PZGM } from '#pool/ui/css/style.ts'
import { glowLayout, spinGlow } from '#pool/ui/dialogs/talk/cup.ts'
import { changeRelation } from '#pool/ui/dlc/userCard/relations.ts'
import type { Ixo } from '../../game/ixo.ts'
import { countWin } from '../match/streak.ts'
import { text } from '../result/layout.ts'
import { passTurn } from '../shot/passTurn.ts'
import { type CupOverVO, CupResult } from './cupResult.ts'

const SEATS = [0, 1] as const

/** An older result of an online match: both players, a glow behind the winner, and a button to follow the opponent. */
class stOverOnline extends CupResult {
  readonly name = 'stOverOnline'
  protected override readonly cupRise = 380
  protected override readonly badgesDrop = 120
  /** The shot clock has run out, and the turn was passed. */
  timeOut: 0 | 1 = 0

  get #users() {
    return this.ixo.data.game?.gameInfo?.users ?? []
  }
  /** The player's seat; -1 for a spectator. */
  get #ownSeat() {
    // A missing user id becomes an empty string, which is looked up like an id and normally gives
    // -1.
    return this.#users.indexOf(this.ixo.appEnv.data.main.userId ?? '')
  }
  /**
   * Box ids count from 1, so seat 0 is BoxUser1. There are boxes for two seats only.
   */
  #part(seat: number, id: string) {
    return this.item(`BoxUser${seat + 1}`).requireItem(id)
  }

  protected override extraItems() {
    const css = this.ixo.cssLib
    const players = SEATS.map((seat): ItemDesc => {
      // Mirrors the layout: seat 0 stands 120 left of the middle with its like button on the left,
      // seat 1 the same on the right.
      const side = seat ? 1 : -1
      return {
        id: `BoxUser${seat + 1}`,
        pos: [`FW/2+${120 * side}`, 'FH/2+30'],
        w: 112,
        h: 112,
        ...MID,
        children: [
          glowLayout('UserGlow', 250),
          { type: 'icon', w: 112, h: 112, ...MID, obj: { type: 'image', spl: PZGM, image: 'box_userpic' } },
          css.boxUserPic([-45, -45], 'Pic', 90),
          text('Name', css.txtSize.mid, { pos: [0, -80], w: 220 }),
          {
            type: 'key',
            id: 'BtnLike',
            pos: [100 * side, 0],
            w: 60,
            h: 60,
            ...MID,
            state_up: { type: 'image', tex_url: `${css.bagePath}like_icon.png` },
            ...onTap(() => this.OnAddLike(seat)),
          },
        ],
      }
    })
    return [...players, this.shareButton(() => this.shareGame())]
  }

  protected decide({ winner, curWinCombo }: CupOverVO) {
    const { ixo } = this
    const own = this.#ownSeat
    ixo.uiGameUI.hideOfflineInfo(1)
    for (const [seat, userId] of this.#users.entries()) {
      const user = ixo.appEnv.data.users.getUserInfo(userId)
      this.item(`BoxUser${seat + 1}`)
        .requireItem<RoundUserBox>('Pic')
        .setUser(user)
      this.#part(seat, 'Name').setText(user.userName)
      // The boxes survive between matches, so a glow from the previous result is cleared here and
      // comes back in reveal.
      this.#part(seat, 'UserGlow').setDisplay(0)
      this.#part(seat, 'BtnLike').setDisplay(own >= 0 && seat !== own && this.checkCanLike(userId))
    }
    // The order of these checks matters. A draw comes first because "DRAW" is no user id and would
    // otherwise count as a defeat. A spectator comes next and sees the winning video, but must not
    // reach countWin. A player whose match has no winner id gets a defeat.
    if (winner === 'DRAW') return this.setResult(0)
    if (own < 0) return this.setResult(1)
    if (winner !== this.#users[own]) return this.setResult(-1)
    countWin(ixo, curWinCombo ?? null)
    return this.setResult(1)
  }
  protected override reveal() {
    // For a draw or a missing winner no seat is found, and neither box glows.
    const seat = this.#users.indexOf(this.initVO.winner ?? '')
    if (seat >= 0) spinGlow(this.#part(seat, 'UserGlow'), 0.02 + this.ixo.page.tqz.random() * 0.01)
    super.reveal()
  }

  shareGame() {
    this.leave()
    this.ixo.uiGameUI.showShareMenu()
  }
  /** Handler of a shot clock, which this state never starts. Uncalled. */
  OnTimer() {
    if (!this.timeOut) passTurn(this.ixo)
    this.timeOut = 1
  }

  checkCanLike(userId: string) {
    const { likeList, bdysList, blockList } = this.ixo.appEnv.data.bdys
    return ![likeList, bdysList, blockList].some(list => list.findUserById(userId))
  }
  OnAddLike(seat: number) {
    // Runs as a callback of changeRelation; once deadOut is set, it leaves the items alone.
    const hide = () => this.ixo.deadOut || this.#part(seat, 'BtnLike').setDisplay(0)
    changeRelation(this.ixo.appEnv.data.bdys, 'AddLike', this.#users[seat], hide)
  }
}

export default (ixo: Ixo) => ixo.addState('stOverOnline', new stOverOnline(ixo))
