/*
 * Builds a campaign with one classic stage for each key of `FAMOUS`, its texts worked out from
 * that same key.
 */
import type { StageDef } from '../../story/defs.ts'
import { campaign } from '../campaign/campaign.ts'
import { snookerStageInfo } from '../campaign/snookerStageInfo.ts'
import { FAMOUS } from './famous.ts'
import { matchTexts } from './matchTexts.ts'

/**
 * Only the last key gets `unlock: 1`, so a stage appended to `FAMOUS` takes it over.
 */
const games = Object.keys(FAMOUS).map(
  (codeName, i, all): StageDef => ({
    codeName,
    isClassic: 1,
    // An open stage unlocks all stages before it.
    unlock: i === all.length - 1 ? 1 : 0,
    CN: matchTexts(codeName, 'CN'),
    EN: matchTexts(codeName, 'EN'),
    TW: matchTexts(codeName, 'TW'),
  }),
)

export default campaign({
  codeName: 'Zell147King',
  playCash: 300,
  games,
  layouts: FAMOUS,
  subGameInfoClass: snookerStageInfo(5),
})
