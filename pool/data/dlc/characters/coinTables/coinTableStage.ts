/*
 * Turns a table written as coordinate text into the start record of a solo coin game. The
 * constructor works out everything that stays fixed: the rule with its balls and coins, the rule
 * text, the talks and the three stars. After that the cue ball flag carries the state of a game:
 * OnUserFoul sets it, checkWin and one of the possible stars read it, and resetGame has to clear
 * it before the table is played again.
 */
import type { Page } from '#host/types.ts'
import type { CoinStage, SoloRules } from '#pool/ixo/Pool/game/story/stageRecord.ts'
import type { Say } from '#pool/txt/language.ts'
import type { StageInfo } from '../../../story/defs.ts'
import { coinItems, type Point } from '../../coinTables/table.ts'
import { type Host, hostUser, sayOf } from '../cast.ts'
import { CharacterStage, type StarPlan } from '../characterStage.ts'
import { withLimits } from '../limitTexts.ts'
import { runStar, type StarCondition, scoreStar, timeStar } from '../starInfo.ts'
import { coinTableTalks } from './talks.ts'

interface CoinTable {
  /** Points as "x,y x,y …". The first ball is the cue ball. */
  balls: string
  coins: string
  bombs?: string
  /** Condition of the third star. */
  goal: readonly ['allCoins'] | readonly ['run' | 'score' | 'seconds', number]
  /** Time limit. */
  seconds?: number
  /** How often the master view may be used; without a limit when missing. */
  masterViews?: number
}
/** Coin tables by the codes of their stages. */
export type CoinTables = Readonly<Record<string, CoinTable>>

/** What all tables of one character have in common. */
export interface CoinStory {
  host: Host
  tables: CoinTables
  aimAid: number
  /** A lost cue ball loses the stage. */
  isStrict?: boolean
}

/**
 * Only number pairs are matched, so spaces and line breaks between them don't matter: '42,50
 * 61,54.5' gives [[42, 50], [61, 54.5]]. A missing text gives an empty list, and a minus sign
 * would be dropped.
 */
const points = (text = '') =>
  [...text.matchAll(/([\d.]+),([\d.]+)/g)].map(([, x, y]): Point => [Number(x), Number(y)])

const taskOf = (t: Say, seconds: number) =>
  t(
    `${seconds ? '在限定时间内' : ''}打进全部彩球，连续进球有额外奖励。`,
    `Pot all color balls${seconds ? ' in time' : ''}. Combo-pots can get a higher score.`,
    `${seconds ? '在限定時間內' : ''}打進全部彩球，連續進球有額外獎勵。`,
  )

function goalStar(t: Say, goal: CoinTable['goal']): StarCondition<SoloRules> {
  if (goal[0] !== 'allCoins')
    return { run: runStar, score: scoreStar, seconds: timeStar }[goal[0]](t, goal[1])
  return {
    text: t('玩家获得全部金币。', 'Collect all coins.', '玩家獲得全部金幣。'),
    isMet: logic => logic.curCoin >= logic.totalCoin,
  }
}

/** The start record of a coin table on which a character comments. */
export class CoinTableStage extends CharacterStage<SoloRules> implements CoinStage, StageInfo {
  readonly mode = 'Vov'
  readonly rule: CoinStage['rule']
  readonly aiUser
  readonly infoUser: string
  readonly talks
  readonly timeLimit: number
  readonly showTime: boolean
  readonly jumpTip: boolean
  readonly timeBonusScore = 0
  readonly hiScore = 1
  readonly showCoin = 1
  readonly exStarInfo = 1
  protected readonly stars: StarPlan<SoloRules>
  readonly #isStrict: boolean
  #hasLostCueBall = false

  constructor(
    page: Page,
    readonly codeName: string,
    { host, tables, aimAid, isStrict = false }: CoinStory,
  ) {
    super(page)
    const t = sayOf(page)
    const { balls, coins, bombs, goal, seconds = 0, masterViews } = tables[codeName]
    // A missing masterViews sets no limit and masterButton 0. A value of 0 still gives
    // masterButton 1, and withLimits then adds the line that forbids the master view.
    const aids = {
      aimAid,
      limitGemNum: masterViews,
      masterButton: masterViews === undefined ? 0 : 1,
    } as const
    const keepCueBall = t('白球不能落袋。', 'Cue ball should not be potted.')
    const task = taskOf(t, seconds)
    // withLimits returns task itself when nothing limits the player, so the comparison below sets
    // startShow only for tables with extra conditions.
    const info = withLimits(t, task, aids, ...(isStrict ? [keepCueBall] : []))
    this.rule = {
      ...aids,
      info,
      startShow: info === task ? 0 : 1,
      balls: points(balls).map((point, ballId) => ({ ballId, pos: [...point, 0.55] })),
      coins: coinItems(points(coins), { bombs: points(bombs) }),
    }
    this.aiUser = hostUser(page, host)
    this.infoUser = this.aiUser.userId
    this.talks = coinTableTalks(t, isStrict)
    // Missing seconds count as 0, while 60 would become 60000. A goal of ['seconds', 45] sets no
    // limit here; it only turns on showTime.
    this.timeLimit = seconds * 1000
    this.showTime = goal[0] === 'seconds'
    // The strict tables all begin with a jump over a bomb.
    this.jumpTip = this.#isStrict = isStrict
    const noBomb: StarCondition<SoloRules> = {
      text: t('没有碰到炸弹。', 'No bombs are triggered.', '沒有碰到炸彈。'),
      isMet: logic => !logic.curBomb,
    }
    const noFoul: StarCondition = {
      text: t('白球没有落袋。', 'Cue ball should not be potted.', '白球沒有落袋。'),
      // Reads the field at each call, so the star follows fouls and resets that come after the
      // constructor.
      isMet: () => !this.#hasLostCueBall,
    }
    // A table without bombs could not fail the bomb condition, so there the cue ball condition
    // takes the second star.
    this.stars = [
      t('打进全部彩球。', 'Pot all color balls.', '打進全部彩球。'),
      bombs ? noBomb : noFoul,
      goalStar(t, goal),
    ]
  }

  resetGame() {
    this.#hasLostCueBall = false
  }
  checkWin() {
    return !(this.#isStrict && this.#hasLostCueBall)
  }

  OnUserDrop() {
    this.showTalk('userDrop')
  }
  OnUserTurn() {
    this.showTalk(this.logic?.shotCoin ? 'userTurnC' : 'userTurn')
  }
  OnUserFoul() {
    const { logic } = this
    // Bombs arrive here as fouls too. Without pickUpCue the flag stays as it is, so a bomb alone
    // never loses a strict table.
    if (!logic?.newRndVO.pickUpCue) {
      this.showTalk('userBomb')
      return
    }
    this.#hasLostCueBall = true
    // Marks the new round as ended and lost; checkWin gives the same answer from the flag.
    if (this.#isStrict) Object.assign(logic.newRndVO, { gameEnd: 1, gameWin: 0 })
    this.showTalk(logic.shotCoin ? 'userFoulC' : 'userFoul')
  }
}
