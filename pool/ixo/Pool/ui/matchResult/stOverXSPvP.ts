/*
 * Shows how an online match ended and leads the player out of it. `init` builds the page once, and
 * `enter` resets it for each showing, fills both seats and starts a timer. The celebration in
 * `showStuff` begins when the winner's picture has loaded or when the timer runs out, whichever is
 * first, and `stuffShowed` makes sure it happens once. `#timer` is shared by these waits and by
 * the one for the badges, so `leave` can cancel whatever is pending.
 */
import type { Item, ScrollBox } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { RoundUserBox } from '#pool/ui/css/boxes.ts'
import { EASE } from '#pool/ui/css/style.ts'
import { TINTS } from '#pool/ui/css/veil.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import { effectId } from '../match/scoreEffects.ts'
import type { MatchOverVO } from '../match/states.ts'
import { countWin } from '../match/streak.ts'
import { resultRows } from '../result/layout.ts'
import { fadeLater } from '../result/star.ts'
import { detachTable } from '../shot/detach.ts'
import { PVP_Chip } from './chips.ts'
import { matchResultLook } from './layout.ts'
import { type Crown, type Halo, objPvPWinner, objUserSpark } from './winner.ts'

/** Longest wait for the winner's picture to load, ms. */
const PICTURE_WAIT = 2000
const CROWN_TILT = 0.5236
const SEATS = [0, 1] as const

declare module '#pool/ui/app/app_env.ts' {
  interface AppEnv {
    /** The menu with the online rooms. With `userWantAgain`, it enters the last room again when it is shown. */
    muOnline?: { userWantAgain: 0 | 1 } | null
    /** The practice menu, after a face-to-face search has started there. `userWantAgain` starts that search again. */
    faceToFace?: { userWantAgain: 0 | 1 } | null
  }
}

/** The result of an online match. The winner gets a crown and the stake; then badges and buttons appear. */
export class stOverXSPvP implements GameState<MatchOverVO> {
  readonly name = 'stOverXSPvP'
  /**
   * Set by `init`, as is the crown; no other method may run before it.
   */
  uiBox!: Item
  /** Seat of the winner; -1 for a draw. */
  winnerIdx = -1
  isWinner: 0 | 1 = 0
  /**
   * True outside a showing, so that a picture that loads before `enter` or after `leave` starts
   * nothing.
   */
  stuffShowed = true
  #halos: Halo[] = []
  #crown!: Crown
  #timer: Handle = 0

  constructor(readonly ixo: Ixo) {}

