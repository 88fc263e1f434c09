/*
 * Makes a campaign of the layouts in `TRAINING`, whose keys, in their written order, are its
 * games.
 */
import { campaign } from '../campaign/campaign.ts'
import { snookerStageInfo } from '../campaign/snookerStageInfo.ts'
import { TRAINING } from './training.ts'

export default campaign({
  codeName: 'Zell147',
  playCash: 200,
  games: Object.keys(TRAINING),
  layouts: TRAINING,
  subGameInfoClass: snookerStageInfo(4),
})
