/*
 * Describes two particle effects as plain data, both built from the same base emitter. The AR
 * table registers them, then attaches one to the cue ball for as long as it is lifted and places
 * the other at the table's centre.
 */
import type { EffectDef, EmitterDef, V3 } from '#host/scene/types.ts'

/**
 * `more` is spread last, so its fields also replace these defaults.
 */
const sparks = (more: Partial<EmitterDef>): EmitterDef => ({
  name: 'spark',
  type: 'emitter',
  item_type: 6,
  emitter_life: -1,
  done_on_lost_org: 0,
  blend_add: 1,
  dit_mode: 1,
  intertia: 0.7,
  fade_out: 1,
  items: [{ spl: 'ixo/Pool/images/fx.spl', name: 'dot003' }],
  ...more,
})

/** A shell of light around the cue ball while the player carries it. */
export const liftBall: EffectDef = {
  name: 'LiftBall',
  elements: [
    sparks({
      item_count: 40 * 256,
      item_life_min: 1,
      item_life_max: 3,
      feild_type: 0,
      radius_min: 0.6,
      radius_max: 0.65,
      scale_min: 0.5,
      scale_max: 0.5,
      scale_end: 1,
      angle_h_max: 512,
      angle_v_max: 512,
      alpha: 0.6,
    }),
  ],
}

/**
 * The box is relative to the effect's place: around x = 50, -16 to 16 spans 34 to 66. Counts
 * follow length: 256 over 32 units and 128 over 16 both give 8 per unit.
 */
const edge = (item_count: number, feild_min: V3, feild_max: V3) =>
  sparks({
    item_count,
    item_life_min: 160,
    item_life_max: 180,
    feild_type: 1,
    feild_min,
    feild_max,
    gravity: [0, 0, -0.01],
    scale_min: 0.6,
    scale_max: 0.5,
    scale_end: 0.9,
  })

/** Sparks that sink from the four cushions. */
export const tabLine: EffectDef = {
  name: 'TabLine',
  elements: [
    edge(256, [-16, -9, 0], [16, -8, -0.1]),
    edge(256, [-16, 9, 0], [16, 8, -0.1]),
    edge(128, [-16, -8, 0], [-16.1, 8, -0.1]),
    edge(128, [16, -8, 0], [16.1, 8, -0.1]),
  ],
}
