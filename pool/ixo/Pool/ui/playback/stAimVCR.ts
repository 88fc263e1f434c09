import type { Ixo } from '../../game/ixo.ts'
import type { PlayedMove } from '../../game/moves.ts'
import { aimInsetView } from '../aim/stroke.ts'
import { aimFilmView } from './filmView.ts'
import { Playback } from './playback.ts'

/** The state that shows the moves of a finished round for a video. If moves are missing, the recording still ends. */
class stAimVCR extends Playback {
  readonly name = 'stAimVCR'

  override updateCam(now?: 0 | 1) {
    super.updateCam(now)
    aimFilmView(this.ixo, this.camPos, this.camTgt, now)
  }
  protected override beginMoves() {
    // The camera jumps to its first position, so that the film does not start with a movement.
    this.updateCam(1)
    super.beginMoves()
  }
  protected override moveFetched(found: boolean) {
    if (!found) this.screen.endVCR()
  }

  /** Plays the stroke without showing a called pocket. */
  protected override shoot(move: PlayedMove) {
    aimInsetView(this)
    this.gameEnv.hintHitBall = -1
    this.ixo.switchState(this.ixo.stShootRunVCR, 0, this.shotOf(move))
  }
  override giveUpTurn() {
    this.screen.endVCR()
  }
}

export default (ixo: Ixo) => ixo.addState('stAimVCR', new stAimVCR(ixo))
