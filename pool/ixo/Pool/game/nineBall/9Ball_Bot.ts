import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '9Ball_Bot': StartVO
  }
}

/** A live match of 9-ball against a bot, which this device plays. */
export { imports } from './9Ball_Online.ts'
