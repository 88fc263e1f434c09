import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    '8Ball_BotAR': StartVO
  }
}

/** A live match of 8-ball in AR against a bot, which this device plays. */
export { imports } from './8Ball_OnlineAR.ts'
