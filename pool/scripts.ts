import type { ScriptTable } from '../host/types.ts'

/** Everything that the game asks for by name while it runs. What a script always needs it imports like any module. */
export const scripts: ScriptTable = {
  qev_kestrom: () => import('./qev_kestrom.ts'),
}
