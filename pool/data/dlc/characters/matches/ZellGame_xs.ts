import { campaign } from '../../campaign/campaign.ts'
import { challenges } from './challenges.ts'
import { matchScripts } from './characterMatch.ts'

export default campaign({
  codeName: 'ZellGame',
  games: Object.keys(challenges).map((codeName, i, codes) => ({ codeName, lockGame: codes[i - 1] })),
  scripts: matchScripts(challenges),
})
