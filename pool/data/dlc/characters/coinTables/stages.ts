/*
 * Joins the tables of all six characters into one map from stage code to a function that builds
 * the stage for a page. The map is flat, so a code used by two characters would keep only the
 * later table.
 */
import type { Page } from '#host/types.ts'
import { aiMa } from './aiMa.ts'
import { aJian } from './aJian.ts'
import { type CoinStory, CoinTableStage } from './coinTableStage.ts'
import { daiJueYe } from './daiJueYe.ts'
import { maLi } from './maLi.ts'
import { xiaoLi } from './xiaoLi.ts'
import { xiaoYing } from './xiaoYing.ts'

/**
 * An aimAid of 1 counts as a limit in withLimits, so those tables get an extra condition.
 */
const STORIES: readonly CoinStory[] = [
  { host: 'XiaoLi', tables: xiaoLi, aimAid: 3 },
  { host: 'XiaoYing', tables: xiaoYing, aimAid: 3 },
  { host: 'AJian', tables: aJian, aimAid: 2 },
  { host: 'AiMa', tables: aiMa, aimAid: 2 },
  { host: 'MaLi', tables: maLi, aimAid: 2, isStrict: true },
  { host: 'DaiJueYe', tables: daiJueYe, aimAid: 1 },
]

/** The coin tables of the six characters, by code. */
export const coinTableStages = Object.fromEntries(
  STORIES.flatMap(story =>
    Object.keys(story.tables).map(code => [code, (page: Page) => new CoinTableStage(page, code, story)]),
  ),
)
