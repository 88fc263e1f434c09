/** Descriptions that scripts hand to the 3D game: plain data that is only read. */
import type { TextureBox } from '../hud/types.ts'
import type { Material, Motion, Shape } from '../physics/types.ts'
import type { Game, Placed } from './types.ts'

export type { Material, Motion, Shape }

/** A place or a direction in table units: x along the table, y across, z up. */
export type V3 = readonly number[]
/** Quaternion x, y, z, w. */
export type Quat = readonly number[]
/** Red, green, blue, alpha, 0 to 1. */
export type Color = readonly number[]
export type Flag = 0 | 1 | boolean

// ------------------------------------------------------------------------------------------------- scene

export interface SceneVO {
  audios?: readonly AudioDef[]
  shaders?: readonly ShaderDef[]
  anis?: readonly MeshDef[]
  marks?: readonly MarkDef[]
  /** Definitions of the objects. `addActiveObj` takes a position in this list. */
  objs: ObjDef[]
  stage: StageDef
  effects?: EffectDef[]
  ed_objs?: readonly unknown[]
  ammos?: readonly unknown[]
  /** Called once, on a tick after `applyFrom`, when every file has loaded or failed. */
  OnResLoaded?(this: Game): void
}

export interface AudioDef {
  name: string
  audio: string
  group?: number
  /** Closing speed that plays at `vol_max`. */
  vol_max_speed?: number
  vol_max?: number
  vol_min?: number
  /** Ticks before the sound may start again. */
  cd_time?: number
}
export interface ShaderDef {
  url: string
  type?: string
  v_file?: string
  f_file?: string
}
export interface MeshDef {
  name: string
  x3d: string
  actions?: readonly unknown[]
}
/** A picture that lies on the cloth. */
export interface MarkDef {
  name: string
  spl: string
  sprite: string
  /** Table units that one page unit of the sprite covers. */
  scale: number
  /** Fraction of the alpha by which a fade changes in a tick. */
  fade?: number
}

// ----------------------------------------------------------------------------------------------- objects

export type ObjKind =
  'dyna' | 'obj' | 'pool_ball' | 'pool_cue' | 'field_ball' | 'aim_pool' | 'tool_line' | 'mark'

export interface ObjDef {
  name?: string
  /** Absent for an unused slot: such an object is not drawn and has no body. */
  type?: ObjKind
  ani_body?: string
  /** A view with `code` n draws `ex_ani[n].body`. */
  ex_ani?: readonly ({ readonly body?: string } | null | undefined)[]
  ani_shdw?: string
  /** Height of the ball's centre above its shadow. */
  shadow_z?: number

  /** Sound group of the object, and the sounds with which it strikes others, by their group. */
  cld_audio_grp?: number
  cld_audios?: readonly { readonly grp: number; readonly audios: readonly string[] }[]

  seg_w?: number
  mark_size1?: number
  mark_size2?: number
  node_dot?: string
  node_ring?: string
  node_head?: string
  node_cue?: string

  mesh_cue?: string
  dot_spl?: string
  dot_sp_name?: string
  gravity?: number
  /** First collide callback of an aim tool. */
  OnColide?(this: Placed, obj: Placed, depth: number): void

  trace_factor?: number
  trace_offset_x?: number
  trace_offset_y?: number
  trace_offset_z?: number
  trace_up_x?: number
  trace_up_y?: number
  trace_up_z?: number

  /** Name of the entry in `marks`. */
  mark?: string

  /** Members copied onto every object that is placed. */
  ex_attr?: PlacedAttributes
  sim?: BodyRecord

  ex_physics?: Motion
  gost_grp?: number
  gost_msk?: number
  lgc_cld_grp?: number
  lgc_cld_msk?: number
  lgc_cld_callback?: number
  cad_cld?: number
  cad_cld_grp?: number
  cad_cld_msk?: number
  cad_cld_factor?: number
}

export interface PlacedAttributes {
  OnInit?(this: Placed): void
  OnFree?(this: Placed): void
  readonly [own: string]: unknown
}

interface BodyRecord {
  type?: string
  block_set?: string
  cld_grp: number
  cld_msk: number
  /** 1: the body reports contacts, but does not push. */
  trigger?: number
  /** 1: the body is only a shape for sweeps. */
  test_obj?: number
  bt_info?: Material & { readonly m_linearDamping?: number }
  offset?: V3
  shape: Shape
}
export type MoverRecord = (
  | {
      type: 'circle'
      radius: number
      init_ang: number
      /** Speed on the circle, radians a simulation step. */
      speed_ang: number
      min_ang?: number
      max_ang?: number
    }
  | { type: '2pos'; pos1: V3; pos2: V3; init_ang: number; speed_ang: number }
  | {
      type: 'path'
      points: readonly V3[]
      /** Speed along the path, table units a simulation step. */
      speed: number
      hit_range: number
      tgt_point: number
      dit: number
    }
) & { start: number; track?: unknown; readonly [own: string]: unknown }

