import { ai, base, mode, ONLINE } from '../modes.ts'
import type { StartVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Snk_Online: StartVO
  }
}

/** An online match of snooker: turn by turn, or watched again. */
export const imports = mode({
  env: 'game_envsnk',
  logic: 'lgc_Snk',
  screen: 'uiPoolGame',
  parts: [...base(), 'snookerBars', ...ONLINE, ...ai('game/ai/aiPlaceCueSnk')],
})
