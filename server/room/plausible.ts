import type { JsonRecord } from '#protocol/check.ts'
import type { Move } from '#protocol/records.ts'
import type { Match } from '../store/matches.ts'

/** The part of a table's state that the server checks. */
export interface Table {
  /** Numbers of the balls on the table. */
  balls: Set<number>
  /** Numbers of the golden balls on the table. */
  gold: Set<number>
}

const isList = (value: unknown, length: number): value is number[] =>
  Array.isArray(value) && value.length === length && value.every(entry => typeof entry === 'number')

/** Reads the balls of a round's state; undefined when numbers or positions are impossible. */
export function readTable(state: JsonRecord): Table | undefined {
  const { balls } = state
  if (!Array.isArray(balls) || balls.length > 32) return undefined
  const table: Table = { balls: new Set(), gold: new Set() }
  for (const ball of balls as ({ idx?: unknown; pos?: unknown; goldBall?: unknown } | null)[]) {
    const { idx, pos, goldBall } = ball ?? {}
    if (!Number.isInteger(idx) || table.balls.has(idx as number)) return undefined
    if (!isList(pos, 3) || pos.some(coordinate => Math.abs(coordinate) > 200)) return undefined
    table.balls.add(idx as number)
    if (goldBall) table.gold.add(idx as number)
  }
  return table
}

/** Speeds of a stroke. A bot strikes as hard as it takes to carry a thin cut to a far pocket. */
const MAX_SPEED = { player: 33, bot: 300 }

/** Whether a move is physically possible. The limits are wider than any honest client needs. */
export function isPlausibleMove({ op, speed, trq, pos }: Move, isBot: boolean): boolean {
  if (op === 'shootCue') {
    const most = isBot ? MAX_SPEED.bot : MAX_SPEED.player
    return (
      Math.hypot(...(speed as number[])) <= most && (trq as number[]).every(turn => Math.abs(turn) <= 132)
    )
  }
  if (op === 'hitPos' || op === 'hitPosEnd') return Math.hypot(...(pos as number[])) <= 1.001
  return true
}

/** Largest number of changes between aiming modes in one round. */
const MAX_AIM_MODES = 200

/** A round has one stroke, or one turn given up. It can have both when the player did not call a pocket in time. */
export function isPlausibleRound(moves: Move[]): boolean {
  const count = (op: Move['op']) => moves.filter(move => move.op === op).length
  const [strokes, givenUp] = [count('shootCue'), count('giveUpTurn')]
  return strokes <= 1 && givenUp <= 1 && strokes + givenUp > 0 && count('aimMode') <= MAX_AIM_MODES
}

/** Whether a potted ball can come back to the table: the cue ball, the 8 and the 9, or the colours in snooker. */
const returns = (ball: number, mode: string) =>
  mode === 'Snk' ? ball === 0 || ball >= 16 : [0, 8, 9].includes(ball)

/** Number of object balls in a full rack, by game mode. */
const RACKS: Readonly<Record<string, number>> = { '8Ball': 15, '9Ball': 9, Snk: 21 }
export const MAX_POTTED = 8
/** Shortest possible time to aim, strike, and wait until the balls rest, ms. */
const SHORTEST_STROKE = 300

export const hasStroke = (moves: Move[]) => moves.some(move => move.op === 'shootCue')

/** Balls leave the table only by a stroke, and few can come back. Round 0 has no `before`, but a full rack. */
export function isPlausibleTable(match: Match, before: Table | undefined, after: Table, moves: Move[]) {
  const rack = Array.from({ length: RACKS[match.rule.mode] ?? 0 }, (_, i) => i + 1)
  const lying = before?.balls ?? new Set(rack)
  const potted = [...lying].filter(ball => ball !== 0 && !after.balls.has(ball))
  if (potted.length > (hasStroke(moves) ? MAX_POTTED : 0)) return false
  return [...after.balls].every(ball => lying.has(ball) || returns(ball, match.rule.mode))
}

/** A game that goes on has its cue ball on the table or in hand. */
export const hasCueBall = (state: JsonRecord, { balls }: Table) =>
  balls.has(0) || !!state.placeCue || !!state.pickUpCue

/** `elapsed`: ms since the end of the round before. */
export const isPlausibleDuration = (moves: Move[], elapsed: number) =>
  !hasStroke(moves) || elapsed >= SHORTEST_STROKE

const GROUPS = [0, 8].map(first => Array.from({ length: 7 }, (_, i) => first + i + 1))

/** Whether potting the 8 wins: on the break, or after one whole group has been potted. */
function winsBy8(before: Table | undefined): boolean {
  const left = GROUPS.map(group => group.filter(ball => before?.balls.has(ball)).length)
  return !before || left.includes(0) || left[0] + left[1] === 14
}

/** Whether a match can end in this state and with this winner. */
export function isPlausibleEnd(
  match: Match,
  state: JsonRecord,
  before: Table | undefined,
  { balls }: Table,
  winner: string,
): boolean {
  const { mode } = match.rule
  if (mode === '8Ball') return !balls.has(8) && (winner !== match.curUser || winsBy8(before))
  if (mode === '9Ball') return !balls.has(9)
  if (mode !== 'Snk') return true
  const scores = state.playerScores
  const seat = match.users.indexOf(winner)
  return isList(scores, 2) && scores[seat] > scores[1 - seat]
}
