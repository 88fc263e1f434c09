/** Campaigns of the current form that no list names: two earlier orders of the first campaign, and a trial of three stages. */
import { storyGameTips } from '#pool/txt/app/menus.ts'
import { chs, en } from '#pool/txt/language.ts'
import type { StoryDef } from '../../story/defs.ts'
import { codes } from '../campaign/campaign.ts'
import { coinStageInfo } from '../campaign/coinStageInfo.ts'
import { scripts } from '../characters/story.ts'
import { rookieTables } from '../coinTables/rookieTables.ts'
import { ROOKIE_STAGES } from '../coinTables/ZellLife_xs.ts'

/**
 * Shared by all three campaigns below. Each spreads it first and then sets its own fields, so
 * ZellTap can replace the code name and the tips while it keeps the layouts and sounds.
 */
const header = {
  codeName: 'ZellLife',
  uiName: 'ZellLife2',
  playCash: 100,
  sound: { win: 'Game_win', fail: 'Game_fail' },
  subGameInfoClass: coinStageInfo(1, storyGameTips(en)),
  layouts: rookieTables,
}

/**
 * The suffix is added to each code after the split, so code that looks for a stage in this list
 * must use the full form, such as 1_1_004_o.
 */
const FIRST_ORDER = codes(`
  m_1_012 1_1_001 1_1_010 2_1_015 2_1_010 2_1_002 3_1_006 1_2_010 1_3_012 2_1_003 2_1_005 2_1_008
  3_1_009 s_1_001 s_1_002 1_2_004 1_2_006 2_1_004 2_1_011 2_1_012 3_1_002 j_1_001 j_1_002 1_2_002
  1_2_005 2_1_007 2_1_006 2_1_017 3_1_008 s_1_003 1_1_008 1_2_007 2_1_009 2_1_013 3_1_001 3_2_007
  b_1_001 1_3_002 1_2_011 2_1_014 2_1_016 3_2_009 3_1_011 1_3_011 1_2_001 2_1_001 2_2_004 3_1_003
  a_4_001 m_1_004 1_1_004 2_2_001 2_2_006 3_1_004 3_2_012 j_1_006 b_1_002 1_1_006 2_2_007 2_2_010
  3_4_001 3_4_002 s_1_010 a_4_003 1_3_005 2_2_013 2_3_001 3_2_008 3_3_005 b_1_003 j_1_005 1_3_004
  2_3_002 2_3_004 3_3_007 3_2_006 s_1_007 a_4_004 1_3_009 2_3_005 2_3_006 3_3_003 3_2_003 b_1_004
  j_1_003 2_3_008 3_3_004 3_2_002 s_1_005 a_4_005 2_3_009 3_3_006 3_1_005 b_1_005 s_1_011 2_3_012
  3_3_008 3_1_010 o_1_001 a_5_001 2_3_013 3_3_009 3_3_002 j_1_004 b_1_006 s_1_012 o_1_002 a_5_002
  j_2_006 o_1_005 a_6_002 j_2_001 a_8_001 j_2_002 o_1_006 j_2_004 j_2_003 a_9_001 j_2_007 j_2_005
  o_1_007 j_2_009 j_2_008 a_9_002 m_1_021
`).map(code => `${code}_o`)

/** Its layouts no longer exist, so none of its stages starts. */
export const ZellLife_xs_1: StoryDef = {
  ...header,
  games: FIRST_ORDER.map(code => (code === '1_1_004_o' ? { codeName: code, lockGame: 'a_4_001_o' } : code)),
}

/**
 * Maps a rookie stage to what takes its place: one code swaps it, several expand it, and an empty
 * list drops it.
 */
const REPLACED: Readonly<Partial<Record<string, readonly string[]>>> = {
  '1_1_011': ['1_1_007'],
  '2_1_015': ['2_1_017_2', '2_1_015_2', '2_1_004_2'],
  '2_1_017': [],
  '2_1_004': [],
}
/**
 * Codes without an entry pass through unchanged and the order is kept. So 2_1_015 becomes three
 * stages in a row, while 2_1_017 vanishes, because an empty list is not nullish and flattens to
 * nothing.
 */
export const ZellLife_xs_2: StoryDef = {
  ...header,
  games: ROOKIE_STAGES.flatMap(code => REPLACED[code] ?? code),
}

/**
 * The first stage is an object only because it carries unlockBtns; a plain code is enough for the
 * others. Each code needs an entry in scripts, which the tests check.
 */
export const ZellTap: StoryDef = {
  ...header,
  codeName: 'ZellTap',
  subGameInfoClass: coinStageInfo(1, storyGameTips(chs)),
  scripts,
  games: [{ codeName: 'CTXiaoLi_1_2', unlockBtns: ['LBtn2'] }, 'CTXiaoLi_0_1', 'CTXiaoLi_1_3'],
}
