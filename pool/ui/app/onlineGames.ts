import type { AppEnv } from './app_env.ts'
import { openGame } from './games.ts'

/** The round at which a game opens: the first that the player has not watched, or the start for a second look. */
export function openingRound(watched: number, current: number, hasEnded: boolean) {
  if (watched < 0) return 0
  if (hasEnded) return current - watched > 1 ? watched + 1 : 0
  return current > watched ? watched + 1 : Math.max(0, current - 1)
}

/** Opens an online match by its id, at `round` or where the player has left off. A failure ends in a message. */
export function openOnlineGame(appEnv: AppEnv, gameId: string, round?: number) {
  const lobby = appEnv.data.ixos.Pool
  const { tips, error } = appEnv.cssLib.txt
  const watched = lobby.getGamePrg(gameId)
  appEnv.busy(tips.正在进入游戏)
  lobby.NT_GetGameInfo(
    gameId,
    game => {
      if (game.code !== 0) {
        appEnv.endBusy()
        appEnv.inform(game.info || error.网络错误)
        return
      }
      const first = round ?? openingRound(watched, game.round, game.endTime > 0)
      const mode = `${game.rule.mode}_Online${game.isAR ? 'AR' : ''}`
      const rule = { aimAid: appEnv.page.isMatchMode ? 0 : 2 }
      openGame(appEnv, mode, { gameId, isAR: game.isAR, round: first, rule }, 'uiGameUIClass')
    },
    appEnv,
  )
}
