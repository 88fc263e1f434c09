import type { Material, Motion, ObjDef, SceneVO } from '../../../../../host/scene/types.ts'
import {
  audios,
  ball,
  block,
  cloths,
  coin,
  coinMeshes,
  cushionModel,
  fixed,
  fromMenu,
  lineTool,
  markObj,
  mesh,
  roomMeshes,
  type Setting,
  shaders,
  stage,
  sweepingAimTool,
  two,
} from './parts.ts'
import { trigger } from './poolScene.ts'
import { cloth, floor, snookerCushions, snookerHoles, snookerJaws } from './shapes.ts'

export interface SnookerSetting extends Setting {
  ballBT: Material
  ballEx: Motion
  OnResLoaded: SceneVO['OnResLoaded']
}

const R = 0.395
const colors = ['red', 'yellow', 'green', 'brown', 'blue', 'pink', 'black']

/** The snooker table. Numbers that it leaves out hold an empty object. */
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
  const { url, cldGrp, cldMsk, sndGrp } = set
  const kind = { r: R, bt: set.ballBT, ex: set.ballEx, shadow: 'obj_snkball_shdw' }
  const walls = { lgc_cld_grp: cldGrp.Static, lgc_cld_msk: cldMsk.Static, cld_audio_grp: sndGrp.Static }
  const exits = { lgc_cld_grp: cldGrp.Hole, lgc_cld_msk: cldMsk.Hole }
  const smooth = { friction: 0, rolling_friction: 0 }
  const list: Record<number, ObjDef> = {
    0: fixed(
      set,
      'table',
      'Static',
      snookerCushions,
      { restitution: 0.92, ...smooth },
      {
        ani_body: 'obj_table',
        ex_ani: [null, { body: 'obj_table_s' }],
        ...walls,
        ...cushionModel,
      },
    ),
    1: sweepingAimTool(set, 'cuesnk', R),
    2: fixed(set, 'table_surface', 'Ground', cloth, { restitution: 0, friction: 1, rolling_friction: 1 }),
    3: trigger(fixed(set, 'table_holes', 'Hole', snookerHoles, {}, exits)),
    4: trigger(
      fixed(
        set,
        'room_floor',
        'Floor',
        floor,
        { restitution: 0, friction: 0, rolling_friction: 1000 },
        exits,
      ),
    ),
    6: ball(set, kind, 'ball_cue', 'obj_ball_cue', true),
    22: { name: 'room', type: 'obj', ani_body: 'obj_room', ex_ani: [null, { body: 'obj_room_s' }] },
    23: fixed(set, 'hole_side_wall', 'Static', snookerJaws, { restitution: 0.95, ...smooth }, walls),
    24: lineTool(url, 'place_line', 'tool_head'),
    25: lineTool(url, 'place_mark', 'tool_head2'),
    26: coin(set, 'obj_coin'),
    27: coin(set, 'obj_bomb'),
    28: block(set),
    31: baulk,
    32: spot,
  }
  colors.forEach((color, i) => {
    list[7 + i] = ball(set, kind, `ball_${color}`, `obj_snkball_${two(i + 1)}`)
  })
  return Array.from({ length: 33 }, (_, i) => list[i] ?? {})
}
