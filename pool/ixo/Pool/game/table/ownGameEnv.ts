import type { Game } from '#host/scene/types.ts'
import { GameEnv } from './gameEnv.ts'

/** Volume of the music while such a game runs, in percent. */
const QUIET = 20
const FULL = 100

/** A table with a 3D game of its own. The menus' scene stands still behind it, and goes on when it is freed. */
export abstract class OwnGameEnv extends GameEnv {
  protected override takeGame(): Game {
    this.startMusic()
    return this.form.createGame('vek')
  }
  protected override releaseGame() {
    this.form.freeGame(this.game)
    this.restoreMusic()
  }

  /** The music of the menus goes on, quietly. */
  protected startMusic() {
    this.appEnv.setMusicVol(QUIET)
  }
  protected restoreMusic() {
    this.appEnv.setMusicVol(FULL)
  }
}
