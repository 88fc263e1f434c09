/*
 * Assembles one scene record from the shared parts and the caller's settings. The meshes and marks
 * are listed under names, and `backgroundObjs` builds objects that refer to them by those names,
 * so a rename must be made on both sides. The device flag chooses meshes and view resolution here,
 * but it is not passed on to the object list. The scene lists no sounds, neither for itself nor
 * for contacts of its balls.
 */
import type { Flag, ObjDef, SceneVO, V3 } from '#host/scene/types.ts'
import { ballEx } from './balls.ts'
import {
  aimTool,
  ballModel,
  cloths,
  coinMeshes,
  colorMeshes,
  cushionModel,
  fromMenu,
  grid,
  lineTool,
  mesh,
  numberMeshes,
  type Setting,
  shaders,
  simulation,
  sun,
  two,
} from './parts.ts'
import { snookerMeshes } from './snookerScene.ts'

/**
 * `initCamPos` and `initCamAt` are not read here; the whole record goes to `fromMenu`, which
 * returns the camera pose.
 */
interface BackgroundSetting {
  url: Setting['url']
  w: number
  h: number
  fastDevice: Flag
  useCubeMap: Flag
  initCamPos?: V3 | null
  initCamAt?: V3 | null
  OnResLoaded: SceneVO['OnResLoaded']
}

/** The table behind the menus: both tables and all balls, which lie still. */
export function backgroundScene(set: BackgroundSetting): SceneVO {
  const { url, fastDevice: fast } = set
  const objs = 'ixo/Pool/mesh/objs/'
  // Stem of two file names: a fast device takes `tab_snk.x3d` as the main mesh, any other takes
  // `tab_snk_xs.x3d`, which is also the `_s` mesh.
  const snooker = 'ixo/Pool/mesh/snk/tab_snk'
  // The order matters, because `backgroundObjs` takes these apart by position.
  const marks = [cloths.baulk(url), cloths.headString(url), cloths.target(url)]
  const [shadow, ...snookerBalls] = snookerMeshes(url)
  // Scales only the view's pixels: with `w` 800 and `h` 600 a fast device gets 1600 by 1200, while
  // the aspect stays 4:3.
  const size = fast ? 2 : 1
  // One pose feeds both the view's camera and the stage's `cam_pos` and `cam_at`, so the two start
  // out equal.
  const { pos, at } = fromMenu(set)
  return {
    audios: [],
    shaders: shaders(set.useCubeMap),
    anis: [
      mesh('obj_room', url(`${objs}room.x3d`)),
      mesh('obj_room_s', url(`${objs}obj_room.x3d`)),
      mesh('obj_table', url(fast ? 'ixo/Pool/mesh/gdw/goldwing.x3d' : `${objs}pool_table.x3d`)),
      mesh('obj_table_s', url(`${objs}table_s.x3d`)),
      mesh('obj_ball_cue', url(`${objs}obj_ball_cue.x3d`)),
      mesh('obj_ball_shdw', url(`${objs}obj_ball_shdw.x3d`)),
      ...numberMeshes(url),
      ...coinMeshes(url),
      ...colorMeshes(url),
      mesh('obj_tablesnk', url(`${snooker}${fast ? '' : '_xs'}.x3d`)),
      mesh('obj_tablesnk_s', url(`${snooker}_xs.x3d`)),
      mesh('obj_snkball_cue', url(`${objs}obj_snkball_cue.x3d`)),
      shadow,
      ...snookerBalls,
    ],
    marks,
    objs: backgroundObjs(url, marks),
    ed_objs: [],
    ammos: [],
    stage: {
      layer: '3DScene',
      view: {
        r2tex_box: null,
        tex_url: 'ShowView://PoolCam',
        w: size * set.w,
        h: size * set.h,
        camera: {
          fov: 40,
          near: 5,
          far: 100,
          aspect: set.w / set.h,
          pos,
          at,
          up: [0, 0, 1],
        },
        cam_spring: 0.01,
        cam_control: 1,
        sun,
      },
      ex_views: [],
      cam_pos: pos,
      cam_at: at,
      cam_spring: 0.01,
      sim_feild: {
        block_sets: [
          { name: 'Ground', group: 0, mask: 2, ...grid },
          { name: 'Static', group: 1, mask: 3, ...grid },
        ],
        ...simulation,
      },
      scene: { w: 1024, h: 1024, col_cnt: 1, row_cnt: 1, view_grid: 2 },
      touch_box: {},
      shadow_tex: { tex_w: 512, zone_w: 250, zone_h: 250, zone_z: 0 },
    },
    effects: [],
    OnResLoaded: set.OnResLoaded,
  }
}

function backgroundObjs(url: Setting['url'], marks: { name: string }[]): ObjDef[] {
  const dyna = (name: string, ani_body?: string): ObjDef => ({
    name,
    type: 'dyna',
    ...(ani_body && { ani_body }),
  })
  // The second body is found by suffix, `obj_table` giving `obj_table_s`, so a mesh of that name
  // has to be in `anis` as well.
  const table = (name: string, body: string): ObjDef => ({
    ...dyna(name, body),
    ex_ani: [null, { body: `${body}_s` }],
    ...cushionModel,
  })
  // The type follows from the end of the name: `ball_cue` and `snkball_cue` become `pool_cue`, all
  // others `pool_ball`. The last two fields come after `ballModel` so that they win over fields of
  // the same name in it.
  const ball = (name: string, body: string, r: number, shadow: string): ObjDef => ({
    name,
    type: name.endsWith('cue') ? 'pool_cue' : 'pool_ball',
    ani_body: body,
    ani_shdw: shadow,
    shadow_z: r,
    ...ballModel,
    cld_audios: [],
    ex_physics: ballEx,
  })
  // Must not be handed to `map` directly: the index would arrive as `r`, and the first ball would
  // get 0 instead of 0.55. `snooker` takes only a name and has no such trouble.
  const pool = (name: string, r = 0.55) => ball(`ball_${name}`, `obj_ball_${name}`, r, 'obj_ball_shdw')
  const snooker = (name: string) => ball(`snkball_${name}`, `obj_snkball_${name}`, 0.395, 'obj_snkball_shdw')
  const numbers = (n: number) => Array.from({ length: n }, (_, i) => two(i + 1))
  const [baulk, headString, target] = marks
  const mark = (name: string, entry: { name: string }): ObjDef => ({ name, type: 'mark', mark: entry.name })
  return [
    table('table', 'obj_table'),
    aimTool(url, 'cuesnk'),
    dyna('table_surface'),
    dyna('table_holes'),
    dyna('room_floor'),
    dyna('hole_wall'),
    pool('cue'),
    ...numbers(15).map(n => pool(n)),
    { name: 'room', type: 'obj', ani_body: 'obj_room', ex_ani: [null, { body: 'obj_room_s' }] },
    dyna('hole_side_wall'),
    lineTool(url, 'place_line', 'tool_head'),
    lineTool(url, 'place_mark', 'tool_head2'),
    dyna('obj_coin', 'obj_coin'),
    dyna('obj_bomb', 'obj_bomb'),
    dyna('obj_block', 'obj_block'),
    pool('red', 0.395),
    pool('green', 0.395),
    mark('snk_mark', baulk),
    mark('ball_mark', target),
    mark('8ball_mark', headString),
    table('snktable', 'obj_tablesnk'),
    snooker('cue'),
    ...numbers(7).map(snooker),
  ]
}
