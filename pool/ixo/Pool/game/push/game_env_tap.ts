import type { Ixo } from '../ixo.ts'
import { ballBT, ballEx } from '../scenes/balls.ts'
import { poolScene } from '../scenes/poolScene.ts'
import { GameEnv, type SceneSetting } from '../table/gameEnv.ts'

/** The table of the tap stages: without marks and shields. */
class TapEnv extends GameEnv {
  protected scene(setting: SceneSetting) {
    return poolScene({ ...setting, kind: 'tap', ballBT, ballEx })
  }
}

export default (ixo: Ixo) => ixo.addEnv(new TapEnv(ixo, 'plain'))
