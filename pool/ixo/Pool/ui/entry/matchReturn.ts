import type { Handle } from '#host/types.ts'
import type { GameInfo } from '#pool/data/lobby/dataIXOGameSys.ts'
import { openOnlineGame } from '#pool/ui/app/onlineGames.ts'
import type { uiPoolStart } from './uiPoolStart.ts'

/** ms */
const LOOK_EVERY = 1000
/** Wait from one try to open the match to the next, ms: each that fails shows the player a message. */
const OPEN_EVERY = 15_000

/**
 * Leads a player back to his live match while it goes on without him: after a reload, a login on another device or a
 * lost network.
 */
export class MatchReturn {
  #timer: Handle = 0

  constructor(readonly entry: uiPoolStart) {
    entry.appEnv.data.ixos.Pool.addHubView('Login', entry, () => this.#look())
    this.#look()
  }

  /** True while the player is in a game or on his way to one, or has a dialog to answer. */
  get #mustWait() {
    const { appEnv, curMode, wantedSub } = this.entry
    return (
      !curMode ||
      appEnv.stack.isPlaying ||
      wantedSub === 'suGameScanXS' ||
      appEnv.curPmt ||
      appEnv.dlgNewMark.isOpen
    )
  }

  #look() {
    const lobby = this.entry.appEnv.data.ixos.Pool
    const match = lobby.liveGames.find(({ stake }) => stake)
    if (!match) return
    this.#lookIn(LOOK_EVERY)
    // The lobby may not have heard yet that the match is over.
    if (!this.#mustWait) lobby.NT_GetGameInfo(match.gameId, this.#open, this)
  }

  #lookIn(ms: number) {
    const { form } = this.entry.appEnv
    form.clearTimeout(this.#timer)
    this.#timer = form.setTimeout(ms, this.#look, this)
  }

  #open(game: GameInfo) {
    if (game.code !== 0 || game.endTime || this.#mustWait) return
    const { entry } = this
    const { appEnv } = entry
    const tag = game.isAR ? 'Quick' : 'Online'
    // The menu from which such a match is sought: there, "again" seeks the next one.
    entry.loadMode(tag, missing => {
      if (this.#mustWait) return
      if (!missing) appEnv.mainUIDock?.setCurTab(0, tag)
      if (game.isAR) appEnv.faceToFace = { userWantAgain: 0 }
      openOnlineGame(appEnv, game.gameId)
      this.#lookIn(OPEN_EVERY)
    })
  }
}
