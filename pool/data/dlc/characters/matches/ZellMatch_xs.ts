/*
 * Builds a campaign from the guest matches, whose cards and scripts share the same codes, without
 * locks.
 */
import { campaign } from '../../campaign/campaign.ts'
import { matchScripts } from './characterMatch.ts'
import { guestMatches } from './matches.ts'
import { portraitCard } from './opponents.ts'

export default campaign({
  codeName: 'ZellMatch',
  games: Object.entries(guestMatches).map(([code, { against }]) => portraitCard(code, against)),
  scripts: matchScripts(guestMatches),
})
