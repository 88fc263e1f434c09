/*
 * Builds the scene of the pool table from a setting. `poolScene` picks the meshes, marks and
 * camera that suit the kind of stage and leaves the bodies to `tableObjs`, which lays its own
 * numbered slots over those of `tableParts`. Slots 0 to 30 come first for each kind, and what only
 * a standard table has follows them, so that positions used by scripts do not shift.
 */
import type { Material, Motion, ObjDef, SceneVO } from '#host/scene/types.ts'
import { shieldBT } from './balls.ts'
import {
  audios,
  ball,
  block,
  cloths,
  coinMeshes,
  colorMeshes,
  fixed,
  fromMenu,
  markObj,
  mesh,
  numberMeshes,
  ownCamera,
  roomMeshes,
  type Setting,
  shaders,
  stage,
  two,
} from './parts.ts'
import { poolBackWalls, poolCushions, poolHoles, poolJaws } from './shapes.ts'
import { listed, smooth, tableParts } from './tableParts.ts'

export interface PoolSetting extends Setting {
  /** Tables of the gravity and tap stages have no marks and no shields. */
  kind: 'standard' | 'tap' | 'gravity'
  ballBT: Material
  ballEx: Motion
  /** Code of the player's table mark. */
  tabDecal?: string
  /** Object 28 is a blue ball instead of a block. */
  blueBall?: boolean
  OnResLoaded: SceneVO['OnResLoaded']
}

const R = 0.55

/** The pool table with its balls, coins and tools. Scripts place objects by their position in `objs`. */
export function poolScene(set: PoolSetting): SceneVO {
  const { url, kind } = set
  const standard = kind === 'standard'
  // Matters just on a fast device, and only if `initVO` names no `x3dTableH`. On a tap or gravity
  // table a nonzero number as `initVO` picks `table2`, though it names no meshes.
  const fine = standard || !set.initVO ? 'gdw/goldwing' : 'objs/table2'
  const cueBall = 'ixo/Pool/mesh/objs/obj_ball_cue.x3d'
  // An empty code counts as none. `marks` and the mark objects use the same three entries, so
  // their names agree.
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
    stage: stage(set, kind === 'gravity' ? ownCamera : fromMenu(set)),
    effects: [],
    OnResLoaded: set.OnResLoaded,
  }
}

/** The scene's objects 0 to 30. */
function tableObjs(set: PoolSetting): ObjDef[] {
  const balls = { r: R, bt: set.ballBT, ex: set.ballEx, shadow: 'obj_ball_shdw' }
  const shape = { cushions: poolCushions, holes: poolHoles, jaws: poolJaws, balls, cue: 'cue' }
  // Ball 1 goes to slot 7 as '01' and ball 15 to slot 21. The two digits must match the mesh names
  // that `numberMeshes` makes.
  const numbered = Array.from({ length: 15 }, (_, i) => [7 + i, two(i + 1)] as const)
  const color = (name: string) => ball(set, balls, `ball_${name}`, `obj_ball_${name}`)
  // The spread comes first so that the slots written after it win over those of `tableParts`.
  // `CoinProps` places slot 28 when it is asked for a block.
  return listed({
    ...tableParts(set, shape),
    5: fixed(set, 'hole_wall', 'FallBall', poolBackWalls, { restitution: 0, ...smooth }),
    ...Object.fromEntries(numbered.map(([at, name]) => [at, color(name)])),
    28: set.kind === 'standard' && !set.blueBall ? block(set) : color('blue'),
    29: color('red'),
    30: color('green'),
  })
}

/** A shield that keeps cue balls out of a pocket. */
function shield(set: PoolSetting): ObjDef {
  // With standard collisions the group is 2048 and the mask 512 | 4096 = 4608. The radius of 0.75
  // exceeds the 0.66 and 0.68 of the pockets.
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
