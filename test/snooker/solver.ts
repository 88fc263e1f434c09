import type { Position } from '#pool/ixo/Pool/game/snooker/position.ts'
import { BALL_SIZE, BLACK, isColour, isRed, On } from '#pool/ixo/Pool/game/snooker/table.ts'
import type { CueStroke } from '../table/shotRun.ts'
import type { Table147 } from './fixture.ts'

type Point = readonly number[]
type Ball = Position['balls'][number]
interface Pot {
  /** Where the cue ball meets the ball. */
  contact: Point
  /** Above 0; 1 is a short, straight shot. */
  ease: number
}
interface Node {
  position: Position
  line: CueStroke[]
  score: number
}

/** Strokes that are tried from each position. */
const TRIES = 24
/** Cosine of the thinnest cut, and of the flattest way into a middle pocket. */
const THINNEST = 0.2
const FLATTEST = 0.5

const distance = (a: Point, b: Point) => Math.hypot(b[0] - a[0], b[1] - a[1])
const direction = (a: Point, b: Point) => [(b[0] - a[0]) / distance(a, b), (b[1] - a[1]) / distance(a, b)]
const dot = (a: Point, b: Point) => a[0] * b[0] + a[1] * b[1]
const round = (value: number, digits: number) => Number(value.toFixed(digits))

function isClear(from: Point, to: Point, balls: readonly Ball[]) {
  const [way, length] = [direction(from, to), distance(from, to)]
  return balls.every(({ pos }) => {
    const along = Math.min(dot([pos[0] - from[0], pos[1] - from[1]], way), length)
    return along <= 0 || distance(pos, [from[0] + way[0] * along, from[1] + way[1] * along]) >= BALL_SIZE
  })
}

/** What a maximum break plays next. */
function targetsOf({ balls, lgcState }: Position) {
  if (lgcState === On.red) return balls.filter(ball => isRed(ball.idx))
  if (lgcState === On.anyColour) return balls.filter(ball => ball.idx === BLACK)
  return balls.filter(ball => isColour(ball.idx)).slice(0, 1)
}

/** Finds maximum breaks with a beam search, which plays every stroke on the real table. */
export class Solver {
  constructor(
    private readonly table: Table147,
    private readonly random: () => number,
  ) {}

  /** The pockets that a ball can reach, with room behind it for the cue ball. */
  #openPockets({ balls }: Position, ball: Ball) {
    const { holePos, holeNms } = this.table.ixo.gameEnv
    const others = balls.filter(other => other.idx && other !== ball)
    return holePos.flatMap((pocket, i) => {
      const normal = holeNms[i]
      const isMiddle = !normal[0]
      // A corner is aimed at between its jaws.
      const goal = isMiddle ? pocket : [pocket[0] + 0.4 * normal[0], pocket[1] + 0.4 * normal[1]]
      const way = direction(ball.pos, goal)
      const contact = [ball.pos[0] - way[0] * BALL_SIZE, ball.pos[1] - way[1] * BALL_SIZE]
      if (isMiddle && -dot(way, normal) < FLATTEST) return []
      if (Math.abs(contact[0] - 50) > 15.8 || Math.abs(contact[1] - 50) > 7.8) return []
      if (others.some(other => distance(other.pos, contact) < BALL_SIZE)) return []
      return isClear(ball.pos, goal, others)
        ? [{ way, contact, length: distance(ball.pos, goal), others }]
        : []
    })
  }
  pots(position: Position): Pot[] {
    const cue = position.balls[0].pos
    return targetsOf(position).flatMap(ball =>
      this.#openPockets(position, ball).flatMap(({ way, contact, length, others }) => {
        const cut = dot(direction(cue, contact), way)
        if (cut < THINNEST || !isClear(cue, contact, others)) return []
        return [{ contact, ease: cut / (1 + (length + distance(cue, contact)) / 15) }]
      }),
    )
  }

  /** A good position has an easy pot, and few balls that cannot be potted from where they lie. */
  #rate(position: Position) {
    const ease = Math.max(0, ...this.pots(position).map(pot => pot.ease))
    if (!ease) return null
    const stuck = position.balls.filter(ball => ball.idx && !this.#openPockets(position, ball).length)
    return 2 * ease - stuck.reduce((sum, ball) => sum + (ball.idx === BLACK ? 2 : 0.5), 0)
  }

  #strokeAt(cue: Point, pots: readonly Pot[]): CueStroke {
    const { random } = this
    const [{ contact }] = pots
      .map(pot => ({ ...pot, lot: pot.ease ** 2 * random() }))
      .sort((a, b) => b.lot - a.lot)
    const error = (0.03 * (random() - 0.5)) / Math.max(distance(cue, contact), 1)
    return {
      angle: round(Math.atan2(contact[1] - cue[1], contact[0] - cue[0]) + error, 4),
      power: round(0.15 + 0.75 * random() ** 1.5, 2),
      spin: [0, round(2 * random() - 1, 1)],
    }
  }

  /** The strokes of a 147 from a layout; null when a beam of this width finds none. */
  solve(layout: Position, width: number): CueStroke[] | null {
    const { logic, lay, strike } = this.table
    let beam: Node[] = [{ position: layout, line: [], score: 0 }]
    while (beam.length) {
      const next: Node[] = []
      // A position that is hard to go on from gets more tries.
      for (let i = 0; i < width * TRIES * (next.length < width ? 8 : 1); i++) {
        const { position, line } = beam[i % beam.length]
        const pots = this.pots(position)
        if (!pots.length) return null
        const stroke = this.#strokeAt(position.balls[0].pos, pots)
        lay(position)
        const { gameEnd, gameWin, legal, dropBallNum, ballScore } = strike(stroke)
        if (gameWin && legal) return [...line, stroke]
        if (gameEnd || dropBallNum !== 1 || (position.lgcState === On.anyColour && ballScore !== 7)) continue
        const reached = logic.getRoundSnap()
        const score = this.#rate(reached)
        if (score !== null) next.push({ position: reached, line: [...line, stroke], score })
      }
      beam = next.sort((a, b) => b.score - a.score).slice(0, width)
    }
    return null
  }
}
