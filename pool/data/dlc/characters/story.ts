import { campaign } from '../campaign/campaign.ts'
import { miniGameCard } from '../miniGames/cards.ts'
import { shotLimitStages } from '../miniGames/shotLimitStages.ts'
import { tapStages } from '../miniGames/tapStages.ts'
import { puzzleStages } from '../puzzles/stages.ts'
import type { Host } from './cast.ts'
import { coinTableStages } from './coinTables/stages.ts'
import { matchScripts } from './matches/characterMatch.ts'
import { hostMatches } from './matches/matches.ts'
import { portraitCard } from './matches/opponents.ts'

/** The stages of all characters, by code. */
export const scripts = {
  ...puzzleStages,
  ...shotLimitStages,
  ...tapStages,
  ...coinTableStages,
  ...matchScripts(hostMatches),
}

/** A character's own campaign: the stages "CT", his name and their numbers in order, then the match against him. */
export function storyOf(host: Host) {
  const match = `CT${host}`
  const listed = Object.keys(scripts)
  const chapters = listed.filter(code => new RegExp(`^${match}(_\\d)+$`).test(code)).sort()
  return campaign({
    codeName: `Zell${host}`,
    games: [...chapters, ...listed.filter(code => code === match)].map(
      code => miniGameCard(code) ?? portraitCard(code, host),
    ),
    scripts,
  })
}
