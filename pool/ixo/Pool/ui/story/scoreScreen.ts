import type { Color, ItemDesc } from '#host/hud/types.ts'
import { stageScore } from '#pool/data/story/scores.ts'
import type { AppEnv } from '#pool/ui/app/app_env.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { RndVO } from '../../game/rules/types.ts'
import type { CoinStage, SoloRules } from '../../game/story/stageRecord.ts'
import { earnedAwards, penaltyAward } from './awards.ts'
import { type BestScore, keepStageScore } from './bestScore.ts'
import { pulse, shakeTable, showCueBallLost } from './pulse.ts'
import { scoreLayout } from './scoreLayout.ts'
import { type Award, ScoreQueue } from './scoreQueue.ts'
import { StageClock } from './stageClock.ts'
import { StoryScreen } from './storyScreen.ts'

export const GOLD_FLASH: Color = [1, 0.8, 0.5, 0.3]
/** Longest time between two coins whose sounds form a rising series, in steps of the simulation. */
const COIN_SERIES = 500
const ALL_COINS = 50
const POINTS_A_SECOND = 5
export const MOST_EXTRA_SECONDS = 5

/** Base of the story screens for one player, with score, best score, clock, coin counter and their pop-ups. */
export abstract class ScoreScreen<Stage extends CoinStage = CoinStage> extends StoryScreen<Stage> {
  /** The score that is shown. It is behind that of the rules until all pop-ups have ended. */
  showScore = 0
  /** Time left at which the clock warns the player, ms; and how far below the middle of the page pop-ups appear. */
  protected readonly clockWarning: number = 30_000
  protected readonly popupsBelow: number = 0
  /** In this attempt, a shot has scored no points. */
  protected hasNoScoreRound = false
  #coinCleared = false
  #coinEatTime = 0
  #coinComboNum = 0
  #clock: StageClock | null = null
  #queue: ScoreQueue | null = null

  constructor(ixo: Ixo, appEnv: AppEnv, startVO: Stage) {
    super(ixo, appEnv, startVO)
    appEnv.loadAudio('GetScore', 'audio/score_get.wav')
  }

