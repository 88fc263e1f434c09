import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Snk_Bot: StartVO
  }
}

/** A live match of snooker against a bot, which this device plays. */
export { imports } from './Snk_Online.ts'
