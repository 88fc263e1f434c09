import type { ShotLog } from '#pool/ixo/Pool/game/rules/types.ts'

/** What a referee knows when the shot begins, and what he has seen of it. */
export interface Before {
  shooter: number
  state: number
  /** Of both players. */
  types: number[]
  /** Balls on the cloth. */
  table: ReadonlySet<number>
  /** Place of the pocket that was called. */
  called: readonly number[] | null
  /** An 8 that falls too early comes back. */
  keeps8: boolean
  log: readonly ShotLog[]
}

export interface Verdict {
  foul: boolean
  /** The banner's text, "" for none. */
  text: string
  /** Seat of the winner and of who shoots next. */
  winner: number | null
  next: number | null
  state: number
  types: number[]
}

export function readShot({ log, called }: Pick<Before, 'log' | 'called'>) {
  const pots = log.filter(one => one.log === 5)
  const potted = pots.map(({ ball }) => ball)
  const jumped = log
    .filter(one => one.log === 6 && !potted.includes(one.ball))
    .map(one => 'ball' in one && one.ball)
  const contact = log.findIndex(one => one.log === 4)
  const met = log[contact]
  return {
    potted,
    jumped: jumped as number[],
    events: log.filter(one => one.log === 5 || one.log === 6),
    first: met?.log === 4 ? met.ball1 + met.ball2 : null,
    rails: met ? log.slice(contact).filter(one => one.log === 3).length : 0,
    cueOff: [...potted, ...jumped].includes(0),
    isWrongPocket(ball: number) {
      const { pos } = pots.find(one => one.ball === ball)!
      return !!called && Math.hypot(pos[0]! - called[0]!, pos[1]! - called[1]!) > Math.sqrt(8)
    },
  }
}
