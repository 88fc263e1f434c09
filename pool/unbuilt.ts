/**
 * Screens and modes that menus open already and that have no script yet: opening one ends in a message. Whoever builds
 * one declares it beside its code and removes its line here.
 */
import type { Flag } from '#host/hud/types.ts'
import type { ScriptName } from './scripts.ts'

interface UnbuiltScreens {
  // Chat
  uiChat: { chatSsn: object; gameChat?: Flag; gameUI?: object; page?: 'GameInvite' }
}

declare module './ui/app/screens.ts' {
  interface Screens extends UnbuiltScreens {}
}

type None<Names extends never> = Names
/** Fails to compile when one of the names above has a script by now. */
export type BuiltMeanwhile = None<keyof UnbuiltScreens & ScriptName<'ui/dlc/'>>
