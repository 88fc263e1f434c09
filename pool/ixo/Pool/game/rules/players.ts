import { sessionOf } from '../screen.ts'
import { lgcPlayer8Ball } from './lgc_player8ball.ts'
import type { Player, RuleLogic } from './types.ts'

/** Strength of the computer in this game; 0 when the other player is a person. */
function strengthOf(ai: number | undefined) {
  return ai === undefined || ai < 0 ? 1 : ai
}

/** The players: the first user, and against him the second one, or the computer under that user's name. */
export function seatPlayers(logic: RuleLogic): Player[] {
  const { ixo, appEnv } = logic
  const [user, other] = ixo.data.gameUsers
  const { lgcPlayerAI } = ixo
  const opponent = (): Player => {
    const match = ixo.data.game
    const rule = ixo.uiGameUI.startVO?.rule
    if (ixo.isOfflineGame) {
      if (rule && strengthOf(rule.ai) > 0) return new lgcPlayerAI(logic, other, rule.ai, rule.dizzy, 1)
    } else if (match?.isBotGame) return new lgcPlayerAI(logic, other, 0, match.isDizzyBot ? 0.01 : 0, 1)
    return new lgcPlayer8Ball(logic, other, 1)
  }
  const players = [new lgcPlayer8Ball(logic, user, 0), opponent()]
  for (const player of players) player.isLocalPlayer = player.userId === sessionOf(appEnv)?.userId ? 1 : 0
  return players
}

/** Both users are people at this device. */
export const seatPeople = (logic: RuleLogic): Player[] =>
  logic.ixo.data.gameUsers.map((user, seat) => {
    const player = new lgcPlayer8Ball(logic, user, seat)
    player.isLocalPlayer = 1
    return player
  })
