import type { Ixo } from '../../game/ixo.ts'
import type { PlayedMove } from '../../game/moves.ts'
import { aimInsetView } from '../aim/stroke.ts'
import { aimFilmView } from './filmView.ts'
import { Playback } from './playback.ts'

/** Plays the moves of a finished round for its video. Whatever the round holds, the recording ends. */
class stAimVCR extends Playback {
  readonly name = 'stAimVCR'

  override updateCam(now?: 0 | 1) {
    super.updateCam(now)
    aimFilmView(this.ixo, this.camPos, this.camTgt, now)
  }
  protected override beginMoves() {
    // The film does not begin with a glide from wherever its camera was.
    this.updateCam(1)
    super.beginMoves()
  }
  protected override moveFetched(found: boolean) {
    if (!found) this.screen.endVCR()
  }

  /** A called pocket is not shown. */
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
