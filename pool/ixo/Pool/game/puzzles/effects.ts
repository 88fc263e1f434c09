import type { EffectDef } from '#host/scene/types.ts'
import { beam } from '../scenes/coinEffects.ts'
import { ALL_WAYS, bombBlast, burst, strongSpark, TURNED } from '../solo/hitEffects.ts'

export const ceilingBeam: EffectDef = beam('LightningR', 1, 0.4)
export const blueLine: EffectDef = { ...beam('Lightning', 1, 0.4), name: 'EWarBlue' }

const [blast, , , bang] = bombBlast.elements
/** The blast of a bomb, with smoke that is gone before the next shot is aimed. */
export const fieldBlast: EffectDef = {
  name: 'BombBlast',
  elements: [
    blast,
    burst(
      {
        sprite: 'dot_gold',
        ticks: 2,
        count: 7680,
        life: [30, 50],
        radius: [0.2, 0.2],
        speed: [0.3, 0.5],
        scale: [0.01, 0.05, 0.5],
      },
      { intertia: 0.95, angle_v_min: 0, angle_v_max: 256 },
    ),
    burst(
      {
        sprite: 'smoke',
        ticks: 1,
        count: 4096,
        life: [20, 35],
        radius: [0.3, 0.4],
        speed: [0.2, 0.26],
        scale: [0.8, 1.2, 2],
      },
      { ...TURNED, pos: [0, 0, -0.3], spread_even: 1, intertia: 0.9 },
    ),
    bang,
  ],
}

/** Shown when a ball pops. */
export const popSpark: EffectDef = {
  name: 'PopSpark',
  elements: [
    burst(
      {
        sprite: 'dot_gold',
        ticks: 1,
        count: 2048,
        life: [12, 22],
        radius: [0.4, 0.6],
        speed: [0.1, 0.18],
        scale: [0.35, 0.6, 0.2],
      },
      { spread_even: 1, intertia: 0.9, z_test: 0 },
    ),
    burst(
      {
        sprite: 'dot_b',
        ticks: 1,
        count: 256,
        life: [10, 12],
        radius: [0, 0],
        speed: [0, 0],
        scale: [1.6, 1.6, 3],
      },
      { alpha: 0.6, z_test: 0 },
    ),
  ],
}

const [, glow, crackle] = strongSpark.elements
/**
 * The odd figure has been picked, so it fills the view. The sparks begin inside it and are drawn over it; they are
 * slow enough to stay in sight, and outlast the white flash.
 */
export const pickSpark: EffectDef = {
  name: 'PopSpark',
  elements: [
    burst(
      {
        sprite: 'dot_b',
        ticks: 3,
        count: 6144,
        life: [25, 45],
        radius: [0, 0.2],
        speed: [0.05, 0.1],
        scale: [0.3, 0.5, 0.5],
      },
      { ...ALL_WAYS, intertia: 0.92, z_test: 0 },
    ),
    glow.type === 'emitter' ? { ...glow, z_test: 0 } : glow,
    crackle,
  ],
}

/** A glowing shell round a ball of the chain. */
export const hotBall: EffectDef = {
  name: 'HotBall',
  elements: [
    burst(
      {
        sprite: 'dot_gold',
        ticks: -1,
        count: 512,
        life: [10, 10],
        radius: [0.6, 0.7],
        speed: [0, 0],
        scale: [0.8, 1, 1.5],
      },
      { ...ALL_WAYS, z_test: 0, done_on_lost_org: 1 },
    ),
  ],
}
