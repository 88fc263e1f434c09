import type { StageInfo } from '#pool/data/story/defs.ts'
import type { MiniGameStage } from '#pool/ixo/Pool/game/story/miniGameStage.ts'
import { openMatchPage } from '../match/fixture.ts'
import type { Solver } from '../stages/stages.ts'
import { Puzzle } from './fixture.ts'
import { ShooterPlayer } from './shooterPlayer.ts'

/** Deals that a search tries for each unit of effort. */
const DEALS = 40

/** A line of the ball shooter is the seed of a deal with which the scripted player earns every star there is. */
export async function openShooterSolver(): Promise<Solver> {
  const h = await openMatchPage()
  h.tick(60)
  const earnsStars = (stage: StageInfo & Partial<MiniGameStage>, seed: number) => {
    const puzzle = Puzzle.open(h, stage, seed)
    // A coin star on a map without coins is out of reach.
    const lacksCoins = stage.showCoin && !puzzle.ixo.lgcPuz.totalCoin
    const stars = () => stage.getWinStar?.() ?? []
    new ShooterPlayer(puzzle, () => !stars()[lacksCoins ? 1 : 0]).playToEnd()
    const [second, third] = stars()
    const won = puzzle.screen.gameResult === 1
    if (process.env.DBG) console.log(stage.codeName, seed, won, puzzle.ixo.lgcPuz.curScore, puzzle.screen.getTime()|0, h.traps)
    puzzle.leave()
    return won && !!(second || lacksCoins) && !!third
  }
  return {
    wins: (stage, { seed = 1 }) => earnsStars(stage, seed),
    search(stage, effort) {
      for (let seed = 1; seed <= DEALS * effort; seed++) if (earnsStars(stage, seed)) return { strokes: [], seed }
      return null
    },
  }
}
