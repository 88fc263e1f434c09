import type { Material, Motion, ObjDef, SceneVO } from '../../../../../host/scene/types.ts'
import { shieldBT } from './balls.ts'
import {
  audios,
  ball,
  block,
  type CameraPlan,
  cloths,
  coin,
  coinMeshes,
  colorMeshes,
  cushionModel,
  fixed,
  fromMenu,
  lineTool,
  markObj,
  mesh,
  numberMeshes,
  roomMeshes,
  type Setting,
  shaders,
  stage,
  sweepingAimTool,
  two,
} from './parts.ts'
import { cloth, floor, poolBackWalls, poolCushions, poolHoles, poolJaws } from './shapes.ts'

export interface PoolSetting extends Setting {
  /** Tables of the gravity and tap stages have no marks and no shields. */
  kind: 'standard' | 'tap' | 'gravity'
  ballBT: Material
  ballEx: Motion
  /** Code of the player's table mark. */
  tabDecal?: string
  /** Object 28 is a blue ball, not a block. */
  blueBall?: boolean
  OnResLoaded: SceneVO['OnResLoaded']
}

const R = 0.55
const gravityCamera: CameraPlan = { pos: [40, 50, 40], at: [50, 50, 0], far: 300, eye: 0.1, look: 0.15 }

/** The pool table with its balls, coins and tools. Scripts place objects by their position in `objs`. */
export function poolScene(set: PoolSetting): SceneVO {
  const { url, kind } = set
  const standard = kind === 'standard'
  const fine = standard || !set.initVO ? 'gdw/goldwing' : 'objs/table2'
  const cueBall = 'ixo/Pool/mesh/objs/obj_ball_cue.x3d'
  const user = cloths.user(url, set.tabDecal || 'Standard')
  const headString = cloths.headString(url)
  const target = cloths.target(url)
  return {
    audios,
    shaders: shaders(set.useCubeMap),
    anis: [
      ...roomMeshes(set, {
        x3dTable: 'ixo/Pool/mesh/objs/pool_table.x3d',
        x3dTableH: `ixo/Pool/mesh/${fine}.x3d`,
        x3dTableS: 'ixo/Pool/mesh/objs/table_s.x3d',
        x3dCue: cueBall,
        x3dCueH: cueBall,
      }),
      mesh('obj_ball_shdw', url('ixo/Pool/mesh/objs/obj_ball_shdw.x3d')),
      ...numberMeshes(url),
      ...coinMeshes(url),
      ...colorMeshes(url),
      ...(standard ? [mesh('obj_shield', url('ixo/Pool/mesh/objs/obj_shield.x3d'))] : []),
    ],
    marks: standard ? [user, headString, target] : [],
    objs: [
      ...tableObjs(set),
      ...(standard
        ? [
            markObj('user_mark', user),
            markObj('8ball_mark', headString),
            markObj('ball_mark', target),
            shield(set),
          ]
        : []),
    ],
    ed_objs: [{ name: 'TestBox', type: 'obj', shape: 'box', x: 3, y: 3, z: 3, color: [1, 0, 0, 1] }],
    ammos: [],
    stage: stage(set, kind === 'gravity' ? gravityCamera : fromMenu(set)),
    effects: [],
    OnResLoaded: set.OnResLoaded,
  }
}

/** 0 to 30. */
function tableObjs(set: PoolSetting): ObjDef[] {
  const { url, cldGrp, cldMsk, sndGrp } = set
  const kind = { r: R, bt: set.ballBT, ex: set.ballEx, shadow: 'obj_ball_shdw' }
  const walls = { lgc_cld_grp: cldGrp.Static, lgc_cld_msk: cldMsk.Static, cld_audio_grp: sndGrp.Static }
  const exits = { lgc_cld_grp: cldGrp.Hole, lgc_cld_msk: cldMsk.Hole }
  const smooth = { friction: 0, rolling_friction: 0 }
  const color = (name: string) => ball(set, kind, `ball_${name}`, `obj_ball_${name}`)
  return [
    fixed(
      set,
      'table',
      'Static',
      poolCushions,
      { restitution: 0.92, ...smooth },
      {
        ani_body: 'obj_table',
        ex_ani: [null, { body: 'obj_table_s' }],
        ...walls,
        ...cushionModel,
      },
    ),
    sweepingAimTool(set, 'cue', R),
    fixed(set, 'table_surface', 'Ground', cloth, { restitution: 0, friction: 1, rolling_friction: 1 }),
    trigger(fixed(set, 'table_holes', 'Hole', poolHoles, {}, exits)),
    trigger(
      fixed(
        set,
        'room_floor',
        'Floor',
        floor,
        { restitution: 0, friction: 0, rolling_friction: 1000 },
        exits,
      ),
    ),
    fixed(set, 'hole_wall', 'FallBall', poolBackWalls, { restitution: 0, ...smooth }),
    ball(set, kind, 'ball_cue', 'obj_ball_cue', true),
    ...Array.from({ length: 15 }, (_, i) => ball(set, kind, `ball_${two(i + 1)}`, `obj_ball_${two(i + 1)}`)),
    { name: 'room', type: 'obj', ani_body: 'obj_room', ex_ani: [null, { body: 'obj_room_s' }] },
    fixed(set, 'hole_side_wall', 'Static', poolJaws, { restitution: 0.95, ...smooth }, walls),
    lineTool(url, 'place_line', 'tool_head'),
    lineTool(url, 'place_mark', 'tool_head2'),
    coin(set, 'obj_coin'),
    coin(set, 'obj_bomb'),
    set.kind === 'standard' && !set.blueBall ? block(set) : color('blue'),
    color('red'),
    color('green'),
  ]
}

/** The body tells of balls and does not stop them. */
export function trigger(def: ObjDef): ObjDef {
  return def.sim ? { ...def, sim: { ...def.sim, trigger: 1 } } : def
}

/** Keeps cue balls out of a pocket. */
function shield(set: PoolSetting): ObjDef {
  return {
    name: 'hole_shield',
    type: 'dyna',
    ani_body: 'obj_shield',
    sim: {
      type: 'obj',
      cld_grp: set.cldGrp.Shield ?? 0,
      cld_msk: set.cldMsk.Shield ?? 0,
      bt_info: shieldBT,
      shape: { type: 'cydr', r: 0.75, h: 1.1, offset: [0, 0, 0] },
      offset: [0, 0, 0],
    },
  }
}
