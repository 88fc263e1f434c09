import type { Flag, Item, ItemDesc } from '#host/hud/types.ts'
import type { RoundUserBox } from '#pool/ui/css/boxes.ts'
import { EASE } from '#pool/ui/css/style.ts'
import { cupVideo } from '#pool/ui/dialogs/talk/cup.ts'
import type { GameState, Ixo } from '../../game/ixo.ts'
import {
  type MiniGameRules,
  type MiniGameStage,
  type MiniGameUI,
  LIVE_POINTS as POINTS,
} from '../../game/story/miniGameStage.ts'
import type { StageOverVO } from '../match/result.ts'
import { keepStageScore } from '../story/bestScore.ts'
import type { Award } from '../story/scoreQueue.ts'
import { ScoreScreen } from '../story/scoreScreen.ts'
import { COVER, SCORE_FILM, userButton } from './layout.ts'

/** The record with which the state of a mini-game is entered. */
export interface PlayEnterVO {
  placeCue: 0 | 1
  pickUp: 0 | 1
}
type Result = Pick<StageOverVO, 'gameResult' | 'starVO'> & Partial<StageOverVO>

/**
 * Base of the mini-games' screens. A mini-game has no shots: the character explains the rules, a single state then runs
 * until the end, and each event scores at once. A variant defines its `logic` and its `playState`.
 */
