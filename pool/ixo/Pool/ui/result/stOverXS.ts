/*
 * Builds the result box once in init and refills it in enter from the StageOverVO of the finished
 * game. That value is stored first, because the getters and the show methods read it. #reset then
 * hides and moves back the parts before title, score, summary and outcome are filled in. A win
 * leads on to badges, the cash gate and the next stage; other outcomes lead to the undo offer. One
 * CashGate serves the stage price, the ads and the rating prompt, while the button handlers pass
 * control back to the game's screen.
 */
import type { Item } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import { grouped } from '#pool/ui/app/format/grouped.ts'
import type { LogKey } from '#pool/ui/app/usage/keys.ts'
import { EASE } from '#pool/ui/css/style.ts'
import { TINTS } from '#pool/ui/css/veil.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import type { StageOverVO } from '../match/result.ts'
import { effectId } from '../match/scoreEffects.ts'
import { detachTable } from '../shot/detach.ts'
import { CashGate } from './cash.ts'
import { BADGES_H, cashRun, findOver, type OverBox, overLayout, resultRows, rotationOf } from './layout.ts'
import { RatePrompt, winsOf } from './rating.ts'
import { fadeLater, StarSpark } from './star.ts'
import { btnOver147King, btnOverPlayers, btnOverQuick, type Suggestion } from './suggest.ts'

/**
 * Used both for the label that #reset writes on the button and for the amount paid out, so the two
 * cannot differ.
 */
const FREE_CASH = 500
const VIDEO_CASH = 1000
/** Scale of the home button when it is the only one. */
const ALONE = 1.3

/** The result of a game on this device, with stars, points, badges and buttons. */
class stOverXS implements GameState<StageOverVO> {
  readonly name = 'stOverXS'
  deadOut: 0 | 1 = 0
  /**
   * Set in init, while initVO is set in enter. The stageVO getter fails before the first enter.
   */
  uiBox!: OverBox
  initVO!: StageOverVO
  #gate!: CashGate
  #rate!: RatePrompt
  #spark = 0
  #badgeTimer: Handle = 0
  #btnQuick!: Suggestion
  #btnPlayers!: Suggestion
  #btnKing!: Suggestion

  constructor(readonly ixo: Ixo) {}

  private get screen() {
    return this.ixo.uiGameUI
  }
  private get stageVO() {
    return this.initVO.stageVO
  }
  /**
   * May be missing, so callers use optional chaining and need a path without ads.
   */
  private get ads() {
    return this.ixo.page.tqz.AdSystem
  }

  init(ixo: Ixo) {
    const { appEnv, cssLib, gameUIBox, page } = ixo
    this.uiBox = findOver(
      gameUIBox.appendNewChild(
        overLayout(
          cssLib,
          {
            home: () => this.OnHomeClick(),
            retry: () => this.screen.resetGame?.(2),
            next: () => this.OnNextClick(),
            addCash: () => this.OnAddCashClick(),
            freeCash: () => this.OnFreeCashClick(),
            undo: () => this.screen.undoGame?.(2),
            starInfo: () => this.showStarInfo(),
          },
          page.tqz.random,
        ),
      ),
    )
    // The gate takes the finished box, so it is made after uiBox. The rating prompt pays its cash
    // through the same gate.
    this.#gate = new CashGate(ixo, this.uiBox)
    this.#rate = new RatePrompt(ixo, (act, cash) => this.#gate.add(act, cash))
    this.#spark = effectId(appEnv.effects, StarSpark)
    const box = this.uiBox
    const framed = appEnv.RandomVersion <= 2
    this.#btnQuick = box.appendNewChild(btnOverQuick(ixo, framed, () => this.go2Quick()))
    this.#btnPlayers = box.appendNewChild(btnOverPlayers(ixo, () => this.go2Players()))
    this.#btnKing = box.appendNewChild(btnOver147King(ixo, () => this.go2King147()))
    // The subscription lasts from init to free, not just while this state is current, which is why
    // OnLogNotify checks curState.
    appEnv.data.main.addHubView('Log', this, this.OnLogNotify)
  }

  free() {
    this.deadOut = 1
    this.ixo.appEnv.data.main.removeHubView('Log', this)
  }

  // -------------------------------------------------------------------------------------------- start and end

