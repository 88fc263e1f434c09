import type { ObjDef, SceneVO } from '#host/scene/types.ts'
import type { Ixo } from '../ixo.ts'
import { ballBT, ballEx } from '../scenes/balls.ts'
import { simulation } from '../scenes/parts.ts'
import { poolScene } from '../scenes/poolScene.ts'
import type { SceneSetting } from '../table/gameEnv.ts'
import { OwnGameEnv } from '../table/ownGameEnv.ts'

/** The scene's first objects: table, balls, room and guides, without coins, blocks and marks. */
const OBJECTS = 26
const CUE_BALL = 6
const BALL_SOUND = 2

/** A leaner pool table in a 3D game of its own, whose balls slide further and roll out sooner. No mode uses it. */
class AlternateEnv extends OwnGameEnv {
  constructor(ixo: Ixo) {
    super(ixo, 'alternate')
  }

  protected scene(setting: SceneSetting): SceneVO {
    const scene = poolScene({
      ...setting,
      // Fine meshes are used on a fast device, and only when `init` was asked for them.
      fastDevice: this.initVO && this.page.tqz.System.getProperty('DeviceSpeed') === '3' ? 1 : 0,
      kind: 'gravity',
      ballBT: { ...ballBT, restitution: 0.98 },
      ballEx: { ...ballEx, mov_rowf_big_factor: 0.007, mov_rowf_mid_factor: 0.006, mov_friction: 0.007 },
    })
    const { audios = [], objs, stage } = scene
    const cueBall: ObjDef = { ...objs[CUE_BALL], ani_body: 'obj_ball_11' }
    const click = { ...audios[BALL_SOUND], vol_max_speed: undefined, vol_max: 384, vol_min: 64 }
    return {
      ...scene,
      audios: audios.with(BALL_SOUND, click),
      objs: objs.slice(0, OBJECTS).with(CUE_BALL, cueBall),
      stage: { ...stage, sim_feild: { ...stage.sim_feild, ...simulation, g_force: 5 } },
    }
  }

  // The menus' music goes on as it is.
  protected override startMusic() {}
  protected override restoreMusic() {}
}

export default (ixo: Ixo) => ixo.addEnv(new AlternateEnv(ixo))
