import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '8Ball_Bot': StartVO
  }
}

/** A live match of 8-ball against a bot, which this device plays. */
export { imports } from './8Ball_Online.ts'