export abstract class MiniGameScreen<Stage extends MiniGameStage = MiniGameStage>
  extends ScoreScreen<Stage>
  implements MiniGameUI
{
  protected override readonly initDelay: number = 20
  protected override readonly clockWarning = 10_000
  protected override readonly popupsBelow = 100
  protected logName = 'TAP'
  /** Whether a picture covers the page while the scene changes. Games on the menus' own table don't need it. */
  protected readonly hasCover: boolean = true
  /** The result is decided, or the player has left. */
  gameOver = false
  #ruleShowed = false
  #isLeaving = false
  #videoDone: Flag = 0

  protected abstract override get logic(): MiniGameRules
  protected abstract get playState(): GameState<PlayEnterVO>

  // ------------------------------------------------------------------------------------------------------ HUD

  protected override barAtBottom() {
    return true
  }
  protected override menuImage() {
    return 'btn_back'
  }
  protected override topItems(): ItemDesc[] {
    return [...super.topItems(), userButton(this.ixo.cssLib, () => this.showChat())]
  }
  protected override _OnUICreated(box: Item) {
    super._OnUICreated(box)
    box.appendNewChild(SCORE_FILM)
    box.appendNewChild(COVER)
    box.requireItem('BtnReset').setDisplay(0)
    if (!this.barAtBottom()) return
    box.requireItem('HudTime').setPos([84, -24])
    box.requireItem('ImgCoin').setPos([50, this.startVO.showTime || this.startVO.timeLimit ? -84 : -36])
  }
  override showUI() {
    super.showUI()
    if (this.hasCover) this.item('CoverBox').setDisplay(1)
  }
  protected override showTable() {
    super.showTable()
    if (this.hasCover) this.item('CoverBox').fadeOut(0, EASE.brake)
  }

  // ---------------------------------------------------------------------------------------------------- start

  protected override showStage() {
    const { aiUser, isEdit } = this.startVO
    super.showStage()
    this.gameOver = false
    this.uiBox.requireItem<RoundUserBox>('UserPic').setUser(aiUser ?? this.ownUser())
    if (isEdit) this.parts.topBox.setDisplay(0)
  }
  /** Starts the game when the player has read the rules. */
  protected override enterPlay() {
    if (this.#ruleShowed) this.ixo.switchState(this.playState, 0, { placeCue: 0, pickUp: 0 })
    else this.showChat()
  }
  override showChat() {
    if (!this.gameOver) super.showChat(() => this.OnChatDone())
  }
  OnChatDone() {
    if (this.#ruleShowed || this.gameOver) return
    this.#ruleShowed = true
    this.enterPlay()
  }

  // ---------------------------------------------------------------------------------------------------- score

  protected override scoreText(score: number) {
    const { maxShot = 0 } = this.startVO
    return maxShot > 0 ? super.scoreText(score) : this.ixo.txtLib.ZUVOziv.得分(0, score)
  }
  /** Changes only the score that is shown, not that of the rules. */
  addScore(points: number) {
    this.scoreFxShow({ text: '', points })
  }
  /** Shows the pop-ups of one event. The first appears at once, even if others are still visible. */
  addScoreHud(...awards: readonly Award[]) {
    this.queue.begin()
    this.#add(awards)
  }
  #add(awards: readonly Award[]) {
    if (this.gameOver) return
    for (const award of awards) this.queue.add(award)
    this.queue.whenDone(() => this.scoreFxDone())
  }
  layAgain() {
    if (this.gameOver) return
    this.resumePlay(() => this.logic.initRound({ round: 0, initState: { seed: 0 } }))
  }
  /** Called when the last pop-up of an event has disappeared. */
  protected scoreFxDone() {}

  override ballDroped(ball: number) {
    const { startVO } = this
    const { 落袋奖励, 白球落袋 } = this.ixo.txtLib.ZUVOziv
    super.ballDroped(ball)
    if (ball > 0) {
      this.addScoreHud({ text: 落袋奖励(1, POINTS.pot), points: POINTS.pot })
      startVO.OnUserDrop?.()
    } else {
      this.addScoreHud({ text: 白球落袋(POINTS.cueBall), points: POINTS.cueBall })
      startVO.OnUserFoul?.()
    }
  }
  override getBomb() {
    super.getBomb()
    this.addScoreHud({ text: this.ixo.txtLib.ZUVOziv.触发炸弹(POINTS.bomb), points: POINTS.bomb, red: true })
    this.startVO.OnUserBomb?.()
  }
  getBombWall() {
    super.getBomb()
    this.addScoreHud({ text: String(POINTS.laserWall), points: POINTS.laserWall, red: true })
    this.startVO.OnUserBombWall?.()
  }
  /** The rules have counted the coin before this is called. */
  override getCoin(time: number) {
    super.getCoin(time)
    this.queue.begin()
    this.payAllCoins()
    this.#add([{ text: this.ixo.txtLib.ZUVOziv.金币奖励(1, POINTS.coin), points: POINTS.coin, coins: 1 }])
    this.startVO.OnUserCoin?.()
  }
  protected override coinSeriesStart(time: number) {
    return time
  }

  // ------------------------------------------------------------------------------------------------------ end

  protected override timeUp() {
    this.showOverState({}, 1)
  }
  override showOverState(_rndVO?: object, timeOut: Flag = 0, videoDone: Flag = 0) {
    if (this.gameOver) return
    this.gameOver = true
    this.#videoDone = videoDone
    this.queue.abandon()
    this.stopPlay()
    this.endStage(!timeOut && !!(this.startVO.checkWin?.() ?? this.isWonByRules()))
  }
  /** Whether a game is won, for stages without a `checkWin`. */
  protected isWonByRules(): boolean {
    return this.logic.gameEnd === 1
  }
  /** Whether the film for a new best score is shown. `best`: the best score before this game. */
  protected showsBestFilm(_won: boolean, best: number): boolean {
    return best > 0
  }

  /** Stores a win before the film starts, so that it counts even if the player leaves during the film. */
  protected override showResult(result: Result) {
    const { gameResult, score = 0, hiScore = 0 } = result
    const [bages] = this.logic.playerBages
    const won = gameResult === 1
    const isRecord = this.startVO.hiScore && score > hiScore && this.showsBestFilm(won, hiScore)
    if (!this.logic.totalCoin) bages.allCoins = 0
    if (isRecord && won) bages.newRecord = 1
    if (isRecord && !this.#videoDone) this.#playFilm(() => super.showResult(result))
    else super.showResult(result)
  }
  #playFilm(done: () => void) {
    const layer = this.item('HudScoreVideo')
    const video = layer.requireObj()
    video.onVideoLoadDone = () => {
      layer.fadeIn(0, EASE.linear)
      video.play()
    }
    video.onVideoPlayDone = () => {
      layer.fadeOut(0, EASE.linear)
      if (!this.#isLeaving) done()
    }
    video.openVideo(cupVideo('hiscore', this.appEnv.cssLib))
    this.page.tqz.Audio.play('audio/Game_win.wav')
  }
  protected override endButtons() {
    return { btn1: '确定' }
  }

  /** Asks whether the player wants to quit. The game goes on meanwhile. */
  override showMenu() {
    if (!this.gameOver) this.askToQuit(() => this.closeGame())
  }
  override goBack() {
    if (this.gameOver) this.closeGame()
    else super.goBack()
  }
  protected override endPlay() {
    const { codeName, hiScore, subGame } = this.startVO
    // An endless game only ends when the player leaves, so its score is stored here.
    if (this.#ruleShowed && !this.gameOver && subGame?.def.isEndless && hiScore && codeName)
      keepStageScore(this.appEnv, codeName, this.logic.curScore)
    this.gameOver = this.#isLeaving = true
    super.endPlay()
    if (this.hasCover) this.item('CoverBox').fadeIn(20, EASE.linear)
  }
  protected override closeScreen() {
    this.startVO.roomUI?.loadInfo()
    super.closeScreen()
  }
}

/** The screen, for states that are only loaded in mini-games. */
export function miniGameOf({ uiGameUI }: Ixo): MiniGameScreen {
  if (uiGameUI instanceof MiniGameScreen) return uiGameUI
  throw new Error('this state needs the screen of a mini-game')
}
