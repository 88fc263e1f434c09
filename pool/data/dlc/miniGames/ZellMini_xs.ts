import { campaign, codes } from '../campaign/campaign.ts'
import { puzzleStages } from '../puzzles/stages.ts'
import { miniGameCard } from './cards.ts'
import { gravityStage } from './tapStages.ts'

const STAGES = codes('CTPuz_16 CTPuz_17 CTPuz_18 CTPuz_19 CTPuz_20 CTPux_1 CTDif_1 CTTest_1')

/** All are open, since some of them end only when the player leaves. */
export default campaign({
  codeName: 'ZellMini',
  games: STAGES.map(codeName => ({ codeName, ...miniGameCard(codeName), unlock: 1 })),
  scripts: { ...puzzleStages, CTTest_1: gravityStage },
})
