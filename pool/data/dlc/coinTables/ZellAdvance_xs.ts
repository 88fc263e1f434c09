/*
 * Builds a campaign of harder coin tables out of the rookie ones. The list of codes drives
 * everything: each code is turned into a layout by `copyOf`, and the same list gives the campaign
 * its games.
 */
import { campaign, codes } from '../campaign/campaign.ts'
import { coinStageInfo } from '../campaign/coinStageInfo.ts'
import type { CoinLayout } from '../coinLayout.ts'
import { rookieTables } from './rookieTables.ts'
import { advanced, coinItems, NE, SE, SW } from './table.ts'

/** Each stage is an advanced copy of a rookie table, whose code lacks the "_a". */
const games = codes(`
  1_1_007_a 1_1_005_a 2_2_011_a 2_2_012_a 3_2_011_a s_1_004_a 1_1_003_a 1_2_003_a 2_2_008_a 2_2_003_a
  3_1_007_a s_1_006_a 1_2_008_a 1_1_009_a 2_2_005_a 2_3_011_a 3_2_010_a s_1_009_a 1_3_003_a 1_2_009_a
  2_2_009_a 2_2_014_a 3_2_004_a s_1_008_a 1_3_001_a 1_3_010_a 2_2_002_a 2_3_007_a 3_3_001_a o_1_004_a
  1_3_008_a 1_3_007_a 2_3_003_a 2_3_010_a 3_2_001_a 3_2_005_a o_1_003_a a_4_002_a a_6_001_a a_x_001_a
`)

/** Changes to single copies, beside those that `advanced` makes. */
const CHANGES: Readonly<Partial<Record<string, CoinLayout>>> = {
  '1_1_007_a': { lockMaster: 0, lockJump: 0, lockSpin: 0, lockTopView: 0 },
  '1_3_010_a': { masterTip: 1 },
  '3_2_004_a': { coins: coinItems([NE, SE, SW]) },
}
/**
 * Only the ending is cut, so `a_4_002_a` finds `a_4_002` and keeps its leading `a_`. `CHANGES` is
 * looked up by the full code and spread last, so its values win; for `3_2_004_a` its coins replace
 * the whole list.
 */
const copyOf = (code: string) => ({ ...advanced(rookieTables[code.replace(/_a$/, '')]), ...CHANGES[code] })

export default campaign({
  codeName: 'ZellAdvance',
  subGameInfoClass: coinStageInfo(2),
  layouts: Object.fromEntries(games.map(code => [code, copyOf(code)])),
  games,
})
