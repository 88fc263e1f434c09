import type { SnookerLayout } from '#pool/ixo/Pool/game/snooker/position.ts'
import { BLACK, BLUE, BROWN, GREEN, On, PINK, YELLOW } from '#pool/ixo/Pool/game/snooker/table.ts'

/** Points on the table, as "x,y x,y …". */
type Points = string

const COLOUR_NUMBERS = { yellow: YELLOW, green: GREEN, brown: BROWN, blue: BLUE, pink: PINK, black: BLACK }
type Colour = keyof typeof COLOUR_NUMBERS
const SPOTS: Record<Colour, Points> = {
  yellow: '40.4,46.4',
  green: '40.4,53.6',
  brown: '40.4,50',
  blue: '50,50',
  pink: '56.3,50',
  black: '63.1,50',
}

/** Where the balls lie. A colour that is not named lies on its spot; one at "" has been potted. */
export interface Balls extends Partial<Record<Colour, Points>> {
  cue: Points
  reds?: Points
}

function place(points: Points, first: number) {
  return points
    .split(/\s+/)
    .filter(Boolean)
    .map((point, i) => {
      const [x, y] = point.split(',').map(Number)
      return { idx: first + i, pos: [x, y, 0.39], rot: [0, 0, 0, 1] }
    })
}

/** Reds are on as long as there are any. The first aim points at the first ball after the cue ball. */
export function layout(
  { cue, reds = '', ...colours }: Balls,
  options: Partial<SnookerLayout> = {},
): SnookerLayout {
  const places = { ...SPOTS, ...colours }
  const names = Object.keys(COLOUR_NUMBERS) as Colour[]
  return {
    aimBall: 1,
    aimAid: 3,
    aimAng: 0,
    hitBallType: [-1, -1],
    playerScores: [0, 0],
    maxCueScore: [0, 0],
    lgcState: reds ? On.red : On.coloursInOrder,
    balls: [
      ...place(cue, 0),
      ...place(reds, 1),
      ...names.flatMap(name => place(places[name], COLOUR_NUMBERS[name])),
    ],
    ...options,
  }
}