  protected abstract get logic(): SoloRules
  protected get clock() {
    this.#clock ??= new StageClock(this.ixo, this.item('HudTime'), this.clockWarning, () => this.timeUp())
    return this.#clock
  }
  protected get queue() {
    this.#queue ??= new ScoreQueue(this.ixo, this.uiBox, award => this.scoreFxShow(award), {
      below: this.popupsBelow,
      fade: 15,
      followsSpeed: true,
    })
    return this.#queue
  }
  protected topItems(): ItemDesc[] {
    return scoreLayout(this.ixo.cssLib)
  }

  // ------------------------------------------------------------------------------------------------- attempts

  protected override showStage() {
    const { startVO, ixo } = this
    this.hasNoScoreRound = this.#coinCleared = false
    this.#coinEatTime = this.#coinComboNum = 0
    this.queue.begin()
    this.clock.reset(startVO)
    this.item('HudTimeOut').setDisplay(0)
    this.item('HudHiScore').setText(startVO.hiScore ? ixo.txtLib.ZUVOziv.最高分(this.bestScore()) : '')
    super.showStage()
  }
  protected bestScore() {
    return stageScore(this.page, this.startVO.codeName ?? '')
  }
  protected override clearAttempt() {
    super.clearAttempt()
    this.queue.abandon()
  }
  protected override endPlay() {
    super.endPlay()
    this.queue.abandon()
    this.clock.stop()
  }

  // ---------------------------------------------------------------------------------------------------- clock

  override startClock() {
    this.clock.run()
  }
  override pauseClock() {
    this.clock.pause()
  }
  override getTime() {
    return this.clock.time
  }
  /** Called when the time has run out. The player may finish the shot that he is aiming. */
  protected timeUp() {
    this.item('HudTimeOut').setDisplay(1)
  }

  // ---------------------------------------------------------------------------------------------------- score

  override updateScore() {
    this.#setScore(this.logic.curScore)
    this.#showCoins()
  }
  #setScore(score: number) {
    this.showScore = Math.max(score, 0)
    this.item('HudScore').setText(this.scoreText(this.showScore))
  }
  protected scoreText(score: number) {
    const { maxShot = 0 } = this.startVO
    if (maxShot <= 0) return String(score).padStart(4, '0')
    return this.ixo.txtLib.ZUVOziv.杆数限制得分(Math.min(this.logic.curShot, maxShot), maxShot, score)
  }
  #showCoins() {
    const { curCoin, totalCoin } = this.logic
    const { showCoin } = this.startVO
    const isOpenEnded = showCoin === 2
    this.item('ImgCoin').setDisplay(isOpenEnded || (!!showCoin && totalCoin > 0))
    this.item('TxtCoin').setText(isOpenEnded ? `:${curCoin}` : `${curCoin}/${totalCoin}`)
  }
  /** Adds the points, seconds and coins of a pop-up to the top bar. */
  protected scoreFxShow({ points, seconds, coins }: Award) {
    const { appEnv } = this
    if (points) {
      if (points > 0) appEnv.playAudio('GetScore')
      this.#setScore(this.showScore + points)
      pulse(appEnv, this.item('HudScore'))
    }
    if (seconds) this.clock.addSeconds(seconds)
    if (coins) {
      this.#showCoins()
      pulse(appEnv, this.item('ImgCoin'))
    }
  }
  /** Gives the bonus for collecting all coins, once. */
  protected payAllCoins() {
    const { logic, startVO } = this
    if (logic.curCoin !== logic.totalCoin || this.#coinCleared) return
    const { coinClearScore = -1 } = startVO
    const points = coinClearScore >= 0 ? coinClearScore : ALL_COINS
    this.#coinCleared = true
    logic.curScore += points
    logic.playerBages[0].allCoins = 1
    this.queue.add({ text: this.ixo.txtLib.ZUVOziv.金币吃光奖励(points), points })
  }

  /** Queues the pop-ups of a shot after the rules have judged it, and those for extra bonuses. */
  protected queueShot(vo: RndVO) {
    this.queue.begin()
    if ((this.startVO.timeLimit ?? 0) > 0 && vo.gameEnd) this.payTimeLeft()
    this.queueAwards(vo)
  }
  /** Called when several pots in a row have earned a new coin. */
  protected addComboCoin() {}
  protected payTimeLeft() {
    if (this.startVO.timeBonusScore === 0) return
    const seconds = Math.max(this.clock.seconds, 1)
    const points = seconds * POINTS_A_SECOND
    this.logic.curScore += points
    this.queue.add({ text: this.ixo.txtLib.ZUVOziv.胜利奖励(seconds, points), points, stay: 1000 })
  }
  protected queueAwards(vo: RndVO) {
    const { logic, queue } = this
    const { timeLimit = 0, timeBonus, showCoin, genCoinCombo = 0 } = this.startVO
    const t = this.ixo.txtLib.ZUVOziv
    const run = logic.curCombo
    if ((vo.shotScore ?? 0) <= 0) {
      const penalty = penaltyAward(t, vo)
      this.hasNoScoreRound = true
      if (penalty) queue.add(penalty)
      return
    }
    for (const award of earnedAwards(t, vo, run)) queue.add(award)
    if (timeLimit > 0 && timeBonus && run > 2) {
      const seconds = Math.min(Math.floor(run / 2), MOST_EXTRA_SECONDS)
      queue.add({ text: t.时间奖励(run, seconds), seconds })
    }
    if (showCoin === 1) this.payAllCoins()
    if (genCoinCombo > 0 && run >= genCoinCombo && !vo.gameEnd) queue.addEvent(() => this.addComboCoin())
  }

  // --------------------------------------------------------------------------------------------- table events

  protected flash(color: Color) {
    this.appEnv.sfxFlash.show(null, null, color)
  }
  override ballDroped(ball: number) {
    if (!ball) showCueBallLost(this.appEnv)
  }
  override getBomb() {
    this.flash([1, 0, 0, 0.5])
    shakeTable(this.appEnv)
  }
  override getCoin(time: number) {
    const goesOn = time - this.#coinEatTime <= COIN_SERIES
    this.#coinEatTime = goesOn ? time : this.coinSeriesStart(time)
    this.#coinComboNum = goesOn ? this.#coinComboNum + 1 : 0
    this.flash(GOLD_FLASH)
    this.appEnv.playAudio(`Score${Math.min(this.#coinComboNum, 3) + 1}`)
  }
  /**
   * Time from which a new series of coins counts: 0, as time starts again with each shot. Some variants have no shots.
   */
  protected coinSeriesStart(_time: number) {
    return 0
  }

  // ------------------------------------------------------------------------------------------------------ end

  /** Ends the stage: stops the table, stores a win with its stars, badges and score, and shows the result. */
  protected endStage(won: boolean) {
    const { logic, startVO, appEnv } = this
    const { codeName, hiScore } = startVO
    const speed = this.freeze()
    const score = this.showScore
    const starVO = won ? this.winStars() : ([0, 0] as const)
    let best: BestScore = { hiScore: hiScore ? this.bestScore() : 0, getHiScore: 0 }
    if (won) {
      if (hiScore && codeName) best = keepStageScore(appEnv, codeName, score)
      this.#recordWin(starVO)
    } else Object.assign(logic.playerBages[0], { allCoins: 0, newRecord: 0 })
    this.gameResult = won ? 1 : -1
    this.showResult({ gameResult: this.gameResult, starVO, score, speed, ...best })
  }
  /** Stops the table and the clock. Returns the speed that the table had. */
  protected freeze() {
    const { game } = this.ixo.gameEnv
    const speed = game.getUpdateTime()
    game.setUpdateTime(0)
    this.clock.stop()
    this.updateScore()
    return speed
  }
  #recordWin([second, third]: readonly number[]) {
    const { logic } = this
    const { subGame, showCoin, isAR } = this.startVO
    const [bages] = logic.playerBages
    if (showCoin && logic.curCoin === logic.totalCoin) bages.allCoins = 1
    if (!subGame) return
    if (isAR && !subGame.winAR) bages.pveARStar = 1
    if (second && third) {
      if (!subGame.star3Unlock && !subGame.winStar[2]) bages.pveStar3 = 1
      if (!subGame.winPerfect && bages.allCoins && !this.hasNoScoreRound) bages.pvePerfect = 1
    }
    subGame.winGame(second, third, bages.pveARStar, bages.pvePerfect)
  }
}