  enter(_before: GameState | null, vo: StageOverVO) {
    const { ixo, uiBox, screen } = this
    const { gameEnv, page } = ixo
    this.initVO = vo
    // Clears what the previous result left in the gate. Without a next stage #offerNext returns
    // early, and the test for the free cash button would otherwise read an old lock.
    this.#gate.cashLocked = this.#gate.playCash = 0
    screen.hideForResult()
    detachTable(ixo)
    gameEnv.aimObj.setDisplay(0)
    // Dims the table.
    gameEnv.sceneLayer.getSunLight().setEnable(0)
    // Must run before the show methods: they reveal parts and shift some of them from the places
    // set here.
    this.#reset()
    uiBox.fadeIn(0, EASE.brake)
    this.#showStage()
    this.#showScore()
    this.#showSummary()
    this.#showResult()
    // Tested after #showResult, because #offerNext has the gate check the cash there. A locked
    // next stage already offers its own video button, so the free cash button is left out then.
    if (!this.#gate.cashLocked && ixo.cssLib.scrH >= 1200 && this.ads?.hasRewardedVideo?.())
      fadeLater(uiBox.btnFreeCash, 0, EASE.brake, 8)
    rotationOf(uiBox.imgGlow).startAni(2, [0, 0, 0.01 + 0.01 * page.tqz.random()], 0)
    page.tqz.Audio.play(page.genPageURL('audio/Game_win.wav'))
  }
  leave(_next: GameState | null) {
    const { ixo, uiBox } = this
    // The badges come from a frame timer. If the player leaves within its five ticks, addBadges
    // must not fill a box that is fading out.
    ixo.ixoForm.clearTimeout(this.#badgeTimer)
    detachTable(ixo)
    // Restores the light that enter switched off, so the next state finds the table lit.
    ixo.gameEnv.sceneLayer.getSunLight().setEnable(1)
    this.#btnKing.requireObj('Film').pause()
    uiBox.fadeOut(0, EASE.inOut)
  }

  /** Hides all parts of the result, and moves them back to their places. */
  #reset() {
    const { uiBox: box, ixo } = this
    const { scrW, scrH } = ixo.cssLib
    const middle = scrW / 2
    // A missing score becomes -1, since 0 is a valid score that needs its row. A summary claims
    // the same room even without a score.
    const { gameResult, score = -1, fillSummary } = this.initVO
    const rows = resultRows(ixo.cssLib, {
      hasBadges: gameResult === 1,
      hasScore: score >= 0 || !!fillSummary,
    })
    box.boxStage.setPos([middle, rows.title])
    box.hudStarBox.setPos([middle, rows.stars])
    for (const item of [box.imgGlow, box.imgWarmth]) item.setPos([middle, rows.stars - scrH / 8])
    box.hudBages.setPos([0, rows.badges])
    box.hudBages.clearItems()
    box.hudLine.setPos([middle, rows.line])
    box.btnBox.setPos([middle, rows.keys])
    const buttons = [box.btnHome, box.btnReset, box.btnNext, box.btnVideo, box.btnUndoBig, box.btnFreeCash]
    for (const item of [
      ...buttons,
      ...box.stars,
      box.imgCup,
      box.imgGlow,
      box.imgWarmth,
      box.hudBG,
      box.hudLine,
      box.hudCashValue,
    ])
      item.setDisplay(0)
    // #suggest moves items relative to where they stand. Without the fresh positions set in this
    // method, the stars and badges would climb another 100 with each suggestion.
    for (const item of [this.#btnQuick, this.#btnPlayers, this.#btnKing]) {
      item.setDisplay(0)
      item.setPos([middle, rows.badges + BADGES_H + 10])
    }
    // Undoes the centred, enlarged home button that #showResult uses when there is no retry.
    box.btnHome.setPos([-220, 0])
    box.btnHome.setScale(1)
    box.txtFreeCash.setText(ixo.txtLib.免费钞票)
    box.btnFreeCash
      .requireItem('TxtFreeCash2')
      .setTextEx([cashRun(24), { t: ` ${FREE_CASH}`, font_size: 22, style: 'b', av: 1 }])
  }

  #showStage() {
    const { uiBox, ixo } = this
    const { subGame } = this.stageVO
    // stageIdx counts from 0 and the title from 1, so stageIdx 0 asks for title 1.
    const label = subGame ? ixo.gameLogic.stageTitle(subGame.stageIdx + 1) : this.#outcome()
    uiBox.boxStage.setDisplay(label ? 1 : 0)
    uiBox.txtStage.setText(label)
  }
  /**
   * A given title wins over a winner's name, and that over the plain win or loss text. A
   * gameResult other than 1 or -1 yields an empty label, for which #showStage hides the box.
   */
  #outcome() {
    const { gameResult, winnerName, title } = this.initVO
    const { 结果胜利, 结果失败, 结果胜者 } = this.ixo.txtLib
    if (title) return title
    if (winnerName) return 结果胜者(winnerName)
    return gameResult === 1 ? 结果胜利 : gameResult === -1 ? 结果失败 : ''
  }
  #showSummary() {
    const { boxDefeat } = this.uiBox
    const { fillSummary } = this.initVO
    // Hidden before the early return, so that a summary from an earlier game does not stay
    // visible. The old children are cleared because fillSummary may append to the box.
    boxDefeat.setDisplay(0)
    if (!fillSummary) return
    boxDefeat.clearChildren()
    fadeLater(boxDefeat, 1, EASE.brake, 7)
    fillSummary(boxDefeat, 8)
  }
  #showScore() {
    const { uiBox: box, ixo, initVO } = this
    const { score = -1, hiScore = 0, getHiScore } = initVO
    const { 获得最高分, 最高分 } = ixo.txtLib.ZUVOziv
    box.hudScore.setDisplay(0)
    box.hudHiScore.setDisplay(0)
    // Both score boxes are already hidden here, so a negative or missing score leaves them so.
    if (score < 0) return
    box.txtScore.setText(grouped(score))
    box.txtHiScore.setText(getHiScore ? 获得最高分 : 最高分(hiScore))
    const [bages] = ixo.gameLogic.playerBages
    // Marked before #showResult starts the timer for addBadges, so the record is noted by the time
    // the badges are generated.
    if (getHiScore && bages) bages.newRecord = 1
    fadeLater(box.hudScore, 1, EASE.brake, 7)
    fadeLater(box.hudHiScore, 1, EASE.brake, 7)
  }

  // ---------------------------------------------------------------------------------------------- the outcome

  #showResult() {
    const { uiBox: box, initVO, ixo, screen } = this
    const { gameResult, starVO } = initVO
    const won = gameResult === 1
    box.hudBG.setColor(won ? TINTS.gold : gameResult === -1 ? TINTS.red : TINTS.blue)
    fadeLater(box.hudBG, 2, EASE.in, 2)
    // A match between two people at one device has a cup instead of stars.
    const stars = initVO.winnerName ? [] : box.stars
    if (initVO.winnerName)
      for (const item of [box.imgGlow, box.imgWarmth, box.imgCup]) fadeLater(item, 0, EASE.brake, 2)
    // Any win lights the first star; the other two depend on starVO[0] and starVO[1]. With starVO
    // [1, 0] the first and middle stars light up. Star 1 appears after 3 ticks and sparks after 3
    // and 5, so the stars follow each other.
    for (const [i, star] of stars.entries()) {
      const on = won && (i === 0 || starVO[i - 1])
      star.showStar(on, 2 + i)
      if (!on) continue
      for (const pause of [2 + i, 4 + i])
        ixo.appEnv.effects.addPauseEftOn(this.#spark, star, [0, 0, 0], 0, pause)
    }
    if (screen.resetGame) fadeLater(box.btnReset, 0, EASE.brake, 8)
    else {
      box.btnHome.setPos([0, 0])
      box.btnHome.setScale(ALONE)
    }
    fadeLater(box.btnHome, 0, EASE.brake, 8)
    fadeLater(box.hudLine, 1, EASE.out, 5)
    // Covers a loss as well as a result that is neither win nor loss. Such games get no badges and
    // no next button.
    if (!won) {
      this.#offerUndo()
      return
    }
    fadeLater(box.imgWarmth, 0, EASE.brake, 4)
    // Its rays come from the middle star.
    if (starVO[0]) fadeLater(box.imgGlow, 0, EASE.brake, 4)
    this.#badgeTimer = ixo.ixoForm.setFrameout(5, this.addBadges, this)
    this.#offerNext()
  }
  #offerUndo() {
    const { uiBox: box, ixo, screen } = this
    if (!screen.undoGame) return
    const logic = ixo.gameLogic
    // Keeps an undoVO that is already set and takes curUndoVO only when there is none.
    logic.undoVO ??= logic.curUndoVO
    // A negative count is treated as 0, and 0 hides the number. The button itself depends on
    // undoVO, not on the count.
    const count = Math.max(logic.undoCount, 0)
    box.btnUndoBig.setEnable(logic.undoVO ? 1 : 0)
    box.txtUndo.setText(count)
    box.txtUndo.setDisplay(count ? 1 : 0)
    fadeLater(box.btnUndoBig, 0, EASE.brake, 8)
  }
  /** Shows the button for the next stage, or for a video if the player does not have enough cash. */
  #offerNext() {
    const { uiBox: box } = this
    const { subGame } = this.stageVO
    if (!subGame) return
    const gate = this.#gate
    // The price goes in before the check, and cashLocked is read after it to pick one of the two
    // buttons. Both sit on the same box and were hidden by #reset.
    gate.playCash = subGame.story.def.playCash
    gate.checkShowCash()
    box.btnNext.setEnable(1)
    fadeLater(gate.cashLocked ? box.btnVideo : box.btnNext, 0, EASE.brake, 7)
    fadeLater(box.hudCashValue, 0, EASE.brake, 7)
    this.#checkShowModes()
  }
  /** Suggests push notifications or other game modes to a player who often wins. */
  #checkShowModes() {
    const { ixo } = this
    const { page, gameLogic, appEnv, cssLib } = ixo
    const wins = winsOf(ixo)
    const enough = gameLogic.winsBeforeReminder
    // Equality makes the first call happen at one win count, while the token is tried at every
    // later win from enough + 2. With enough at 3, that is win 3 and then win 5 onwards.
    if (wins === enough) appEnv.initPushAlam()
    if (wins > enough + 1) this.#sendToken()
    if (cssLib.scrH < 1000) return
    // Snooker mode suggests from the fifth win, other modes from the fifteenth. Screens lower than
    // 1000 have no room for the card.
    if (page.isSnkMode && wins > 4) this.#suggest(this.#btnKing)
    else if (!page.isSnkMode && wins > 14) this.#suggest(this.#btnQuick)
  }
  #sendToken() {
    const { appEnv, page } = this.ixo
    const { clientInfo, data } = appEnv
    // The push service is asked only if no id is stored. Storing the new id before sending it
    // makes later calls return early, so the same token is not sent after each win.
    const deviceId = clientInfo.deviceId || page.tqz.PushService?.getRemoteToken()
    if (clientInfo.deviceId || !deviceId) return
    clientInfo.deviceId = deviceId
    data.editUserInfo.NTSetUserInfo({ deviceType: page.tqz.System.getProperty('DeviceType'), deviceId })
  }
  /** Shows a suggestion, and moves the other items to make room for it. */
  #suggest(button: Suggestion) {
    const { uiBox: box, ixo } = this
    const { scrH, uiBottomGap } = ixo.cssLib
    const up = (item: Item) => {
      const [x, y] = item.getPos()
      item.setPos([x, y - 100])
    }
    for (const item of [box.boxStage, box.hudBages, box.hudStarBox, box.imgGlow, box.imgWarmth]) up(item)
    box.hudLine.setDisplay(0)
    const [x, y] = box.btnBox.getPos()
    // Moves the buttons down by 50, but not past the bottom margin. With scrH 1200 and a gap of 30
    // the limit is 1060, so y 1030 becomes 1060 instead of 1080.
    box.btnBox.setPos([x, Math.min(scrH - uiBottomGap - 110, y + 50)])
    button.show()
  }

  addBadges() {
    const { utBages, gameLogic } = this.ixo
    // findIndex gives -1 when no player is local; the first seat is used then.
    const seat = gameLogic.players.findIndex(player => player.isLocalPlayer)
    utBages.addBages(this.uiBox.hudBages, utBages.genCommonBages(0, Math.max(seat, 0)))
  }

  // -------------------------------------------------------------------------------------------------- buttons

  OnHomeClick() {
    // The same callback goes to the rating prompt and to the fallback. When checkShow2Mark returns
    // true, closing is left to the prompt, so it must not also happen here.
    const close = () => this.screen.closeGame()
    if (!this.#rate.checkShow2Mark(close)) close()
  }
  OnNextClick() {
    const { uiBox, screen } = this
    const { subGame } = this.stageVO
    // Blocks a second tap while the next stage or the rating prompt opens. #offerNext enables the
    // button again.
    uiBox.btnNext.setEnable(0)
    // After the last stage there is no next entry: with ten stages, stageIdx 9 looks up index 10
    // and goes home instead.
    if (!subGame?.story.subGames[subGame.stageIdx + 1]) {
      this.OnHomeClick()
      return
    }
    const next = () => screen.nextGame?.()
    if (!this.#rate.checkShow2Mark(next)) next()
  }
  OnAddCashClick() {
    const { ads } = this
    // Cash is added before moving on. With a rewarded video this waits for the reward callback;
    // otherwise it runs at once, so a player without a video can still continue.
    const grant = (act: string | null) => {
      this.#gate.add(act, VIDEO_CASH)
      this.OnNextClick()
    }
    if (ads?.hasRewardedVideo?.()) {
      // The callback is set before the video starts, so it is in place when the reward arrives.
      ads.onRewarded = () => grant('VideoAD')
      ads.showRewardedVideo?.()
      return
    }
    ads?.popup?.()
    grant(ads ? 'WallAD' : null)
  }
  OnFreeCashClick() {
    const { ads, uiBox } = this
    // Hidden whatever happens next, so the offer can be taken once per result.
    uiBox.btnFreeCash.setDisplay(0)
    if (!ads?.hasRewardedVideo?.()) return
    ads.onRewarded = () => this.#gate.add('FreeCash', FREE_CASH)
    ads.showRewardedVideo?.()
  }

  // --------------------------------------------------------------------------------------- to another part of the app

  #leaveTo(target: '147King' | 'Quick' | 'Friends', go: (() => void) | null | undefined) {
    // Read before the game is closed, because the log entry below still needs the stage.
    const { ixo, stageVO, screen } = this
    const { subGame, groupId } = stageVO
    screen.closeGame()
    // The game closes even if the target is not available, but then nothing is logged.
    if (!go) return
    go()
    // For the card that appears from the fifth win, the count starts at 5 - 4 = 1.
    const showCount = winsOf(ixo) - 4
    const { codeName, stageIdx } = subGame ?? {}
    ixo.appEnv.createUserFBLogVO('OverSkip', { target, codeName, showCount, stageIdx, groupId })
  }
  go2King147() {
    const map = this.ixo.appEnv.gameFrame.ownerUI
    this.#leaveTo('147King', map?.showGroupById && (() => map.showGroupById?.('Zell147King', 1)))
  }
  go2Quick() {
    const { mainUIDock } = this.ixo.appEnv
    this.#leaveTo('Quick', mainUIDock && (() => mainUIDock.OnTabCheck({ tabIdx: 0 }, 'Quick')))
  }
  go2Players() {
    const { mainUIDock } = this.ixo.appEnv
    this.#leaveTo('Friends', mainUIDock && (() => mainUIDock.OnTabCheck({ tabIdx: 2 })))
  }

  /** Explains the stars. */
  showStarInfo() {
    // The first text found is used: a fixed one, then one computed by the stage, then that of the
    // result. Since getStarInfo is taken off its object here, call gives it back its `this`.
    const { starInfo, exStarInfo, getStarInfo } = this.stageVO
    const runs =
      starInfo ??
      (exStarInfo ? getStarInfo?.call(this.stageVO, [1, 1]) : getStarInfo?.call(this.stageVO)) ??
      this.initVO.starInfo
    if (runs) this.ixo.appEnv.dlgNotify.showNotifyEx(runs)
  }
  /** Called when the player returns to the app. His cash has grown in the meantime. */
  OnLogNotify(event: LogKey) {
    const { ixo } = this
    // The event also arrives while another state is current, and the gate's buttons must not
    // change then.
    if (event === 'AppSwitchBack' && ixo.curState === this) this.#gate.checkShowCash()
  }
}

/**
 * Adds the state to the Ixo type, under the same name that addState receives below.
 */
declare module '../../game/ixo.ts' {
  interface Ixo {
    stOverXS: stOverXS
  }
}
export default (ixo: Ixo) => ixo.addState('stOverXS', new stOverXS(ixo))
