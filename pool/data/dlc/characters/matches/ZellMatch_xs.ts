import { campaign } from '../../campaign/campaign.ts'
import { matchScripts } from './characterMatch.ts'
import { guestMatches } from './matches.ts'

export default campaign({
  codeName: 'ZellMatch',
  games: Object.keys(guestMatches),
  scripts: matchScripts(guestMatches),
})
