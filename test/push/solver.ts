import type { StageInfo } from '#pool/data/story/defs.ts'
import { onTable } from '#pool/ixo/Pool/game/rules/types.ts'
import { openMatchPage } from '../match/fixture.ts'
import { Puzzle } from '../puzzles/fixture.ts'
import { endlessSolver } from '../puzzles/solver.ts'
import type { Solver } from '../stages/stages.ts'
import { type Step, TapPlayer } from './player.ts'

/** Ways past all coins and round all bombs, with few enough pushes for the third star. */
// biome-ignore format: a route reads best on few lines
const ROUTES: Readonly<Record<string, readonly Step[]>> = {
  CTXiaoLi_0_1: [[59, 50], [62, 55], 1, [50, 50], [41, 50], [38, 45], 2],
  CTXiaoYing_0_1: [[37, 55], 5, [37, 45], 6, [50, 45], 4, [63, 45], 2, [63, 55], 1, [50, 55], 3],
  CTAJian_0_4: [
    [46.8, 50], [37, 45], 6, [47.5, 43.1], [50, 46.8], 4, [58, 43], [63, 45], 2, [53.2, 50], [63, 55], 1,
    [52.5, 56.9], [50, 53.2], 3, [42, 57], [37, 55], 5,
  ],
  CTMaLi_0_1: [
    [40, 50], [37, 45], 6, [44.5, 43.1], [44, 53], [50, 55], 3, [56, 55], [56, 45], [50, 45], 4, [50, 47.5], 7,
    [53, 50], [61, 50], [63, 55], 1, [63, 45], 2, [61, 50], [52, 50], [45, 57], [39, 57], [37, 55], 5,
  ],
}

/** The scripted player follows the stage's route, and must earn every star. */
export async function openTapSolver(): Promise<Solver> {
  const h = await openMatchPage()
  h.tick(60)
  const wins = (stage: StageInfo) => {
    const game = Puzzle.open(h, stage)
    new TapPlayer(game).follow(ROUTES[stage.codeName] ?? [])
    h.advance(1100)
    const won = game.screen.gameResult === 1 && !!stage.getWinStar?.().every(Boolean)
    game.leave()
    return won
  }
  return { wins, search: stage => (wins(stage) ? { strokes: [] } : null) }
}

/** Steers the rolling cue ball at the next ball. */
export const openGravitySolver = endlessSolver(game => {
  const player = new TapPlayer(game)
  const { balls, cueBall } = player.logic
  const target = balls.slice(1).find(onTable)?.getPos()
  if (target) {
    const [pos, speed] = [cueBall.getPos(), cueBall.getVSpeed()]
    const change = [0, 1].map(i => (1.5 * (target[i] - pos[i])) / player.distanceTo(target) - speed[i])
    const strength = Math.hypot(...change)
    if (strength > 0.1) player.push([pos[0] + change[0], pos[1] + change[1]], strength)
  }
  game.h.tick(30)
  return player.logic.curBallDropped
})
