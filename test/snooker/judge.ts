import type { ShotLog } from '#pool/ixo/Pool/game/rules/types.ts'
import { readShot } from '../judge/shot.ts'

const COLOURS = [16, 17, 18, 19, 20, 21]
const worth = (ball: number) => Math.max(ball - 14, 1)

/** A second referee, who keeps a whole frame in his head and knows nothing of the game's own rules. */
export class SnookerJudge {
  shooter = 0
  scores = [0, 0]
  break = 0
  table = new Set(Array.from({ length: 21 }, (_, i) => i + 1))
  winner: number | null = null
  /** The last shot has potted a red. */
  #afterRed = false

  /** Seats at which the computer plays. */
  constructor(private readonly computers: readonly number[]) {}

  get #reds() {
    return [...this.table].filter(ball => ball < 16)
  }
  get #colours() {
    return COLOURS.filter(ball => this.table.has(ball))
  }
  get on() {
    if (this.#afterRed) return COLOURS
    return this.#reds.length ? this.#reds : this.#colours.slice(0, 1)
  }

  /** Whether the lead is more than five points larger than all that is left on the table. */
  get #isDecided() {
    const { scores } = this
    const left = this.#colours.reduce((sum, ball) => sum + worth(ball), 8 * this.#reds.length)
    return Math.abs(scores[0] - scores[1]) > left + 5
  }

  passTurn() {
    this.shooter = 1 - this.shooter
    this.break = 0
    this.#afterRed = false
  }

  /** The text of the shot's first foul; "" for none. */
  #foulOf(events: readonly { log: number; ball: number }[], first: number | null) {
    const redOn = this.on[0] < 16
    let pots = 0
    for (const { log, ball } of events) {
      if (ball === 0) return '白球落袋'
      if (log !== 5) continue
      if (redOn && ball >= 16) return pots ? '非红球落袋' : '彩球落袋'
      if (!redOn && (pots || ball !== first)) return '非指定彩球落袋'
      if (!redOn && ball < 16) return '红球落袋'
      pots++
    }
    if (first === null) return '白球打空'
    return this.on.includes(first) ? '' : '白球撞错'
  }

  /** Returns the messages to the players, and whether the next one has the cue ball in hand. */
  judge(log: readonly ShotLog[]) {
    const { potted, jumped, events, first, cueOff } = readShot({ log, called: null })
    const { shooter, on, scores } = this
    const foul = this.#foulOf(events, first)
    const inOrder = !this.#afterRed && !this.#reds.length
    const points = foul ? 0 : potted.reduce((sum, ball) => sum + worth(ball), 0)
    const down = [...potted, ...jumped]
    for (const ball of down) this.table.delete(ball)

    if (points) {
      scores[shooter] += points
      this.break += points
      this.#afterRed = on[0] < 16
    } else this.passTurn()
    if (foul) scores[1 - shooter] += Math.max(4, ...[first ?? 0, ...potted, inOrder ? on[0] : 0].map(worth))

    const lastBlack = inOrder && on[0] === 21 && potted.includes(21) && scores[0] !== scores[1]
    const staysDown = inOrder && points ? on[0] : 0
    const isBack = (ball: number) => ball >= 16 && (ball !== staysDown || ball === 21)
    if (!lastBlack) for (const ball of down.filter(isBack)) this.table.add(ball)
    const givenUp = !points && this.computers.includes(this.shooter) && this.#isDecided
    if (lastBlack || givenUp) this.winner = scores[0] > scores[1] ? 0 : 1
    const end = this.winner !== null && (givenUp && this.winner !== this.shooter ? '电脑认输' : '胜负已定')
    return { told: [foul, end].filter(text => text), inHand: cueOff }
  }
}
