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

/** Why a stage starts. */
export const Start = { first: 0, restart: 1, retry: 2, oneShot: 3, nextStage: -1 } as const
/** Ticks for which a restarted table is seen before play goes on. */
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
  /** Of the running stage. */
  declare startVO: Stage
  protected override readonly initDelay: number = 5
  /** The game's name in the usage log. */
  protected abstract readonly logName: string
  #playTimer: Handle = 0
  #phase: 'loading' | 'playing' | 'closing' = 'loading'

  constructor(ixo: Ixo, appEnv: AppEnv, startVO: Stage) {
    super(ixo, appEnv, startVO)
    startVO.ui = this
    // Stages are short and many: each starts as soon as it can.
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

  /** Why the stage cannot be played; "" when it can. */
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
    // The map keeps a stage's record, with what it has noted of the last visit.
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

  /** Stops play, lets `change` alter the table, and goes on with the same attempt; also from the result. */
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

  /** The player at this device. */
  protected ownUser(): UserVO & { photo?: string } {
    const { appEnv, page, ixo } = this
    const photo = page.genPageURL('ixo/Pool/images/ai.png')
    return appEnv.data.main.userInfo ?? { userId: 'NewPlayer', userName: ixo.txtLib.玩家, photo }
  }
  /** Who plays; a stage for one is played in its character's name. */
  protected seatUsers(): UserVO[] {
    return [this.startVO.aiUser ?? this.ownUser()]
  }
  protected layTable(kind: number) {
    const { gameLogic, page } = this.ixo
    gameLogic.initGame(kind)
    gameLogic.initRound({ round: 0, initState: { seed: Math.floor(page.tqz.random() * 65_536) } })
  }
  /** Fills the HUD for a new attempt. */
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
  /** Enters the state in which the player acts. */
  protected enterPlay(turn: AimEnterVO = {}) {
    this.ixo.switchState(this.ixo.stAim, 0, turn)
  }

  /** Starts the stage again, free of charge. */
  override resetGame(kind: number = Start.restart) {
    if (this.#phase !== 'playing') return
    if (kind === Start.retry) this.logEnd()
    this.clearAttempt()
    this.#startAttempt(kind)
  }
  /** Ends all that is running: a shot is not judged any more. */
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
    // A switch that is due comes first, or it would outlive this one.
    ixo._switchState()
    ixo.switchState(null, 1)
  }

  /** From the result. A stage of another kind, or one that is still locked, is left to the map. */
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

  /** The conditions of the stars. */
  protected starRows(): readonly TextRun[] | undefined {
    const { startVO } = this
    return startVO.getStarInfo?.(startVO.exStarInfo ? [1, 1] : undefined) ?? undefined
  }
  /** The character explains the rules and the stars. */
  showChat(then?: () => void) {
    const { appEnv, startVO } = this
    const { codeName = '', aiUser, infoUser, rule, ruleInfo } = startVO
    appEnv.showPmt(appEnv.dlgTalk, {
      codeName,
      pic: aiUser?.userId ?? infoUser,
      talk: ruleInfo ?? rule.info,
      infoEx: rule.infoEx ?? this.starRows(),
      btn1: '确定',
      // Meanwhile the player may have left.
      func: () => this.#phase === 'playing' && then?.(),
      funcObj: this,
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
  /** 1 leaves and 2 restarts. A tap beside the buttons plays on, since leaving costs the stage's price. */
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

  /** In the result state; in a mode without one, in the character's dialog. */
  protected showResult(result: Pick<StageOverVO, 'gameResult' | 'starVO'> & Partial<StageOverVO>) {
    const { ixo, appEnv, startVO } = this
    const { stOverXS }: Partial<Ixo> = ixo
    const badges = result.badges ?? ixo.utBages.genCommonBages(1, 0)
    this.hideForResult()
    if (stOverXS) {
      this.hideTop()
      ixo.switchState(stOverXS, 0, { stageVO: startVO, badges, ...result })
      return
    }
    const won = result.gameResult === 1
    const { subGame, talks, aiUser, infoUser } = startVO
    this.stopPlay()
    appEnv.showPmt(appEnv.dlgTalk, {
      codeName: startVO.codeName ?? '',
      pic: aiUser?.userId ?? infoUser,
      talk: talks?.[won ? 'userWin' : 'aiWin']?.[0],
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
  /** 0 is the dialog's second button. */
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
  /** What a screen adds to the event of an attempt's start. */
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
      // A quest counts them, and some conditions hold before the first shot.
      starVO: result > 0 ? this.winStars() : [0, 0],
    })
  }
}
