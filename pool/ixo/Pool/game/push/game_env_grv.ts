import type { Ixo } from '../ixo.ts'
import { gravityBT, gravityEx } from '../scenes/balls.ts'
import { poolScene } from '../scenes/poolScene.ts'
import type { SceneSetting } from '../table/gameEnv.ts'
import { OwnGameEnv } from '../table/ownGameEnv.ts'

/** The table of the gravity stages, whose cloth does not stop a slow ball. */
class GravityEnv extends OwnGameEnv {
  protected scene(setting: SceneSetting) {
    return poolScene({ ...setting, kind: 'gravity', ballBT: gravityBT, ballEx: gravityEx })
  }
}

export default (ixo: Ixo) => ixo.addEnv(new GravityEnv(ixo, 'plain'))
