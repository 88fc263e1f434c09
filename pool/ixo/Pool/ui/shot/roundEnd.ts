import type { Ixo } from '../../game/ixo.ts'
import type { Match, RoundReply } from '../../game/match.ts'
import { readRound } from './passTurn.ts'

/** Ends the round of an online shot: sends it, and goes on when both sides have the same table. */
export function submitRound(ixo: Ixo, match: Match) {
  const screen = ixo.uiGameUI
  if (!match.isHostUser) {
    if (match.isBotGame && match.isSyncGame) match.NT_EndRoundBOT(readRound(ixo))
    screen.enterWaitSyncState()
    return
  }
  const end = readRound(ixo)
  if (match.gameInfo?.fastGame) {
    match.NT_EndRound(end)
    screen.enterWaitSyncState()
    return
  }
  screen.beforeRoundSent(end, () => {
    ixo.appEnv.busy(ixo.txtLib.正在提交回合)
    match.NT_EndRound(end, reply => onReply(ixo, reply), ixo)
  })
}

function onReply(ixo: Ixo, reply: RoundReply) {
  const { appEnv, txtLib, uiGameUI: screen } = ixo
  const match = ixo.data.game
  if (ixo.deadOut || !match) return
  appEnv.endBusy()
  if (reply.code) {
    const why = txtLib.提交失败Info(reply.info || appEnv.cssLib.txt.error.网络错误)
    appEnv.tell(txtLib.数据提交失败, why, () => screen.closeGame())
    return
  }
  screen.roundAccepted(reply)
  match.nextRound()
  screen.chooseNewRoundState()
}
