import type { Ixo } from '../../game/ixo.ts'

/** Counts a win for the player's streak. If that has changed since `before`, the server has counted the win already. */
export function countWin({ appEnv, uiGameUI }: Ixo, before: number | null) {
  const lobby = appEnv.data.ixos.Pool
  if (lobby.curWinCombo === before && !uiGameUI.startVO.isAR) lobby.curWinCombo++
  lobby.maxWinCombo = Math.max(lobby.maxWinCombo, lobby.curWinCombo)
}
