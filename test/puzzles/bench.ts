/*
 * Times each tick of a crowded ball field over up to 40 shots of 70 ticks, and reports the median
 * and the 99th percentile in milliseconds.
 */
import { puzzleStages } from '#pool/data/dlc/puzzles/stages.ts'
import { openMatchPage } from '../match/fixture.ts'
import { Puzzle } from './fixture.ts'
import { ShooterPlayer } from './shooterPlayer.ts'

const SHOTS = 40
const TICKS_A_SHOT = 70

/** The largest field, brought forward until the table is nearly full. A tick includes the painter's lists. */
async function ballField() {
  const h = await openMatchPage()
  h.tick(60)
  const puzzle = Puzzle.open(h, puzzleStages.CTPuz_20(h.page))
  const player = new ShooterPlayer(puzzle, () => true)
  const ticks: number[] = []
  for (let shot = 0; shot < SHOTS && !puzzle.screen.gameOver; shot++) {
    // Shifts the target by as much as the foremost ball is short of 52: a target of 10 with that
    // ball at 40 becomes 22.
    puzzle.field.setTgtPos(puzzle.field.getTgtPos() + 52 - puzzle.field.getMaxBallPos())
    h.until(() => puzzle.ixo.lgcPuz.aimBall)
    puzzle.tap(player.bestAim())
    for (let i = 0; i < TICKS_A_SHOT; i++) {
      const start = performance.now()
      h.tick()
      h.scenes.views()
      ticks.push(performance.now() - start)
    }
  }
  ticks.sort((a, b) => a - b)
  return [
    { name: 'ball-field-tick', value: ticks[ticks.length >> 1], unit: 'ms' },
    { name: 'ball-field-tick-99', value: ticks[Math.floor(ticks.length * 0.99)], unit: 'ms' },
  ]
}

export const benches = [ballField]
