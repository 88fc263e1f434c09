/*
 * Builds a campaign from the challenges, whose key order decides which game each card names in
 * lockGame; the first names none.
 */
import { campaign } from '../../campaign/campaign.ts'
import { challenges } from './challenges.ts'
import { matchScripts } from './characterMatch.ts'
import { portraitCard } from './opponents.ts'

export default campaign({
  codeName: 'ZellGame',
  games: Object.entries(challenges).map(([code, { against }], i, all) => ({
    ...portraitCard(code, against),
    lockGame: all[i - 1]?.[0],
  })),
  scripts: matchScripts(challenges),
})
