/*
 * Makes a campaign of the tables in `puzzles`, which it passes on unchanged; the stages are picked
 * by code in `games`.
 */
import { campaign, codes } from '../campaign/campaign.ts'
import { coinStageInfo } from '../campaign/coinStageInfo.ts'
import { puzzles } from './puzzles.ts'

export default campaign({
  codeName: 'ZellFancy',
  subGameInfoClass: coinStageInfo(3),
  layouts: puzzles,
  games: codes(`
    m_1_002 m_1_003 m_1_005 m_1_007 m_1_006 m_1_010 m_1_013 m_1_011 m_1_009 m_1_015
    m_1_014 m_1_017 m_1_019 m_1_020 m_1_016 m_1_022 m_1_018
  `),
})
