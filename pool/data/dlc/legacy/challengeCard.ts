/*
 * Builds the info cards of legacy stages as flat lists of text runs. A card function takes the
 * screen, a stage with its win count, and the player's cash. Both cards open with the same price
 * runs, whose amount comes from getGameCost; fullCard goes on with a reward row for each star
 * count. shortCard works in two steps: it first takes labels, sheet and style, then returns the
 * card function.
 */
import type { TextRun } from '#host/hud/types.ts'
import { stageScore } from '../../story/scores.ts'
import { cashIcon, END, lineGap, SHEET, separator, spacer, star, text } from './runs.ts'
import type { ChallengeCard, Prices, StageProgress } from './types.ts'

export const getGameCost = ({ def, winNum }: StageProgress) =>
  winNum < def.passWinNum ? def.info.cash : def.info.cash2

/** The bonus for the next win. */
export const winBonus = (winNum: number, { bonus1, bonus2, bonus3 }: Prices) =>
  winNum < 5 ? bonus1 : winNum < 10 ? bonus2 : bonus3

/** Factors of the bonus for a win with one, two and three stars. */
const STAR_FACTORS = [1, 1.5, 2]
export const GREY_DESCRIPTION: TextRun = { color: [0.8, 0.8, 0.8, 1], size: 28 }

/**
 * A cost equal to the cash keeps the default colour; only a higher one turns red. The price must
 * stay the second run, since the tests read it by index.
 */
const costRuns = (label: string, cost: number, userCash: number, sheet: string): TextRun[] => [
  text(label, { font: 'c2' }),
  text(String(cost), { font: 'c2', ...(cost > userCash && { color: [1, 0, 0, 1] }) }),
  cashIcon(END, sheet),
  lineGap(10),
]

/** The price, the reward for each number of stars, and the description. */
export const fullCard: ChallengeCard = (appEnv, game, userCash) => {
  const { info } = game.def
  const cost = getGameCost(game)
  const bonus = winBonus(game.winNum, info)
  // A reward includes the price: cost 200 and bonus 1000 give 1200, 1700 and 2200. Places count
  // down from 2, so row 0 draws two grey stars before its lit one.
  const rewardRow = (factor: number, row: number) => [
    ...(row ? [lineGap(-20), separator(appEnv, { line_h: 0, ox: 50, oy: 5 })] : []),
    spacer(50, 48),
    ...[2, 1, 0].map(place => (place > row ? star(32, [0.3, 0.3, 0.3, 1]) : star())),
    spacer(10, 48),
    text('：'),
    cashIcon(),
    text(String(cost + bonus * factor), END),
  ]
  return [
    ...costRuns('挑战花费：', cost, userCash, SHEET),
    text('取胜奖励：', END),
    lineGap(-10),
    ...STAR_FACTORS.flatMap(rewardRow),
    lineGap(20),
    { t: info.D, av: 1, ...END, ...GREY_DESCRIPTION },
  ]
}

interface ShortForm {
  costLabel: string
  scoreLabel: string
  sheet: string
  description: TextRun
  /** Shows the best score even for stages without `showHighScore`. */
  alwaysScore?: boolean
}

/** The price, the description and the best score. */
export const shortCard =
  ({ costLabel, scoreLabel, sheet, description, alwaysScore }: ShortForm): ChallengeCard =>
  ({ scrSize, page }, game, userCash) => {
    const { info, codeName } = game.def
    const best = stageScore(page, codeName)
    const score: TextRun = {
      obj: { type: 'text', text: scoreLabel + best, align_h: 0, align_v: 1, font: 'c1' },
      ow: scrSize[0] - 40,
      oh: 48,
      ox: 0,
      line_end: 1,
    }
    return [
      ...costRuns(costLabel, getGameCost(game), userCash, sheet),
      { t: info.D, av: 1, ...END, ...description },
      ...(alwaysScore || info.showHighScore ? [score] : []),
    ]
  }
