import type { Handle } from '#host/types.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match, RoundEndVO, RoundReply } from '../../game/match.ts'
import { readRound } from './passTurn.ts'

/** Wait for the server's reply until the player is asked whether he wants to leave, and until he is asked again; ms. */
const PATIENCE = 20_000

/** Ends the round of an online match after a shot. The game goes on when both devices have the same table. */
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
  screen.beforeRoundSent(end, () => sendTurn(ixo, match, end))
}

/** Sends the end of a turn-based round. The game waits for the reply until the player wants to leave. */
function sendTurn(ixo: Ixo, match: Match, end: RoundEndVO) {
  const { appEnv, ixoForm, txtLib, uiGameUI: screen } = ixo
  let isAnswered = false
  let timer: Handle = 0
  const wait = () => {
    if (isAnswered || ixo.deadOut) return
    appEnv.busy(txtLib.正在提交回合)
    timer = ixoForm.setTimeout(PATIENCE, askToLeave, ixo)
  }
  const askToLeave = () => appEnv.ask(txtLib.提交未答, () => screen.closeGame(), wait)
  wait()
  match.NT_EndRound(
    end,
    reply => {
      isAnswered = true
      ixoForm.clearTimeout(timer)
      appEnv.closePmt(appEnv.dlgAsk)
      onReply(ixo, reply)
    },
    ixo,
  )
}

function onReply(ixo: Ixo, reply: RoundReply) {
  const { appEnv, txtLib, uiGameUI: screen } = ixo
  const match = ixo.data.game
  if (ixo.deadOut || !match) return
  appEnv.endBusy()
  // The opponent has given up meanwhile, and the result shows already.
  if (match.gameInfo?.endTime) return
  if (reply.code) {
    const why = txtLib.提交失败Info(reply.info || appEnv.cssLib.txt.error.网络错误)
    appEnv.tell(txtLib.数据提交失败, why, () => screen.closeGame())
    return
  }
  screen.roundAccepted(reply)
  match.nextRound()
  screen.chooseNewRoundState()
}