  get #screen() {
    return this.ixo.uiGameUI
  }
  get #info() {
    return this.ixo.data.game?.gameInfo
  }
  #item<T extends Item = Item>(id: string) {
    return this.uiBox.requireItem<T>(id)
  }
  #frame(seat: number) {
    return this.#item(`HudUser${seat + 1}`)
  }
  /** Whether the player can play again in the same room. Only players of a live match can. */
  get #offersAgain() {
    return !!this.#info?.fastGame && this.#info.users.includes(this.ixo.appEnv.data.main.userId ?? '')
  }

  init(ixo: Ixo) {
    const { random } = ixo.page.tqz
    this.uiBox = ixo.gameUIBox.appendNewChild(
      matchResultLook(ixo.cssLib, {
        home: () => this.OnHomeClick(),
        again: () => this.OnRetryClick(),
        menu: () => this.#screen.showMatchMenu(),
        user: seat => this.#screen.openSeat(seat),
      }),
    )
    this.#halos = SEATS.map(seat => {
      // Hooked up before any user is set, so that no load is missed.
      this.#item<RoundUserBox>(`PicUser${seat + 1}`).OnLoad = () => this.OnUserPicLoad(seat)
      const anchor = this.#item(`BtnUser${seat + 1}`).requireItem('HudSpark')
      return anchor.appendNewChild<Halo>(objUserSpark([0, 0], random))
    })
    // The crown starts in the frame of seat 0. `showCrown` moves it to the winner's frame, so one
    // crown serves both seats.
    this.#crown = this.#frame(0).appendNewChild<Crown>(objPvPWinner([0, 0], random))
  }

  enter(_before: GameState | null, { winner, curWinCombo }: MatchOverVO) {
    const { ixo, uiBox } = this
    const users = this.#info?.users ?? []
    const { userId } = ixo.appEnv.data.main
    // With users [a, b] and winner b, this is 1. A winner who is not in the list gives -1, and
    // nobody is crowned.
    this.winnerIdx = users.indexOf(winner ?? '')
    // A spectator sees the result like the winner.
    this.isWinner = winner === userId || !users.includes(userId ?? '') ? 1 : 0
    // Must come before `#showSeat`, which calls `OnUserPicLoad` at once for a loaded picture. With
    // the flag still true, that call would be ignored and the crown would wait for the timer.
    this.stuffShowed = false
    // The usage log reads this result from the screen when the match is closed.
    this.#screen.gameResult = this.isWinner ? 1 : -1
    this.#screen.hideForResult()
    detachTable(ixo)
    ixo.gameEnv.aimObj.setDisplay(0)

    uiBox.toFront()
    uiBox.setUIEvent(1)
    uiBox.fadeIn(0, EASE.brake)
    this.resume()
    const later = ['BtnHome', 'BtnReset', 'BtnRounds', 'HudLine', 'HudBG'].map(id => this.#item(id))
    // The state is used again after a replay, so everything that appears later must be hidden
    // anew.
    for (const item of [...later, ...this.#halos, this.#crown]) item.setDisplay(0)
    this.#item<ScrollBox>('HudBages').clearItems()
    this.#item('HudBG').setColor(this.isWinner ? TINTS.gold : TINTS.blue)
    fadeLater(this.#item('HudBG'), 20, EASE.in, 20)
    // Started before the seats are filled, so that a loaded picture can replace it. In a draw no
    // picture does, and the full wait passes.
    this.#timer = ixo.ixoForm.setTimeout(PICTURE_WAIT, this.showStuff, this)
    for (const seat of SEATS) this.#showSeat(seat)
    // Has to run before `#showStreak`, which reads the streak from the player's data.
    if (winner === userId) countWin(ixo, curWinCombo)
    this.#showStreak(winner === userId)
  }
  leave() {
    this.stuffShowed = true
    this.ixo.ixoForm.clearTimeout(this.#timer)
    detachTable(this.ixo)
    this.uiBox.setUIEvent(0)
    this.uiBox.fadeOut(0, EASE.inOut)
  }

  /** Hides the result while the match menu is open. */
  pause() {
    this.#item('Content').fadeOut(10, EASE.brake)
  }
  resume() {
    this.#item('Content').fadeIn(10, EASE.brake)
  }

  #showSeat(seat: 0 | 1) {
    const userId = this.#info?.users[seat]
    // An empty seat keeps its picture and name hidden.
    if (!userId) return
    const user = this.ixo.appEnv.data.users.getUserInfo(userId)
    const picture = this.#item<RoundUserBox>(`PicUser${seat + 1}`)
    const name = this.#item(`HudName${seat + 1}`)
    const showName = () => name.setText(user.userName)
    // After a replay, the picture is loaded already.
    if (picture.user === user) this.OnUserPicLoad(seat)
    else {
      this.#frame(seat).requireItem('HudCover').setDisplay(1)
      picture.setUser(user)
      // Subscribed only when the seat gets another user, so replays of the same match do not add
      // the listener again.
      user.addHubView('Item', name, showName)
    }
    showName()
    this.#item(`BtnUser${seat + 1}`).fadeIn(10)
    this.#frame(seat).fadeIn(10, EASE.overshoot)
  }
  OnUserPicLoad(seat: 0 | 1) {
    this.#frame(seat).requireItem('HudCover').setDisplay(0)
    // The cover goes for either seat, but only the winner's picture starts the celebration, and
    // only if it has not run yet.
    if (seat !== this.winnerIdx || this.stuffShowed) return
    this.ixo.ixoForm.clearTimeout(this.#timer)
    // Replaces the long wait with the next chance to run, instead of calling `showStuff` from
    // within the loading callback or `enter`.
    this.#timer = this.ixo.ixoForm.setFrameout(0, this.showStuff, this)
  }

  #showStreak(hasWon: boolean) {
    const { appEnv, txtLib, cssLib } = this.ixo
    const { curWinCombo } = appEnv.data.ixos.Pool
    // A single win is no streak. From two on, the text appears and the players move up by 60 to
    // make room for it.
    const isShown = hasWon && curWinCombo > 1
    this.#item('HudWins').setText(isShown ? txtLib.当前连胜(curWinCombo) : '')
    this.#item('HudStarBox').setPos([cssLib.scrW / 2, resultRows(cssLib).stars - (isShown ? 60 : 0)])
  }

  /** Crowns the winner, and then shows badges and buttons. */
  showStuff() {
    if (this.stuffShowed) return
    this.stuffShowed = true
    const { ixo, winnerIdx: seat } = this
    const { appEnv, page } = ixo
    if (seat >= 0) {
      this.#halos[seat].showSpark(30)
      // The tilt leans the crown outwards by seat: negative for seat 0, positive for seat 1. It
      // follows the halo by 5 ticks.
      this.#crown.showCrown(this.#frame(seat), seat ? CROWN_TILT : -CROWN_TILT, 0, 35)
      // A missing stake becomes NaN, which is not above 0, so no chips fly.
      if (Number(this.#info?.chip) > 0) {
        const { effects } = appEnv
        const centre = [0, 0, 0]
        const chips = effectId(effects, PVP_Chip)
        // The chips fly from the loser's frame, `1 - seat`, to the winner's.
        effects.addPauseEftOnAt(chips, this.#frame(1 - seat), centre, this.#frame(seat), centre, 30)
      }
    }
    // The old timer has done its work by now, so its handle is free. `leave` thereby also stops
    // badges that have not been added yet.
    this.#timer = ixo.ixoForm.setFrameout(50, this.addBadges, this)
    fadeLater(this.#item('HudLine'), 10, EASE.out, 50)
    const home = this.#item('BtnHome')
    // Otherwise `BtnReset` stays hidden as `enter` left it, and the home button moves to the
    // middle: x = 400 on a screen 800 wide.
    if (this.#offersAgain) fadeLater(this.#item('BtnReset'), 0, EASE.brake, 75)
    else home.setPos([appEnv.scrSize[0] / 2, home.getPos()[1]])
    for (const button of [home, this.#item('BtnRounds')]) fadeLater(button, 0, EASE.brake, 75)
    page.tqz.Audio.play(page.genPageURL('audio/Game_win.wav'))
  }
  addBadges() {
    const { utBages, gameLogic } = this.ixo
    const seat = gameLogic.players.findIndex(player => player.isLocalPlayer)
    // A spectator has no local player, so `findIndex` gives -1 and the badges of seat 0 are shown.
    utBages.addBages(this.#item('HudBages'), utBages.genCommonBages(this.isWinner, Math.max(seat, 0)))
  }

  OnHomeClick() {
    this.#close(0)
  }
  OnRetryClick() {
    this.#close(1)
  }
  #close(again: 0 | 1) {
    const { appEnv } = this.ixo
    const { muOnline, faceToFace, mainUIDock } = appEnv
    // Skips a button that was not shown, since fading it out makes no sense.
    for (const id of ['BtnHome', 'BtnReset']) if (this.#item(id).getDisplay()) this.#item(id).fadeOut(10)
    this.#screen.closeGame()
    // Written for both menus and for both buttons, so that Home also clears a wish left from an
    // earlier match.
    for (const menu of [muOnline, faceToFace]) if (menu) menu.userWantAgain = again
    // A player is led back to his match from any screen. The menu must not wait until he closes that one.
    if (again && mainUIDock) appEnv.discardCoveredFrmTo(mainUIDock)
  }
}

export default (ixo: Ixo) => ixo.addState('stOverXSPvP', new stOverXSPvP(ixo))
