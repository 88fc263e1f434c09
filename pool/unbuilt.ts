/**
 * Screens and modes that menus open already and that have no script yet: opening one ends in a message. Whoever builds
 * one declares it beside its code and removes its line here.
 */
import type { Flag } from '#host/hud/types.ts'
import type { ScriptName } from './scripts.ts'
import type { NoRecord } from './ui/app/screens.ts'

interface UnbuiltScreens {
  // Chat
  uiChat: { chatSsn: object; gameChat?: Flag; gameUI?: object; page?: 'GameInvite' }
}

interface UnbuiltModes {
  // Table editor
  Pool_Edit: NoRecord
  Pool_Edit_Snooker: NoRecord
}

declare module './ui/app/screens.ts' {
  interface Screens extends UnbuiltScreens {}
}
declare module './ui/app/games.ts' {
  interface Modes extends UnbuiltModes {}
}

type None<Names extends never> = Names
/** Fails to compile when one of the names above has a script by now. */
export type BuiltMeanwhile = None<
  (keyof UnbuiltScreens & ScriptName<'ui/dlc/'>) | (keyof UnbuiltModes & ScriptName<'ixo/Pool/game/'>)
>
