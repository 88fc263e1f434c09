/*
 * Assembles the scene record for a snooker table from shared room, coin and table helpers plus
 * snooker's own shapes and ball meshes. `snookerScene` makes each cloth mark once and passes the
 * same value to `marks` and to the object that shows it. Balls are tied to their meshes by name
 * alone, so `snookerMeshes` and `snookerObjs` must number them alike.
 */
import type { Material, Motion, ObjDef, SceneVO } from '#host/scene/types.ts'
import {
  audios,
  ball,
  block,
  cloths,
  coinMeshes,
  fromMenu,
  markObj,
  mesh,
  roomMeshes,
  type Setting,
  shaders,
  stage,
  two,
} from './parts.ts'
import { snookerCushions, snookerHoles, snookerJaws } from './shapes.ts'
import { listed, tableParts } from './tableParts.ts'

interface SnookerSetting extends Setting {
  ballBT: Material
  ballEx: Motion
  OnResLoaded: SceneVO['OnResLoaded']
}

const R = 0.395
/**
 * The order sets both mesh number and scene position: red, at index 0, gets mesh 1 and position 7;
 * black, at index 6, gets mesh 7 and position 13.
 */
const colors = ['red', 'yellow', 'green', 'brown', 'blue', 'pink', 'black']

/** The snooker table. */
export function snookerScene(set: SnookerSetting): SceneVO {
  const { url } = set
  const table = 'ixo/Pool/mesh/snk/tab_snk_xs.x3d'
  const cueBall = 'ixo/Pool/mesh/objs/obj_snkball_cue.x3d'
  const baulk = cloths.baulk(url)
  const spot = cloths.spot(url)
  return {
    audios,
    shaders: shaders(set.useCubeMap),
    anis: [
      ...roomMeshes(set, {
        x3dTable: table,
        x3dTableH: 'ixo/Pool/mesh/snk/tab_snk.x3d',
        x3dTableS: table,
        x3dCue: cueBall,
        x3dCueH: cueBall,
      }),
      ...snookerMeshes(url),
      ...coinMeshes(url),
    ],
    marks: [baulk, spot],
    objs: snookerObjs(set, markObj('snk_mark', baulk), markObj('spot_mark', spot)),
    ed_objs: [],
    ammos: [],
    stage: stage(set, fromMenu(set)),
    effects: [],
    OnResLoaded: set.OnResLoaded,
  }
}

/** Shadow, then balls 1 to 7: red, yellow, green, brown, blue, pink, black. */
export const snookerMeshes = (url: Setting['url']) =>
  ['shdw', ...colors.map((_, i) => two(i + 1))].map(part =>
    mesh(`obj_snkball_${part}`, url(`ixo/Pool/mesh/objs/obj_snkball_${part}.x3d`)),
  )

function snookerObjs(set: SnookerSetting, baulk: ObjDef, spot: ObjDef): ObjDef[] {
  const balls = { r: R, bt: set.ballBT, ex: set.ballEx, shadow: 'obj_snkball_shdw' }
  const shape = { cushions: snookerCushions, holes: snookerHoles, jaws: snookerJaws, balls, cue: 'cuesnk' }
  const colored = colors.map((color, i) => ball(set, balls, `ball_${color}`, `obj_snkball_${two(i + 1)}`))
  // The highest key is 32, so the list has 33 entries; unused positions such as 5 and 14 to 21
  // become empty objects, which keeps later positions fixed.
  return listed({
    ...tableParts(set, shape),
    ...Object.fromEntries(colored.map((def, i) => [7 + i, def])),
    28: block(set),
    31: baulk,
    32: spot,
  })
}
