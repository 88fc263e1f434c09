import type { StageInfo } from '#pool/data/story/defs.ts'
import type { MiniGameStage } from '#pool/ixo/Pool/game/story/miniGameStage.ts'
import { openMatchPage } from '../match/fixture.ts'
import type { Solver } from '../stages/stages.ts'
import { pickFigure, popChain } from './endlessPlayers.ts'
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
    puzzle.leave()
    return won && !!(second || lacksCoins) && !!third
  }
  return {
    wins: (stage, { seed = 1 }) => earnsStars(stage, seed),
    search(stage, effort) {
      for (let seed = 1; seed <= DEALS * effort; seed++)
        if (earnsStars(stage, seed)) return { strokes: [], seed }
      return null
    },
  }
}

const MINUTE = 60_000

/** A stage without an end counts as won when a minute of it can be played, with a move that succeeds at least. */
export const endlessSolver = (move: (puzzle: Puzzle) => unknown) => async (): Promise<Solver> => {
  const h = await openMatchPage()
  h.tick(60)
  const wins = (stage: StageInfo) => {
    const puzzle = Puzzle.open(h, stage)
    let succeeded = false
    for (const end = h.tqz.now() + MINUTE; h.tqz.now() < end; ) if (move(puzzle)) succeeded = true
    const isOver = puzzle.screen.gameOver
    puzzle.leave()
    return succeeded && !isOver && !h.traps.length
  }
  return { wins, search: stage => (wins(stage) ? { strokes: [] } : null) }
}
export const openPopGridSolver = endlessSolver(popChain)
export const openOddBallSolver = endlessSolver(puzzle => {
  pickFigure(puzzle, true)
  return puzzle.ixo.lgcDif.curCombo
})
