import type { Page } from '#host/types.ts'
import { type BallMap, Code } from '#pool/ixo/Pool/game/puzzles/pieces.ts'
import type { BallSet, PuzzleRule } from '#pool/ixo/Pool/game/puzzles/puzzleStage.ts'
import type { MiniGameRules } from '#pool/ixo/Pool/game/story/miniGameStage.ts'
import type { Say } from '#pool/txt/language.ts'
import type { StageInfo } from '../../story/defs.ts'
import { codes } from '../campaign/campaign.ts'
import { type Host, sayOf } from '../characters/cast.ts'
import { soloTalks } from '../characters/soloTalks.ts'
import { type StarCondition, scoreStar, timeStar } from '../characters/starInfo.ts'
import { MiniStage, type MiniStagePlan } from '../miniGames/miniStage.ts'
import { MAPS } from './maps.ts'

type ShooterCode = keyof typeof MAPS
type Plan = MiniStagePlan<PuzzleRule>
type Script = (page: Page) => StageInfo

const SIGNS: Readonly<Record<string, number>> = {
  o: Code.bubble,
  '*': Code.star,
  '^': Code.up,
  v: Code.down,
  $: Code.coin,
  B: Code.bomb,
  '#': Code.stone,
}
/** A map from its notation in `MAPS`. */
export const parseMap = (text: string): BallMap =>
  codes(text).map(row => [...row].map(sign => (sign === '.' ? null : { color: SIGNS[sign] ?? Number(sign) })))

const evenly = (...colours: number[]) => colours.map(color => ({ color, rate: 1 }))
/** Every colour, and now and then a bomb or a laser. */
const ALL_COLOURS: readonly BallSet[] = [
  {
    num: -1,
    balls: [
      ...evenly(0, 1, 2, 3, 4, 5, 6),
      { color: Code.bomb, rate: 0.2 },
      { color: Code.laser, rate: 0.2 },
    ],
  },
]
/** One laser, one bomb, then five of the colours. */
const FIVE_COLOURS: readonly BallSet[] = [
  { num: 1, balls: evenly(Code.laser) },
  { num: 1, balls: evenly(Code.bomb) },
  { num: -1, balls: evenly(1, 2, 3, 4, 5) },
]

const script =
  (plan: (t: Say) => Plan): Script =>
  page =>
    new MiniStage(page, plan(sayOf(page)))

const shooter = (
  t: Say,
  codeName: ShooterCode,
  host: Host,
  ballSets: readonly BallSet[],
  stars: readonly [StarCondition<MiniGameRules>, StarCondition<MiniGameRules>],
): Plan => ({
  codeName,
  mode: 'Puz',
  host,
  rule: {
    info: t(
      '发射彩球以消除相同颜色的其他彩球，击中星星后获得胜利。',
      'Fire color balls to clear the balls with the same color. Hit the star among the balls to win.',
      '發射彩球以消除相同顏色的其他彩球，擊中星星後獲得勝利。',
    ),
    ballSets,
    map: parseMap(MAPS[codeName]),
  },
  stars: [t('击中球阵中的星星。', 'Hit the star among the balls.', '擊中球陣中的星星。'), ...stars],
})

/** The characters' stages, with the score and the seconds that earn a star. */
const CHAPTERS: readonly (readonly [ShooterCode, Host, score: number, seconds: number])[] = [
  ['CTXiaoLi_0_2', 'XiaoLi', 500, 100],
  ['CTXiaoLi_0_3', 'XiaoLi', 800, 100],
  ['CTXiaoYing_0_2', 'XiaoYing', 800, 120],
  ['CTXiaoYing_0_3', 'XiaoYing', 800, 120],
  ['CTAJian_0_2', 'AJian', 1000, 100],
  ['CTAJian_0_3', 'AJian', 1500, 120],
  ['CTAiMa_0_1', 'AiMa', 1000, 120],
  ['CTAiMa_0_3', 'AiMa', 2800, 100],
  ['CTAiMa_0_4', 'AiMa', 1200, 120],
  ['CTMaLi_0_2', 'MaLi', 1000, 120],
  ['CTMaLi_0_3', 'MaLi', 1000, 150],
  ['CTMaLi_0_4', 'MaLi', 1200, 150],
  ['CTDaiJueYe_0_2', 'DaiJueYe', 1500, 180],
  ['CTDaiJueYe_0_3', 'DaiJueYe', 1500, 180],
  ['CTDaiJueYe_0_4', 'DaiJueYe', 1500, 180],
]
const chapterStages = CHAPTERS.map(([code, host, score, seconds]) => [
  code,
  script(t => ({
    ...shooter(t, code, host, ALL_COLOURS, [scoreStar(t, score), timeStar(t, seconds)]),
    showTime: 1,
  })),
])

/** The maps hold no coins so far, so every win meets this condition. */
const coinStar = (t: Say): StarCondition<MiniGameRules> => ({
  text: t('收集所有金币。', 'Collect all coins.', '收集所有金幣。'),
  isMet: logic => logic.curCoin >= logic.totalCoin,
})
const looseStages = (['CTPuz_16', 'CTPuz_17', 'CTPuz_18', 'CTPuz_19', 'CTPuz_20'] as const).map(code => [
  code,
  script(t => ({
    ...shooter(t, code, 'XiaoYing', FIVE_COLOURS, [coinStar(t), scoreStar(t, 155)]),
    talks: soloTalks(t),
  })),
])

/** A stage that ends only when the player leaves, and so has no stars. */
const endless = (codeName: string, mode: string, hiScore: 0 | 1, rule: (t: Say) => PuzzleRule) =>
  script(t => ({ codeName, mode, host: 'XiaoYing', rule: rule(t), talks: soloTalks(t), hiScore }))

/** The stages of the ball shooter, the pop grid and the odd ball, for a campaign's `scripts`. */
export const puzzleStages: Readonly<Record<string, Script>> = {
  ...Object.fromEntries([...chapterStages, ...looseStages]),
  CTPux_1: endless('CTPux_1', 'Pux', 0, t => ({
    info: t(
      '依次点击相邻的同色彩球，连成三个以上且无法再连时即可消除。',
      'Tap neighboring balls of one color, one by one. A chain of three or more pops when it can go no further.',
      '依次點擊相鄰的同色彩球，連成三個以上且無法再連時即可消除。',
    ),
    colorNum: 4,
    newColorNum: 7,
  })),
  // The best score of this game has always been stored under this code.
  CTDif_1: endless('CTPuz_1', 'Dif', 1, t => ({
    info: t(
      '三个球中有一个与众不同。拿着手机靠近并碰到它，然后后退开始新的回合。',
      'One of the three differs from the others. Move your phone up to it, then step back for the next round.',
      '三個球中有一個與眾不同。拿著手機靠近並碰到它，然後後退開始新的回合。',
    ),
  })),
}
