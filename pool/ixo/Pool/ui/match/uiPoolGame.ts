import type { Handle } from '#host/types.ts'
import type { HubEvent } from '#pool/data/hub/data_viewhub.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { GameEnd, Match } from '../../game/match.ts'
import type { StartVO } from '../../game/screen.ts'
import { OfflineFlow } from './offline.ts'
import { OnlineFlow } from './online.ts'
import { MatchPage } from './page.ts'
import { type EarnedVO, POPUP_GAP } from './popups.ts'
import { offlineResult } from './result.ts'
import { someStates } from './states.ts'
import { logEnd, logRound } from './usage.ts'

/** Steps of the table in one tick while the player cannot wait. */
const FAST = 6

/**
 * A match of two: against the computer, beside a friend, or online. It starts the game, chooses who plays next after each
 * shot, and ends in the result. What is on the page besides the table is `MatchPage`'s.
 */
export class uiPoolGame extends MatchPage {
  protected override readonly initDelay = 5
  /** Wins in a row before this game. */
  curWinCombo = 0

  readonly #online: OnlineFlow | null = null
  #overTimer: Handle = 0

  #offline!: OfflineFlow

  constructor(ixo: Ixo, appEnv: AppEnv, startVO: StartVO) {
    super(ixo, appEnv, startVO)
    const { dataGame } = this
    if (dataGame) this.#online = new OnlineFlow(this, dataGame, Math.max(startVO.round ?? 0, 0))
    dataGame?.addHubView('GameEnd', this, this.OnGameEndMsg)
  }
  protected override _createUI() {
    const box = super._createUI()
    this.#offline = new OfflineFlow(this.ixo, this, box.topBox)
    return box
  }

  override showUI() {
    super.showUI()
    this.hud.bgBox.fadeIn(0, 3)
  }
  override _OnFrmShowed() {
    const { ixo, hud } = this
    this.curWinCombo = ixo.appEnv.data.ixos.Pool.curWinCombo
    hud.bgBox.setDisplay(0)
    super._OnFrmShowed()
  }

  // -------------------------------------------------------------------------------------------------- start

  override startAR() {
    this.hud.bgBox.fadeOut(0, 3)
    super.startAR()
  }
  protected beginPlay() {
    if (this.#online) this.#online.enter()
    else this.#offline.start()
  }

  // ------------------------------------------------------------------------------------------ from shot to shot

  override roundStart() {
    const { gameLogic } = this.ixo
    this.top.markSeat(gameLogic.curPlayerIdx)
    this.bars.show()
    this.top.checkOnline()
    gameLogic.logAimStart()
  }
  override ballDroped(ball: number) {
    this.bars.ballDroped(ball)
  }

  override chooseNewRoundState() {
    const { ixo, page } = this
    const { gameLogic, gameEnv, ixoForm } = ixo
    const vo: EarnedVO = gameLogic.newRndVO
    const popups = this.popups
    popups.waitFX = 0
    page.tqz.DBOut(`>>>Choose new round: ${page.tqz.toJSON(vo)}`)
    gameEnv.game.setUpdateTime(1)
    popups.showEarned(vo, gameLogic.curCombo)
    if (vo.gameEnd) {
      const pause = (popups.waitFX + 1) * POPUP_GAP
      if (popups.waitFX) this.#overTimer = ixoForm.setTimeout(pause, () => this.showOverState(vo), this)
      else this.showOverState(vo)
      return
    }
    this.roundStart()
    if (this.#online?.endedHere()) logRound(ixo, { gameEnd: 1 })
    else logRound(ixo, { sync: (this.#online ?? this.#offline).nextTurn(vo) })
  }
  /** A word of praise, in characters of the picture font. */
  addScoreHud(text: string, _score?: number, _time?: number, func?: (() => unknown) | null, red?: unknown) {
    this.popups.addScoreHud(text, func, red)
  }

  override enterWaitSyncState() {
    const { ixo, dataGame, page } = this
    const { stWaitSync } = someStates(ixo)
    if (dataGame && stWaitSync) {
      ixo.switchState(stWaitSync, 0, {})
      return 0
    }
    page.tqz.trap('there is nobody to wait for')
    return -1
  }

  // ---------------------------------------------------------------------------------------------------- end

  override showOverState(rndVO: { winner?: string | null }) {
    const { ixo, hud, startVO, dataGame, curWinCombo } = this
    const { gameLogic, gameEnv, ixoForm } = ixo
    const { stOverXSPvP, stOverOffline } = someStates(ixo)
    ixoForm.clearTimeout(this.#overTimer)
    if (gameLogic.isSnk) this.bars.initBoxAllBall()
    gameEnv.game.setUpdateTime(0)
    for (const item of [hud.btnSpeed, hud.menuBG, hud.chatBG, hud.rndListBG]) item.setDisplay(0)
    if (dataGame) {
      if (stOverXSPvP) ixo.switchState(stOverXSPvP, 0, Object.assign(rndVO, { curWinCombo }))
    } else if (ixo.stOverXS) {
      hud.topBox.adFade.fadeOut(0, 3)
      const over = offlineResult(ixo, rndVO.winner ?? null, startVO)
      this.gameResult = over.gameResult
      ixo.switchState(ixo.stOverXS, 0, over)
    } else if (stOverOffline) ixo.switchState(stOverOffline, 0, rndVO)
  }

  /** Leaves the match; one that is online and not live goes on later. */
  protected override endPlay() {
    const { ixo, hud, dataGame } = this
    if (ixo.gameLogic) logEnd(ixo, dataGame, this)
    someStates(ixo).stVoice?.leave(null)
    if (hud.topBox.getDisplay()) hud.topBox.adFade.fadeOut(0, 3)
    super.endPlay()
    ixo.ixoForm.clearTimeout(this.#overTimer)
  }
  protected override closeScreen() {
    this.hud.bgBox.setDisplay(1)
    super.closeScreen()
  }
  OnGameEndMsg(event: HubEvent<Match, 'GameEnd'>, vo: GameEnd) {
    if (event === 'ForceEnd') this.showOverState(vo)
  }

  /** Takes the last stroke of snooker back. */
  _undoGame(_type: number) {
    if (!this.#offline.undo()) return
    this.banner.infoList = []
    this.gameResult = -2
  }

  speedUpOn() {
    this.hud.btnSpeed.setDisplay(0)
    this.ixo.gameEnv.game.setUpdateTime(FAST)
  }

  protected keepPosition() {
    this.#offline.keepPosition()
  }
  protected seatOf(userId: string) {
    return this.#online?.userIdHash[userId]
  }
  override gotoRound(round: number, waitStart?: unknown, isVCR?: unknown) {
    this.#online?.gotoRound(round, waitStart, isVCR)
  }
  override gotoNextRound(): 0 | 1 {
    return this.#online?.gotoNextRound() ?? 0
  }
}

declare module '../../game/ixo.ts' {
  interface Ixo {
    uiPoolGame: typeof uiPoolGame
  }
}
export default (ixo: Ixo) => {
  ixo.uiPoolGame ??= uiPoolGame
  ixo.uiGameUIClass ??= uiPoolGame
}
