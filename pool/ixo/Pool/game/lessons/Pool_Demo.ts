/*
 * Builds the script list of the mode for the first lesson: aiming scripts, further lessons,
 * offline ending and computer player.
 */
import { ai, LESSONS, mode } from '../modes.ts'
import type { TutorialVO } from '../screen.ts'

declare module '#pool/ui/app/games.ts' {
  interface Modes {
    Pool_Demo: TutorialVO
  }
}

/** The lessons that teach the controls. */
export const imports = mode({
  env: 'game_env',
  logic: 'lgc_demo',
  screen: 'demo/uiPoolDemo',
  parts: ['utBages', 'demo/stDemoAim', ...LESSONS, 'stOverOffline', ...ai()],
})
