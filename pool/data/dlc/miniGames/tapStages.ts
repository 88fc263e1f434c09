import type { Page } from '#host/types.ts'
import type { MiniGameStage } from '#pool/ixo/Pool/game/story/miniGameStage.ts'
import type { Say } from '#pool/txt/language.ts'
import { type Host, sayOf } from '../characters/cast.ts'
import { soloTalks } from '../characters/soloTalks.ts'
import { scoreStar } from '../characters/starInfo.ts'
import { END_DELAY, MiniStage, type MiniStagePlan } from './miniStage.ts'

type Point = readonly [x: number, y: number]

interface TapTable {
  host: Host
  cue: Point
  balls: readonly Point[]
  coins: readonly Point[]
  /** The laser walls, each given by the two bombs at its ends. */
  walls?: readonly (readonly [Point, Point])[]
  /** Touching a laser wall costs points. */
  bombed?: 1
  /** The score that earns the third star. */
  score: number
  /** A potted cue ball comes back instead of losing the stage. */
  forgivesFouls?: boolean
}

/** A point and its mirror image across the table's long axis. */
const both = (x: number, y: number): Point[] => [
  [x, y],
  [x, 100 - y],
]
const AT_POCKETS = [65.5, 50, 34.5].flatMap(x => both(x, 57.5))
const BEFORE_POCKETS = [63, 50, 37].flatMap(x => both(x, 55))

// biome-ignore format: points read best on one line
const TABLES = {
  CTXiaoLi_0_1: {
    host: 'XiaoLi', cue: [50, 50], score: 110, forgivesFouls: true,
    balls: [[65.5, 57.5], [34.5, 42.5]],
    coins: [59, 57, 55, 45, 43, 41].map((x): Point => [x, 50]),
  },
  CTXiaoYing_0_1: { host: 'XiaoYing', cue: [42, 50], score: 155, balls: AT_POCKETS, coins: BEFORE_POCKETS },
  // A blue cross, with a coin in each of its angles.
  CTAJian_0_4: {
    host: 'AJian', cue: [42, 50], score: 180, balls: AT_POCKETS,
    coins: [...BEFORE_POCKETS, [52.5, 50], [47.5, 50], ...both(50, 52.5)],
    walls: [[[55, 55], [45, 45]], [[55, 45], [45, 55]]],
  },
  // A red wall before the cue ball, and a red gate behind the centre.
  CTMaLi_0_1: {
    host: 'MaLi', cue: [37, 50], score: 190, bombed: 1,
    balls: [...AT_POCKETS, [50, 50]],
    coins: [...BEFORE_POCKETS, ...both(56, 55), ...both(44, 53), [40, 50]],
    walls: [[[58, 57.5], [58, 52.5]], [[58, 47.5], [58, 42.5]], [[42, 55], [42, 45]]],
  },
} satisfies Record<string, TapTable>

function infoOf(t: Say, forgivesFouls?: boolean) {
  const aim = t(
    '点击屏幕产生闪电击打白球，用白球将全部彩球打进袋。',
    'Tap on the screen to fire lightning to knock the cue ball. Use the cue ball to pot all color balls.',
    '點擊螢幕產生閃電擊打白球，用白球將全部彩球打進袋。',
  )
  const limit = t(
    '附加条件: 白球不能落袋。',
    'Additional: Cue ball should not be potted.',
    '附加條件: 白球不能落袋。',
  )
  return forgivesFouls ? aim : `${aim}\n${limit}`
}

function planOf(t: Say, codeName: string, table: TapTable): MiniStagePlan<MiniGameStage['rule']> {
  const { host, cue, balls, coins, walls = [], bombed = 0, score, forgivesFouls } = table
  const item = ([x, y]: Point) => ({ pos: [x, y, 0.55] })
  const allCoins = t('玩家获得全部金币。', 'Collect all coins.', '玩家獲得全部金幣。')
  return {
    codeName,
    mode: 'Tap',
    host,
    forgivesFouls,
    talks: soloTalks(t),
    showCoin: 1,
    overBallNum: balls.length,
    rule: {
      info: infoOf(t, forgivesFouls),
      initBalls: [cue, ...balls].map(item),
      initCoins: [...coins.map(item), ...walls.flat().map(end => ({ ...item(end), bomb: 1 }))],
      initEWalls: walls.map((_, i) => ({
        bomb1: coins.length + 2 * i,
        bomb2: coins.length + 2 * i + 1,
        bombed,
      })),
    },
    stars: [
      t('打进全部彩球。', 'Pot all color balls.', '打進全部彩球。'),
      { text: allCoins, isMet: logic => logic.curCoin >= coins.length },
      scoreStar(t, score),
    ],
  }
}

/** The tap stages, for a campaign's `scripts`. */
export const tapStages = Object.fromEntries(
  Object.entries(TABLES).map(([code, table]) => [
    code,
    (page: Page) => new MiniStage(page, planOf(sayOf(page), code, table)),
  ]),
)

class GravityStage extends MiniStage<MiniGameStage['rule']> {
  /** The stage ends only when the player leaves: an emptied table is laid out again. */
  protected override endSoon() {
    const { ui } = this
    ui?.ixo.ixoForm.setTimeout(END_DELAY, () => ui.layAgain(), this)
  }
}
/** A tap table on which the balls never come to rest. */
export const gravityStage = (page: Page) =>
  new GravityStage(page, {
    ...planOf(sayOf(page), 'CTTest_1', { ...TABLES.CTXiaoYing_0_1, forgivesFouls: true }),
    mode: 'Grv',
    stars: undefined,
  })
