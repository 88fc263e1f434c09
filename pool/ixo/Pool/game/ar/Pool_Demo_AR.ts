/*
 * Adds this mode's start data to `Modes` and names what it loads: the AR table, with the
 * tutorial's own rules, screen and aiming state.
 */
import { ai, LESSONS, mode } from '../modes.ts'
import type { TutorialVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Pool_Demo_AR: TutorialVO
  }
}

/** The tutorial on a real surface. */
export const imports = mode({
  texts: ['demo'],
  env: 'game_env_ar',
  logic: 'lgc_demo',
  screen: 'demo/uiPoolDemoAR',
  parts: ['utBages', 'demo/stDemoAimAR', 'stShootRun', 'dlgCuePos', ...LESSONS, 'stOverOffline', ...ai()],
})
