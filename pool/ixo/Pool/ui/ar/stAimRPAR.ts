import type { Placed } from '#host/scene/types.ts'
import { arEnvOf } from '../../game/ar/game_env_ar.ts'
import type { Ixo } from '../../game/ixo.ts'
import type { PlayedMove } from '../../game/moves.ts'
import { showPlayedLine } from '../playback/line.ts'
import { stAimRP } from '../playback/stAimRP.ts'
import { BAR_REST } from './controls.ts'

/** Shows another player's turn in AR, from where the player stands and without a shot clock. */
class stAimRPAR extends stAimRP {
  protected override readonly hasShotClock = false

  override resetCam() {
    arEnvOf(this.ixo).takeSeat()
    super.resetCam()
  }
  override updateCam() {}
  protected override placeDragBar(power: number) {
    this.uiBox.dragBar?.setPos([BAR_REST[0], BAR_REST[1] + power])
  }
  /** Ignores a stroke that comes ahead of the round's list of moves. It is played when that list has come. */
  override execFXMove(move: PlayedMove) {
    if (move.op !== 'shootCue') super.execFXMove(move)
  }
  override OnTestRayEvent(hit: Placed) {
    showPlayedLine(this, hit, true)
  }
}

export default (ixo: Ixo) => ixo.addState('stAimRP', new stAimRPAR(ixo))
