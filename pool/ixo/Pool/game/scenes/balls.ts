import type { Material, Motion } from '#host/scene/types.ts'

/** Mass and restitution of a ball. Sliding and rolling are in its motion record. */
export const ballBT = {
  mass: 5,
  restitution: 0.99,
  friction: 0,
  rolling_friction: 0,
  angular_damping: 0,
  linear_damping: 0,
  linear_sleeping_threshold: 0.3,
  angular_sleeping_threshold: 0.2,
} satisfies Material
/** Fixed; a ball leaves it faster than it came. */
export const shieldBT: Material = { mass: 0, restitution: 1.1, friction: 0, rolling_friction: 0 }

export const ballEx: Motion = {
  cad_min_speed: 0.05,
  cad_min_dotv: 0.05,
  cad_min_old_dotv: 0.1,
  cad_z_ang_daming: 0.5,
  cad_xy_ang_daming: 0.95,
  cad_angz_acc_topdotv: 10,
  cad_angz_acc_factor: 3.5,
  cad_angz_speed_gap: 2,
  cad_angz_speed_factor: 0,
  mov_stop_speed: 0.005,
  mov_stop_angspeed: 0.01,
  mov_rowf_delta_gap: 0.01,
  mov_rowf_big_speed: 5,
  mov_rowf_low_speed: 3,
  mov_rowf_big_factor: 0.005,
  mov_rowf_mid_factor: 0.004,
  mov_rowf_low_factor: -0.001,
  mov_zrot_damping: 0.99,
  mov_friction: 0.012,
  mov_friction_2_ang: 0.15,
  still_row_boost_gap: 0.5,
  still_row_boost: 0.5,
}

/** Balls of the gravity stages roll on until they drop. */
export const gravityBT: Material = {
  ...ballBT,
  restitution: 0.8,
  friction: 0.08,
  rolling_friction: 0.08,
  linear_sleeping_threshold: 0,
  angular_sleeping_threshold: 0,
}
export const gravityEx: Motion = {
  ...ballEx,
  mov_stop_speed: 0,
  mov_stop_angspeed: 0,
  mov_rowf_big_speed: 2,
  mov_rowf_low_speed: 0.5,
  mov_rowf_big_factor: 0.055,
  mov_rowf_mid_factor: 0,
  mov_rowf_low_factor: 0,
  mov_friction: 0,
}
