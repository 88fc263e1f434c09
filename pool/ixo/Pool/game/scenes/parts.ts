import type { TextureBox } from '#host/hud/types.ts'
import type {
  AudioDef,
  Flag,
  MarkDef,
  Material,
  MeshDef,
  Motion,
  ObjDef,
  ShaderDef,
  Shape,
  StageDef,
  V3,
  ViewDef,
} from '#host/scene/types.ts'
import type { Collisions, GroupName } from './groups.ts'

/** What the scenes of all tables have in common. */

/** What a table environment tells the scene that it builds. */
export interface Setting extends Collisions {
  /** Returns the address of a file in the package. */
  url(path: string): string
  /** Width of the page, in page units. */
  w: number
  h: number
  /** 1 on a device that draws the fine meshes. */
  fastDevice: Flag
  useCubeMap: Flag
  /** Meshes that a start record names instead of the usual ones; anything but a record means none. */
  initVO?: Partial<MeshPaths> | number | null
  /** Boxes of the match screen into which a view is drawn, where it has them. */
  r2tBox?: TextureBox | null
  vcrBox?: TextureBox | null
  /** Present position of the menus' camera. */
  initCamPos?: V3 | null
  initCamAt?: V3 | null
}

export interface MeshPaths {
  x3dRoom: string
  x3dRoomS: string
  x3dTable: string
  x3dTableH: string
  x3dTableS: string
  x3dCue: string
  x3dCueH: string
}

const objs = 'ixo/Pool/mesh/objs/'

const pathOf = (set: Setting, slot: keyof MeshPaths, usual: string) =>
  set.url((set.initVO && typeof set.initVO === 'object' && set.initVO[slot]) || usual)

export const mesh = (name: string, x3d: string): MeshDef => ({
  name,
  x3d,
  actions: [{ name: 'stand', clips: [{ start: 0, end: 1 }] }],
})

/** Meshes of the room, the table and the cue ball, in the detail that suits the device. */
export function roomMeshes(set: Setting, usual: Omit<MeshPaths, 'x3dRoom' | 'x3dRoomS'>): MeshDef[] {
  const { fastDevice: fast } = set
  const table = fast ? 'x3dTableH' : 'x3dTable'
  const cue = fast ? 'x3dCueH' : 'x3dCue'
  return [
    mesh('obj_room', pathOf(set, 'x3dRoom', `${objs}room.x3d`)),
    mesh('obj_room_s', pathOf(set, 'x3dRoomS', `${objs}obj_room.x3d`)),
    mesh('obj_table', pathOf(set, table, usual[table])),
    mesh('obj_table_s', pathOf(set, 'x3dTableS', usual.x3dTableS)),
    mesh('obj_ball_cue', pathOf(set, cue, usual[cue])),
  ]
}

export const two = (n: number) => String(n).padStart(2, '0')

export const numberMeshes = (url: Setting['url']): MeshDef[] =>
  Array.from({ length: 15 }, (_, i) => `obj_ball_${two(i + 1)}`).map(name =>
    mesh(name, url(`${objs}${name}.x3d`)),
  )

export const colorMeshes = (url: Setting['url']): MeshDef[] =>
  ['blue', 'red', 'green'].map(c => mesh(`obj_ball_${c}`, url(`ixo/Pool/mesh/bt/obj_ball_${c}.x3d`)))

export const coinMeshes = (url: Setting['url']): MeshDef[] =>
  ['coin', 'bomb', 'block'].map(c => mesh(`obj_${c}`, url(`ixo/Pool/mesh/coins/obj_${c}.x3d`)))

/** The sounds of a table. Scripts play them by their position in this list. */
export const audios: AudioDef[] = [
  sound('cue_s', 'cue_shoot_s', undefined, 512, 64),
  sound('cue_w', 'cue_shoot_w', undefined, 512, 64),
  sound('ball', 'ball_cld', 15, 256, 20),
  sound('table', 'table_cld', 10, 384, 0),
  { ...sound('pocket', 'pocket', undefined, 256, 128), cd_time: 0 },
  sound('rack', 'rack', 10, 384, 0),
  sound('foul', 'wrong', 10, 384, 0),
  sound('turn', 'getturn', 10, 384, 0),
]
function sound(name: string, file: string, speed: number | undefined, max: number, min: number): AudioDef {
  const full = speed === undefined ? {} : { vol_max_speed: speed }
  return {
    name,
    audio: `ixo/Pool/audio/${file}.wav`,
    group: 0,
    ...full,
    vol_max: max,
    vol_min: min,
    cd_time: 3,
  }
}

export function shaders(useCubeMap: Flag): ShaderDef[] {
  const program = (name: string, v: string, f: string): ShaderDef => ({
    url: `shader://pool_${name}`,
    type: 'HudMesh',
    v_file: `res://shaders/${v}.vert`,
    f_file: `res://shaders/${f}.frag`,
  })
  return [
    program('table', 'mesh', 'mesh'),
    program('side', 'mesh_lt', 'mesh_lt'),
    program('ball', 'mesh_lt', useCubeMap ? 'mesh_ltspenv' : 'mesh_ltsp'),
    program('tool', 'mesh_color', 'mesh_color'),
    program('hyper', 'mesh_hyper', useCubeMap ? 'mesh_hyper_bsr' : 'mesh_hyper_bs'),
    program('wood', 'mesh_hyper', useCubeMap ? 'mesh_hyper_wood' : 'mesh_hyper_bs'),
  ]
}

