import type { Ixo } from '../../game/ixo.ts'

/** After a win. A streak that has changed since `before` came from the server, and holds this win already. */
export function countWin({ appEnv, uiGameUI }: Ixo, before: number | null) {
  const lobby = appEnv.data.ixos.Pool
  if (lobby.curWinCombo === before && !uiGameUI.startVO.isAR) lobby.curWinCombo++
  lobby.maxWinCombo = Math.max(lobby.maxWinCombo, lobby.curWinCombo)
}
