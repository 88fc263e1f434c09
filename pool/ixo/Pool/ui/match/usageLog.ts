/*
 * Turns the state of a match screen into usage events. `start` and `end` first ask `kind` for a
 * mode and a game name and then add fields that suit the mode, while `round` passes its fields on
 * to `logRound`. Nothing is cached: each call reads the screen afresh, so the screen must still
 * hold its match and rules when `end` runs.
 */
import type { EventFields } from '#pool/ui/app/usage/usage.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { GameUI } from '../../game/screen.ts'

/** The distance that is logged when the players' positions are unknown. */
const FAR = 2_000_000

/** Logs the start, the rounds and the end of a match. */
export class MatchLog {
  constructor(readonly screen: GameUI) {}

  protected kind(): [mode: string, game: string] {
    const { ixo, dataGame, startVO } = this.screen
    const { name } = ixo.gameLogic
    // Checked first, because a fast game also has a `dataGame` and would otherwise be logged as
    // `Chat`.
    if (dataGame?.gameInfo?.fastGame) return [startVO.isAR ? 'AROnline' : 'Online', 'VS']
    if (dataGame) return ['Chat', name]
    return [startVO.rule?.codeName === 'AROffline' ? 'AROffline' : 'Offline', name]
  }
  /** The computer's level. */
  protected level(): string | number | undefined {
    return this.screen.startVO.rule?.codeName
  }
  #levelField(): EventFields {
    const ai = this.level()
    // Empty for an online match or an unknown level, so that no `ai` field is sent.
    return this.screen.dataGame || ai === undefined ? {} : { ai }
  }

  start() {
    const { appEnv, dataGame: match } = this.screen
    let fields = this.#levelField()
    if (match?.gameInfo?.fastGame) {
      const { chip, curChipNum, curGemNum } = match.gameInfo
      // Accepts numbers and numeric strings and cuts off fractions: '12.7' gives 12, a missing
      // value gives 0.
      const whole = (n: number | string | undefined) => Math.trunc(Number(n ?? 0))
      fields = {
        gameChip: whole(chip),
        bot: match.isBotGame ? 1 : 0,
        userChip: whole(curChipNum),
        userGem: whole(curGemNum),
      }
    }
    appEnv.userActLogs.logGameStart(...this.kind(), fields)
  }
  round(fields: EventFields) {
    logRound(this.screen.ixo, fields)
  }
  end() {
    const { appEnv, dataGame: match, gameResult: result, isOwnGame } = this.screen
    const [mode, game] = this.kind()
    // A turn-based match goes on after the player has left it.
    const goesOn = match && !match.gameInfo?.fastGame && !match.gameInfo?.endTime
    // Spectators log no end, and neither does a player who leaves a turn-based match without an
    // `endTime`.
    if (!isOwnGame || goesOn) return
    let fields = mode === 'Offline' ? this.#levelField() : {}
    // For an online match this replaces the fields from the line above instead of adding to them.
    if (match) fields = match.gameInfo?.fastGame ? { dis: FAR } : { isBdy: 1 }
    appEnv.userActLogs.logGameEnd(mode, game, { result, ...fields })
  }
}

/** Logs the rounds of new players. */
export function logRound({ appEnv }: Ixo, fields: EventFields) {
  const { isFirstDay } = appEnv.data.main
  if (appEnv.isNewDevice || isFirstDay) appEnv.createUserFBLogVO('GameRound', fields)
}