export interface Ani3DRecord {
  type: 'tmfx' | 'flash'
  /** "scale" rests at (1, 1, 1), "rotate" counts radians about x, y, z, "pos" table units. */
  mode?: 'scale' | 'rotate' | 'pos'
  /** Kind 4: deceleration a tick², in fractions of the distance. */
  bc_acc_speed?: number
  /** Kind 4: fraction of the speed that a landing keeps. */
  bc_speed_lose?: number
  OnAniDone?(): void
}

// ------------------------------------------------------------------------------------------------- stage

export interface StageDef {
  layer?: string
  view: ViewDef
  ex_views?: readonly ViewDef[]
  cam_pos?: V3
  cam_at?: V3
  /** Spring of the main camera's look-at point. */
  cam_spring?: number
  sim_feild?: { readonly g_force?: number; readonly [field: string]: unknown }
  touch_box?: {
    readonly audio_x_gap?: number
    readonly audio_xp?: string
    readonly audio_xn?: string
    OnGndEvent?(msg: number, x: number, y: number, z: number, way: number): number | undefined
    readonly [field: string]: unknown
  }
  /** Height of the plane that takes the balls' shadows. */
  shadow_tex?: { readonly zone_z?: number; readonly [field: string]: unknown }
  scene?: unknown
  puz_map?: PuzMapDef
}

export interface ViewDef {
  r2tex_box?: TextureBox | null
  tex_url?: string
  w?: number
  h?: number
  active?: Flag
  /** Which of the `ex_ani` meshes it draws. */
  code?: number
  camera?: {
    /** Field of view across the width, in degrees. */
    fov?: number
    near?: number
    far?: number
    aspect?: number
    pos?: V3
    at?: V3
    up?: V3
    [field: string]: unknown
  }
  cam_spring?: number
  cam_control?: unknown
  sun?: Sun
  ar_obj?: ARRecord
  ar_bind?: number
  ar_scale?: number
  ar_pos?: V3
}

export interface Sun {
  /** Direction towards the light. */
  readonly dit: V3
  readonly ambient: number | Color
  readonly specular: number | Color
}

export interface ARRecord {
  type: 'ar'
  /** Height at which the scene rests on the real surface, in table units; 0 when absent. */
  surface_z?: number
  /** Called once a scene, when the surface has been found. */
  onARReady?(): void
}

/** Geometry of the ball field, whose balls are objects of type "field_ball". */
export interface PuzMapDef {
  /** Centre of column 0 in line 0, at offset 0. Lines follow along x, columns along y. */
  readonly first_x: number
  readonly first_y: number
  readonly ball_z: number
  readonly line_gap: number
  readonly col_gap: number
  /** Odd lines lie this much lower in y. */
  readonly stagger?: number
  /** No ball gets a cell beyond this y. */
  readonly max_y?: number
  /** Balls are drawn from this x on. From `solid_x` on they can be hit; without it, never. */
  readonly shown_x: number
  readonly solid_x?: number
  /** Names of the effect and the sound of a ball that pops. */
  readonly pop_effect?: string
  readonly pop_audio?: string
}

// ----------------------------------------------------------------------------------------------- effects

export interface EffectDef {
  name: string
  /** 1: the effect runs between two points. */
  pos_mode?: number
  elements: readonly EffectElement[]
}
type EffectElement = EmitterDef | LightningDef | SoundDef

export interface EmitterDef {
  type: 'emitter'
  name?: string
  wait?: number
  /** Ticks during which items appear; -1: until ended. */
  emitter_life?: number
  /** Number of items a tick, times 256. */
  item_count?: number
  item_life_min?: number
  item_life_max?: number
  pos?: V3
  /** Angles count 512 for a full turn. */
  angle_h_min?: number
  angle_h_max?: number
  angle_v_min?: number
  angle_v_max?: number
  spread_even?: Flag
  feild_type?: number
  radius_min?: number
  radius_max?: number
  feild_min?: V3
  feild_max?: V3
  speed_min?: number
  speed_max?: number
  dit_mode?: number
  pos_mode?: number
  intertia?: number
  gravity?: V3
  bounce?: number
  scale_min?: number
  scale_max?: number
  scale_end?: number
  rescale_frame?: number
  rot_min?: number
  rot_max?: number
  rot_by_dit?: Flag
  alpha?: number
  fade_out?: Flag
  /** 0 normal, 1 additive, 9 screen */
  blend_add?: number
  /** 6 faces the camera, 7 lies flat */
  item_type?: number
  aspect_func?: number
  aspect?: number
  aspect_f1?: number
  z_test?: Flag
  done_on_lost_org?: Flag
  items: readonly { readonly spl: string; readonly name: string }[]
  form?: unknown
  layer?: unknown
  pos_obj?: unknown
}
export interface LightningDef {
  type: 'lightning'
  spl: string
  sprite: string
  width?: number
  /** Frames a tick. */
  frame_speed?: number
  /** How long the lightning lasts, in ticks; 0 without end. */
  time?: number
  fade?: Flag
  loop?: Flag
  z_test?: Flag
  blend_add?: number
  readonly [field: string]: unknown
}
interface SoundDef {
  type: 'audio'
  name?: string
  audio: string
  volume?: number
  loop?: Flag
}
