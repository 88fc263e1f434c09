import type { TextRun } from '#host/hud/types.ts'
import type { Handle } from '#host/types.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { EventFields } from '#pool/ui/app/usage/usage.ts'
import { EASE } from '#pool/ui/css/style.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { UserVO } from '../../game/rules/types.ts'
import type { StageRecord, StageScreen, Stars } from '../../game/story/stageRecord.ts'
import type { AimEnterVO } from '../aim/types.ts'
import type { StageOverVO } from '../match/result.ts'
import { TopBarScreen } from './topBarScreen.ts'

/** Reasons for starting a stage. */
export const Start = { first: 0, restart: 1, retry: 2, oneShot: 3, nextStage: -1 } as const
/** Ticks for which a restarted table is shown before the player can act. */
const RESTART_DELAY = 50

/**
 * Base of the screens that play a stage: attempts, the menu, the next stage
 * and the result. A variant adds `topItems` and says in `chooseNewRoundState` what follows a shot.
 *
 * An attempt: (`clearAttempt` →) `seatUsers` → `layTable` → `showStage` → `enterPlay` → … → `showResult`.
 */
export abstract class StoryScreen<Stage extends StageRecord = StageRecord>
  extends TopBarScreen
  implements StageScreen
{
  /** The start record of the running stage. */
  declare startVO: Stage
  protected override readonly initDelay: number = 5
  /** Name of the game in the usage log. */
  protected abstract readonly logName: string
  #playTimer: Handle = 0
  #phase: 'loading' | 'playing' | 'closing' = 'loading'

  constructor(ixo: Ixo, appEnv: AppEnv, startVO: Stage) {
    super(ixo, appEnv, startVO)
    startVO.ui = this
    // Stages are short, so each starts as soon as it can.
    ixo.gameEnv.startDelay = 0
  }

  protected override restartTapped() {
    this.resetGame()
  }
  override speedUpOn() {
    super.speedUpOn()
    this.appEnv.createUserFBLogVO('SpeedUp', { codeName: this.startVO.codeName })
  }
  getTime() {
    return 0
  }

  // ------------------------------------------------------------------------------------------------- attempts

  /** Returns why a stage cannot be played, or "". */
  protected faultOfStage(_stage: Stage) {
    return ''
  }
  #refuses(stage: Stage, then?: () => void) {
    const fault = this.faultOfStage(stage)
    if (!fault) return false
    this.appEnv.endBusy()
    this.appEnv.tell(this.appEnv.cssLib.txt.error.提示, `${stage.codeName}: ${fault}`, then)
    return true
  }

  protected beginPlay() {
    if (!this.#refuses(this.startVO, () => this.closeGame())) this.#startAttempt(Start.first)
  }
  #startAttempt(kind: number) {
    const { ixo, appEnv, startVO } = this
    const { gameEnv, gameLogic, ixoForm } = ixo
    this.#phase = 'playing'
    // The start record is used again for each visit, so data from the last one must be cleared.
    startVO.resetGame?.()
    this.gameResult = -2
    ixo.data.gameUsers = this.seatUsers()
    gameEnv.game.setUpdateTime(1)
    gameEnv.gameRule = startVO.rule
    gameLogic.listener = startVO
    startVO.ui = this
    startVO.logic = gameLogic
    this.layTable(kind)
    this.roundStart()
    appEnv.closePmt()
    this.showStage()
    appEnv.userActLogs.logGameStart(this.logMode, this.logName, {
      ...this.#stageFields(),
      lan: this.page.tqz.System.getProperty('Language'),
      reset: Math.max(kind, 0),
      ...this.startFields(),
    })
    if (kind) this.#playTimer = ixoForm.setFrameout(RESTART_DELAY, () => this.enterPlay(), this)
    else this.enterPlay()
  }

  /** Stops the game, lets `change` modify the table, and continues the same attempt, also from the result. */
  protected resumePlay(change: () => void) {
    if (this.#phase !== 'playing') return
    this.stopPlay()
    this.gameResult = -2
    this.parts.banner.infoList = []
    this.ixo.gameEnv.game.setUpdateTime(1)
    change()
    this.showStage()
    this.#playTimer = this.ixo.ixoForm.setFrameout(RESTART_DELAY, () => this.enterPlay(), this)
  }

  /** The player at this device, or a nameless one before the login. */
  protected ownUser(): UserVO & { photo?: string } {
    const { appEnv, page, ixo } = this
    const photo = page.genPageURL('ixo/Pool/images/ai.png')
    return appEnv.data.main.userInfo ?? { userId: 'NewPlayer', userName: ixo.txtLib.玩家, photo }
  }
  /** The players at the table. In a stage for one player, that is the stage's character. */
  protected seatUsers(): UserVO[] {
    return [this.startVO.aiUser ?? this.ownUser()]
  }
  protected layTable(kind: number) {
    const { gameLogic, page } = this.ixo
    gameLogic.initGame(kind)
    gameLogic.initRound({ round: 0, initState: { seed: Math.floor(page.tqz.random() * 65_536) } })
  }
  /** Prepares the HUD for a new attempt. */
  protected showStage() {
    const { ixo, startVO } = this
    const { topBox, talk } = this.parts
    const { subGame, aiUser } = startVO
    this.item('PveStageNum').setText(subGame ? ixo.gameLogic.stageTitle(subGame.stageIdx + 1) : '')
    talk.setUser(aiUser ?? this.ownUser())
    this.updateScore()
    if (!topBox.getDisplay() || topBox.requireAni(0).isFading() === 2) topBox.fadeIn(0, EASE.brake)
    this.showButtons()
    const tip = this.item('HudPlayTip')
    const text = startVO.getPlayTip?.(this)
    tip.setDisplay(0)
    if (!text) return
    tip.setText(text)
    tip.fadeIn(20)
    tip.requireAni(0).setPause(60)
  }
  override roundStart() {
    this.parts.banner.lastInfo = ''
    super.roundStart()
  }
  /** Enters the state in which the player acts. */
  protected enterPlay(turn: AimEnterVO = {}) {
    this.ixo.switchState(this.ixo.stAim, 0, turn)
  }

  /** Starts the stage again. This costs no cash. */
  override resetGame(kind: number = Start.restart) {
    if (this.#phase !== 'playing') return
    if (kind === Start.retry) this.logEnd()
    this.clearAttempt()
    this.#startAttempt(kind)
  }
  /** Ends everything that is running. The rules no longer judge a running shot. */
  protected clearAttempt() {
    const { ixo } = this
    const { stAim, stShootRun }: Partial<Ixo> = ixo
    this.stopPlay()
    this.parts.banner.infoList = []
    this.item('CamBox').setDisplay(0)
    stShootRun?.resetGame()
    ixo.gameLogic.resetGame?.()
    stAim?.resetGame()
  }
  protected stopPlay() {
    const { ixo } = this
    ixo.ixoForm.clearTimeout(this.#playTimer)
    // A pending switch is done first. Otherwise it would come after this one.
    ixo._switchState()
    ixo.switchState(null, 1)
  }

  /** Starts the next stage from the result. If that is locked or of another type, the map opens instead. */
  override nextGame() {
    const { subGame } = this.startVO
    const next = subGame?.story.subGames[subGame.stageIdx + 1]
    if (!next || next.locked) {
      this.closeGame()
      return
    }
    const loaded = () => {
      const stage = next.gameInfo
      if (this.#phase !== 'playing') return
      if (!stage) this.appEnv.tellLoadError(() => this.closeGame())
      else if (!this.#isSameKind(stage)) {
        next.notifyHubedView('StoryGame', 'StartNext', next)
        this.closeGame()
      } else if (!this.#refuses(stage, () => this.closeGame())) {
        const { stAim }: Partial<Ixo> = this.ixo
        const { isAR, groupId } = this.startVO
        this.logEnd()
        if (next.playCash > 0) next.story.games.updateCash(-next.playCash)
        next.notifyHubedView('StoryGame', 'StartNext', next)
        this.startVO = Object.assign(stage, { subGame: next, isAR, groupId })
        stAim?.nextGame()
        this.resetGame(Start.nextStage)
      }
    }
    next.loadGameInfo(loaded, this)
  }
  #isSameKind<Info extends { mode?: string }>(stage: Info): stage is Info & Stage {
    return stage.mode === this.startVO.mode
  }

  // ----------------------------------------------------------------------------------------------------- menu

  /** The texts that explain the stars. */
  protected starRows(): readonly TextRun[] | undefined {
    const { startVO } = this
    return startVO.getStarInfo?.(startVO.exStarInfo ? [1, 1] : undefined) ?? undefined
  }
  /** Shows the character's dialog, which explains the rules and the stars. */
  showChat(then?: () => void) {
    const { appEnv, startVO } = this
    const { codeName = '', aiUser, infoUser, rule, ruleInfo } = startVO
    // The dialog would cover half of the bar.
    this.setTopClear(true)
    appEnv.showPmt(appEnv.dlgTalk, {
      codeName,
      pic: aiUser?.userId ?? infoUser,
      talk: ruleInfo ?? rule.info,
      infoEx: rule.infoEx ?? this.starRows(),
      btn1: '确定',
      // The player may have left while the dialog was open.
      func: () => this.#phase === 'playing' && then?.(),
      funcObj: this,
      OnLeave: () => this.#phase === 'playing' && this.setTopClear(false),
    })
  }
  showMenu() {
    const { appEnv, startVO } = this
    appEnv.showPmt(appEnv.dlgTalk, {
      codeName: startVO.codeName ?? '',
      pic: startVO.infoUser,
      talkEx: this.starRows(),
      btn1: '退出',
      btn2: '取消',
      btn3: '重玩',
      func: (button: number) => this.OnQuitPmt(button),
      funcObj: this,
    })
  }
  /**
   * Handles the answer to the quit dialog: 1 leaves, 2 restarts. A tap outside of the buttons does nothing, since the
   * player would lose the price of the stage.
   */
  OnQuitPmt(button: number) {
    if (button === 2) this.resetGame()
    else if (button === 1) this.closeGame()
  }
  override goBack() {
    const { curState, stOverXS }: Partial<Ixo> = this.ixo
    if (this.#phase === 'playing' && (!curState || curState !== stOverXS)) this.showMenu()
    else this.closeGame()
  }

  // ------------------------------------------------------------------------------------------------------ end

  protected winStars(): Stars {
    return this.startVO.getWinStar?.() ?? [0, 0]
  }

  /** Shows the result in a state of its own, or in the character's dialog if the mode has no such state. */
  protected showResult(result: Pick<StageOverVO, 'gameResult' | 'starVO'> & Partial<StageOverVO>) {
    const { ixo, appEnv, startVO } = this
    const { stOverXS }: Partial<Ixo> = ixo
    const badges = result.badges ?? ixo.utBages.genCommonBages(1, 0)
    this.hideForResult()
    this.hideTop()
    if (stOverXS) {
      ixo.switchState(stOverXS, 0, { stageVO: startVO, badges, ...result })
      return
    }
    const won = result.gameResult === 1
    const { subGame, talks, aiUser, infoUser } = startVO
    this.stopPlay()
    ixo.gameEnv.aimObj.setDisplay(0)
    appEnv.showPmt(appEnv.dlgTalk, {
      codeName: startVO.codeName ?? '',
      pic: aiUser?.userId ?? infoUser,
      talk: talks?.[won ? 'userWin' : 'aiWin']?.[0],
      // The dialog covers the notice of a foul that has lost the game.
      info: won ? undefined : this.parts.banner.lastInfo,
      infoEx: (won && startVO.getStarInfo?.()) || undefined,
      ...this.endButtons(),
      gameResult: won ? 1 : -1,
      gameResultSound: (subGame?.def.sound ?? subGame?.story.def.sound)?.[won ? 'win' : 'fail'],
      starVO: result.starVO,
      bages: badges,
      ixo,
      func: (button: number) => this.overStateDone(button),
      funcObj: this,
    })
  }
  protected endButtons(): { btn1: string; btn2?: string } {
    return { btn1: '确定', btn2: '重玩' }
  }
  /** Handles the buttons of the character's dialog at the end. 0 is the second button. */
  overStateDone(button: number) {
    if (button) {
      this.closeGame()
      return
    }
    this.logEnd()
    this.resetGame()
  }

  protected override endPlay() {
    if (this.#phase === 'playing') this.logEnd()
    this.#phase = 'closing'
    this.stopPlay()
    this.hideTop()
  }

  // ------------------------------------------------------------------------------------------------ usage log

  protected get logMode() {
    return 'Story'
  }
  /** Fields that a screen adds when the start of an attempt is logged. */
  protected startFields(): EventFields {
    return {}
  }
  #stageFields(): EventFields {
    const { codeName, isAR, subGame, groupId } = this.startVO
    return { codeName, isAR, ...(subGame && { stageIdx: subGame.stageIdx, groupId }) }
  }
  protected logEnd() {
    const { startVO, gameResult: result, ixo } = this
    this.appEnv.userActLogs.logGameEnd(this.logMode, this.logName, {
      ...this.#stageFields(),
      codeName: startVO.codeName ?? startVO.rule.codeName,
      result,
      score: ixo.gameLogic.curScore,
      // Only after a win, since some conditions are already met before the first shot.
      starVO: result > 0 ? this.winStars() : [0, 0],
    })
  }
}