export const cloths = {
  user: (url: Setting['url'], code: string): MarkDef => ({
    ...mark(url, 'UserMark', code, 'mark', 0.04),
    fade: 0.05,
  }),
  headString: (url: Setting['url']) => mark(url, '8BallMark', '8ball', 'mark', 0.028),
  target: (url: Setting['url']) => mark(url, 'CurBallMark', 'CurBall', 'BallPos', 0.01),
  baulk: (url: Setting['url']) => mark(url, 'SnkMark', 'snk', 'mark', 0.023),
  spot: (url: Setting['url']) => mark(url, 'SpotMark', 'snk', 'spot', 0.01),
}
function mark(url: Setting['url'], name: string, sheet: string, sprite: string, scale: number): MarkDef {
  return { name, spl: url(`ixo/Pool/images/marks/spl_${sheet}.spl`), sprite, scale }
}

// ------------------------------------------------------------------------------------------------- bodies

/** A fixed part of a table. */
export function fixed(
  set: Setting,
  name: string,
  group: GroupName,
  shape: Shape,
  bt_info: Material,
  more: Partial<ObjDef> = {},
): ObjDef {
  const [cld_grp, cld_msk] = [set.cldGrp[group], set.cldMsk[group]]
  return {
    name,
    type: 'dyna',
    sim: { type: 'obj', block_set: 'Ground', cld_grp, cld_msk, bt_info, shape, offset: [0, 0, 0] },
    ...more,
  }
}

export const cushionModel = { cad_cld: 0, cad_cld_grp: 2, cad_cld_msk: 1, cad_cld_factor: 1 }
export const ballModel = { cad_cld: 1, cad_cld_grp: 1, cad_cld_msk: 2, cad_cld_factor: 0.5 }

export interface BallKind {
  r: number
  bt: Material
  ex: Motion
  shadow: string
}

export function ball(set: Setting, kind: BallKind, name: string, ani_body: string, cue = false): ObjDef {
  const { cldGrp, cldMsk, sndGrp } = set
  const group = cue ? 'CueBall' : 'DynamicObj'
  const [cld_grp, cld_msk] = [cldGrp[group], cldMsk[group]]
  return {
    name,
    type: cue ? 'pool_cue' : 'pool_ball',
    ani_body,
    ani_shdw: kind.shadow,
    shadow_z: kind.r,
    lgc_cld_grp: cld_grp,
    lgc_cld_msk: cld_msk,
    lgc_cld_callback: 1,
    ...ballModel,
    cld_audio_grp: sndGrp.DynamicObj,
    cld_audios: [
      { grp: sndGrp.DynamicObj, audios: ['ball'] },
      { grp: sndGrp.Static, audios: ['table'] },
    ],
    sim: {
      type: 'obj',
      cld_grp,
      cld_msk,
      bt_info: kind.bt,
      shape: { type: 'ball', r: kind.r },
      offset: [0, 0, 0],
    },
    ex_physics: kind.ex,
    ...(cue && { gost_grp: cldGrp.CueGost, gost_msk: cldMsk.CueGost, ...trace }),
  }
}
/** Motion of the camera that follows a cue ball. */
const trace = {
  trace_factor: 0.5,
  trace_offset_x: -15,
  trace_offset_y: 0,
  trace_offset_z: 40,
  trace_up_x: 1,
  trace_up_y: 0,
  trace_up_z: 0,
}

/** Coin or bomb: a trigger that reports balls and stops none. */
export function coin(set: Setting, name: string): ObjDef {
  const [cld_grp, cld_msk] = [set.cldGrp.Coin, set.cldMsk.Coin]
  return {
    name,
    type: 'dyna',
    ani_body: name,
    lgc_cld_grp: cld_grp,
    lgc_cld_msk: cld_msk,
    sim: { type: 'obj', cld_grp, cld_msk, trigger: 1, shape: { type: 'ball', r: 0.7 }, offset: [0, 0, 0] },
  }
}

/** An upright post, which stops balls. */
export const block = (set: Setting): ObjDef =>
  fixed(
    set,
    'obj_block',
    'Static',
    { type: 'cydr', r: 0.7, h: 1.4, offset: [0, 0, 0] },
    { restitution: 0.92, friction: 0, rolling_friction: 0 },
    { ani_body: 'obj_block', cld_audio_grp: set.sndGrp.Static },
  )

export const markObj = (name: string, entry: MarkDef): ObjDef => ({ name, type: 'mark', mark: entry.name })

// -------------------------------------------------------------------------------------------------- tools

function toolMeshes(url: Setting['url'], head = 'tool_head'): Partial<ObjDef> {
  return {
    node_dot: url(`${objs}tool_dot.x3d`),
    node_ring: url(`${objs}tool_ring.x3d`),
    node_head: url(`${objs}${head}.x3d`),
    node_cue: url(`${objs}tool_cue.x3d`),
  }
}

