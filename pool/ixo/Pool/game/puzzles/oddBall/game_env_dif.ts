import type { SceneVO } from '#host/scene/types.ts'
import { ARStart } from '../../ar/arStart.ts'
import type { Ixo } from '../../ixo.ts'
import { audios, mesh, ownCamera, shaders, stage } from '../../scenes/parts.ts'
import type { SceneSetting } from '../../table/gameEnv.ts'
import { pickSpark } from '../effects.ts'
import { SurfaceEnv } from '../surfaceEnv.ts'

/** Half a metre from the figures and above them: at their own height the search would look under the surface. */
const OFFSET = [0, -0.3, -0.5]
/** Field of view across the page, in degrees. It shows the outer figures whole. */
const FOV = 52
/** Height of a figure's feet. Its origin is the centre of its body, so that touching it anywhere picks it. */
const FEET = -1.28

/** The scene of the odd ball: nothing but its figure, which the rules place. */
class OddBallEnv extends SurfaceEnv {
  readonly ar = new ARStart(this, { offset: OFFSET, surfaceZ: FEET })

  constructor(ixo: Ixo) {
    super(ixo, 'plain')
  }

  protected scene(set: SceneSetting): SceneVO {
    const plain = stage(set, { ...ownCamera, pos: [60, 50, 40] })
    const view = {
      ...plain.view,
      camera: { ...plain.view.camera, fov: FOV, near: 0.3 },
      ...this.ar.viewFields(),
    }
    return {
      audios,
      shaders: shaders(set.useCubeMap),
      anis: [mesh('obj_bird', set.url('ixo/Pool/mesh/diff/obj_bird.x3d'))],
      objs: [{ name: 'obj_bird', type: 'obj', ani_body: 'obj_bird' }],
      stage: { ...plain, view, touch_box: {} },
      effects: [pickSpark],
      OnResLoaded: set.OnResLoaded,
    }
  }
  protected override placeTable() {}
}

export default (ixo: Ixo) => ixo.addEnv(new OddBallEnv(ixo))
