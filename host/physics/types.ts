/**
 * Inputs and events of the ball simulation. Lengths are table units, speeds units a beat (15 ticks of 1/60 s),
 * spins radians a beat. Field names of definitions are spelled as the scripts spell them.
 */

export type { Field } from './field.ts'

/** Three numbers, x, y and z, only read. */
export type V3 = ArrayLike<number>

/** A rotation (x, y, z, w), only read; (0, 0, 0, 1) is unturned. */
export type Rotation = ArrayLike<number>

export type Shape =
  | { type: 'ball'; r: number }
  | { type: 'box'; size: V3; offset?: V3 }
  | { type: 'cydr'; r: number; h: number; offset?: V3 }
  | { type: 'hull'; points: readonly V3[] }
  | { type: 'cmpd'; subShapes: readonly { tm: ArrayLike<number>; shape: Shape }[] }

export const materialFields = [
  'mass',
  'restitution',
  'friction',
  'rolling_friction',
  'linear_damping',
  'angular_damping',
  'linear_sleeping_threshold',
  'angular_sleeping_threshold',
] as const

/** Material of a body (`bt_info`). What is left out is 0; mass 0: nothing moves the body. */
export type Material = { [name in (typeof materialFields)[number]]?: number }

export const motionFields = [
  // At a cushion.
  'cad_min_speed',
  'cad_min_dotv',
  'cad_min_old_dotv',
  'cad_z_ang_daming',
  'cad_xy_ang_daming',
  'cad_angz_acc_topdotv',
  'cad_angz_acc_factor',
  'cad_angz_speed_gap',
  'cad_angz_speed_factor',
  // On the cloth.
  'mov_stop_speed',
  'mov_stop_angspeed',
  'mov_rowf_delta_gap',
  'mov_rowf_big_speed',
  'mov_rowf_low_speed',
  'mov_rowf_big_factor',
  'mov_rowf_mid_factor',
  'mov_rowf_low_factor',
  'mov_zrot_damping',
  'mov_friction',
  'mov_friction_2_ang',
  'still_row_boost_gap',
  'still_row_boost',
] as const

/** How a ball rolls, slides and leaves a cushion (`ex_physics`). */
export type Motion = { [name in (typeof motionFields)[number]]: number }

/** The body in an object's definition (`sim`). */
interface Body {
  cld_grp: number
  cld_msk: number
  shape: Shape
  offset?: V3
  bt_info?: Material
}

/** An object's definition with the place where it stands: `{ ...definition, pos, rot }` will do. */
export interface FixedDef {
  pos: V3
  rot?: Rotation
  sim: Body
  /** Contacts are reported when one of the two bodies has a 1 here. Balls have it unless it is 0. */
  lgc_cld_callback?: number
  cad_cld?: number
  cad_cld_grp?: number
  cad_cld_msk?: number
  cad_cld_factor?: number
}

/** Spheres are coins, bombs and targets; upright cylinders are pockets; a box is the floor. */
export type TriggerDef = Pick<FixedDef, 'pos' | 'rot' | 'sim' | 'lgc_cld_callback'>

export interface BallDef extends FixedDef {
  ex_physics: Motion
}

/** Events of the simulation, with body ids. A handler may call everything but `tick`. */
export interface Listener {
  /** A contact as the scripts get it: p is the point of contact, n the unit normal from b to a. */
  contact(a: number, b: number, px: number, py: number, pz: number, nx: number, ny: number, nz: number): void
  /** The first moment of a contact, with the closing speed, for the sounds. */
  touch(a: number, b: number, speed: number): void
  /** Ball a was struck. */
  struck(a: number): void
  /** 1 when the first watched body moves, 0 when all rest. */
  rest(moving: 0 | 1): void
}

/** The first hit of a sweep. */
export interface Hit {
  /** Free fraction of the path, 1 when nothing was hit. */
  fraction: number
  /** Id of the body hit, -1 for none. */
  body: number
  /** Centre of the swept ball at the hit. */
  x: number
  y: number
  /** Unit normal of the touched face, towards the swept ball. */
  nx: number
  ny: number
}
