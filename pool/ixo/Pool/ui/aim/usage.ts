import type { Ixo } from '../../game/ixo.ts'
import { sessionOf } from '../../game/screen.ts'

/** Logs which aiming controls new players try. */
export function logFirstUse({ appEnv }: Ixo, fields: Record<string, number>) {
  if (appEnv.isNewDevice || sessionOf(appEnv)?.isFirstDay) appEnv.createUserFBLogVO('AimAct', fields)
}
