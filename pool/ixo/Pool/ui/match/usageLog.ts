import type { EventFields } from '#pool/ui/app/usage/usage.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { Match } from '../../game/match.ts'
import type { GameUI } from '../../game/screen.ts'

/** Logged as the players' distance when their positions are unknown. */
const FAR = 2_000_000

/** Mode and game name for the usage log. */
function kindOf(ixo: Ixo, match: Match | null, { startVO }: GameUI): [mode: string, game: string] {
  const { name } = ixo.gameLogic
  if (match?.gameInfo?.fastGame) return [startVO.isAR ? 'AROnline' : 'Online', 'VS']
  if (match) return ['Chat', name]
  return [startVO.rule?.codeName === 'AROffline' ? 'AROffline' : 'Offline', name]
}

export function logStart(ixo: Ixo, match: Match | null, screen: GameUI) {
  const { userActLogs } = ixo.appEnv
  const [mode, game] = kindOf(ixo, match, screen)
  const { rule } = screen.startVO
  let fields: EventFields = {}
  if (match?.gameInfo?.fastGame) {
    const { chip, curChipNum, curGemNum } = match.gameInfo
    const whole = (n: number | string | undefined) => Math.trunc(Number(n ?? 0))
    fields = {
      gameChip: whole(chip),
      bot: match.isBotGame ? 1 : 0,
      userChip: whole(curChipNum),
      userGem: whole(curGemNum),
    }
  } else if (!match && rule) fields = { ai: rule.codeName }
  userActLogs.logGameStart(mode, game, fields)
}

export function logEnd(ixo: Ixo, match: Match | null, screen: GameUI) {
  const { userActLogs } = ixo.appEnv
  const [mode, game] = kindOf(ixo, match, screen)
  const { startVO, gameResult: result = -2 } = screen
  if (match?.gameInfo?.fastGame) userActLogs.logGameEnd(mode, game, { result, dis: FAR })
  else if (match) userActLogs.logGameEnd(mode, game, { result, isBdy: 1 })
  else if (mode === 'Offline' && startVO.rule)
    userActLogs.logGameEnd(mode, game, {
      result,
      ...(startVO.rule.codeName && { ai: startVO.rule.codeName }),
    })
  else userActLogs.logGameEnd(mode, game, { result })
}

/** Logs the rounds of new players. */
export function logRound({ appEnv }: Ixo, fields: EventFields) {
  const { isFirstDay } = appEnv.data.main
  if (appEnv.isNewDevice || isFirstDay) appEnv.createUserFBLogVO('GameRound', fields)
}
