import type { SnookerLayout } from '#pool/ixo/Pool/game/snooker/position.ts'
import { BALL_RADIUS } from '#pool/ixo/Pool/game/snooker/table.ts'
import { layout } from '../snooker/layout.ts'

const table = layout(
  {
    cue: '63.92,53.72',
    reds: `42.8,51.6 46.9,55.4 48.3,46.1 52.2,52.7 53.6,42.8 54.9,47.4 55.7,57.2 56.6,53.1
      57.3,49.7 58.1,50.9 58.4,45.3 59.2,48.6 60.3,55.2 61.1,51.8 62,46.4`,
    blue: '45.36,48.5',
    pink: '50.45,44.28',
    black: '63.0844,50',
  },
  { undoCount: 5, aimTip: 0, placeCue: 0, pickUpCue: 0, curCueScore: 0 },
)

/** Rotation of a ball, different for each, as if it had rolled to its place. */
const rolled = (n: number) => [Math.sin(n) * Math.cos(2 * n), Math.sin(n) * Math.sin(2 * n), 0, Math.cos(n)]

/** Snooker positions that no campaign lists: a frame for two after its opening shots, with all reds in the open. */
export const UNLISTED_POSITIONS = {
  '147_15_001': {
    ...table,
    balls: table.balls.map(({ idx, pos: [x, y] }) => ({
      idx,
      pos: [x, y, BALL_RADIUS],
      rot: rolled(idx + 1),
    })),
  },
} satisfies Record<string, SnookerLayout>
