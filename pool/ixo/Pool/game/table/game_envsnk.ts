/*
 * Builds the snooker table on GameEnv, with its own pockets, scene and marks. The base class calls
 * `scene` before loading and `placeTable` once everything has loaded.
 */
import type { SceneVO } from '#host/scene/types.ts'
import type { Ixo } from '../ixo.ts'
import { ballBT, ballEx } from '../scenes/balls.ts'
import { snookerPockets } from '../scenes/pockets.ts'
import { SNOOKER_DROP } from '../scenes/shapes.ts'
import { snookerScene } from '../scenes/snookerScene.ts'
import { GameEnv, type SceneSetting } from './gameEnv.ts'

/** The snooker table. */
class SnookerEnv extends GameEnv {
  constructor(ixo: Ixo) {
    super(ixo, 'snooker', snookerPockets())
  }

  protected scene(setting: SceneSetting): SceneVO {
    return snookerScene({ ...setting, ballBT, ballEx })
  }

  protected override placeTable() {
    // Lowers only the table's own mesh; the other walls, the pockets and the floor keep their
    // heights.
    super.placeTable(-SNOOKER_DROP)
    this.placeMark(31, 40.4, 49.9, 0.5)
    // Spots of pink and black.
    this.placeMark(32, 56.4, 50, 0.5)
    this.placeMark(32, 63.0844, 50, 0.5)
  }

  /** The coarse table has lower pockets. */
  override sideCamInHole(view: number, pocket: number) {
    // For pocket 2 the eye stands 2.7 back at height 1 on a fast device, otherwise 2 back at 0.4.
    if (this.fastDevice) super.sideCamInHole(view, pocket)
    else this.lookAcross(view, pocket, pocket === 2 || pocket === 3 ? 2 : 1.5, 0.4, 0.32)
  }
}

export default (ixo: Ixo) => ixo.addEnv(new SnookerEnv(ixo))