export const aimTool = (url: Setting['url'], cue: string): ObjDef => ({
  name: 'ball_test',
  type: 'aim_pool',
  seg_w: 0.15,
  mark_size1: 0.7,
  mark_size2: 0.5,
  gravity: 0.5,
  ...toolMeshes(url),
  mesh_cue: url(`${objs}${cue}.x3d`),
  dot_spl: url('ixo/Pool/images/fx.spl'),
  dot_sp_name: 'dot',
})

/** The aim tool, with the ball that it sweeps along the aim. Laser walls stop that ball, too. */
export function sweepingAimTool(set: Setting, cue: string, r: number): ObjDef {
  const { cldGrp, cldMsk } = set
  return {
    ...aimTool(set.url, cue),
    sim: {
      type: 'obj',
      cld_grp: cldGrp.RayTest,
      cld_msk: cldMsk.RayTest | (cldGrp.EWall ?? 0),
      test_obj: 1,
      bt_info: {
        mass: 10,
        restitution: 0.9,
        friction: 0.8,
        rolling_friction: 0.9,
        angular_damping: 0.2,
        m_linearDamping: 0.3,
      },
      shape: { type: 'ball', r },
      offset: [0, 0, 0],
    },
  }
}

export const lineTool = (url: Setting['url'], name: string, head: string): ObjDef => ({
  name,
  type: 'tool_line',
  seg_w: 0.1,
  mark_size1: 0.7,
  mark_size2: 0.5,
  ...toolMeshes(url, head),
})

// -------------------------------------------------------------------------------------------------- stage

export const sun = { dit: [0, 0, 1], ambient: [0.6, 0.6, 0.6, 1], specular: [1, 1, 1, 1] }

interface CameraPlan {
  pos: V3
  at: V3
  far: number
  /** Strength of the springs that move the camera's eye. `look` is for the point at which it looks. */
  eye: number
  look: number
}

/** Starts the camera where that of the menus stands. */
export const fromMenu = (set: Pick<Setting, 'initCamPos' | 'initCamAt'>): CameraPlan => ({
  pos: set.initCamPos ?? [40, 50, 40],
  at: set.initCamAt ?? [50, 50, 0],
  far: 100,
  eye: 0.01,
  look: 0.015,
})

/** The camera of a scene that has a 3D game of its own. */
export const ownCamera: CameraPlan = { pos: [40, 50, 40], at: [50, 50, 0], far: 300, eye: 0.1, look: 0.15 }

export function stage(set: Setting, plan: CameraPlan): StageDef {
  const { w, h, cldGrp, cldMsk } = set
  const drag = set.url('audio/drag_small.wav')
  const blocks = (['Ground', 'Static'] as const).map(name => ({
    name,
    group: cldGrp[name],
    mask: cldMsk[name],
    ...grid,
  }))
  return {
    layer: '3DScene',
    view: {
      r2tex_box: set.fastDevice ? null : (set.r2tBox ?? null),
      tex_url: 'PoolView://PoolCam',
      w: 2 * w,
      h: 2 * h,
      camera: {
        fov: 40,
        near: 1,
        far: plan.far,
        aspect: w / h,
        pos: [...plan.pos],
        at: [...plan.at],
        up: [0, 0, 1],
      },
      cam_spring: plan.eye,
      sun,
    },
    ex_views: extraViews(set),
    cam_pos: [...plan.pos],
    cam_at: [...plan.at],
    cam_spring: plan.look,
    sim_feild: { block_sets: blocks, ...simulation },
    scene: { w: 1024, h: 1024, col_cnt: 1, row_cnt: 1, view_grid: 2 },
    touch_box: { audio_x_gap: 20, audio_xp: drag, audio_xn: drag },
    shadow_tex: { tex_w: 512, zone_w: 250, zone_h: 250, zone_z: 0 },
  }
}
export const grid = { set_w: 1024, set_h: 1024, col_cnt: 16, row_cnt: 16 }
export const simulation = {
  use_callback_step: 1,
  use_fixed_sim_wolrd: 1,
  use_simple_dsp: 1,
  use_ccd: 0,
  g_force: 15,
  callback_objcnt: null,
}

/** View 0 is the inset that looks into pockets. View 1 shows the table while a video is recorded. */
function extraViews(set: Setting): ViewDef[] {
  const pose = { pos: [40, 50, 40], at: [50, 50, 0], up: [0, 0, 1] }
  return [
    {
      r2tex_box: null,
      tex_url: 'PoolView://SubCam',
      w: Math.floor(set.w / 3),
      h: Math.floor((2 * set.w) / 9),
      active: 0,
      code: 1,
      camera: { fov: 60, near: 0.3, far: 150, aspect: 1.5, ...pose },
      cam_spring: 0.1,
      sun,
    },
    {
      r2tex_box: set.vcrBox ?? null,
      active: 0,
      code: 1,
      cam_control: 1,
      camera: { fov: 40, near: 0.5, far: 150, aspect: 2 / 3, ...pose },
      cam_spring: 0.1,
      sun,
    },
  ]
}
