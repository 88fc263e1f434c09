/*
 * Holds the looks and sounds of hits as plain data; nothing here plays them. `burst` turns a short
 * description into a full emitter, and an effect lists such emitters beside its sound. `sparkOf`
 * builds two strengths of one spark from the same pattern, while the lightning has a strip of its
 * own.
 */
import type { EffectDef, EmitterDef } from '#host/scene/types.ts'

const spl = 'ixo/Pool/images/fx.spl'
type Range = readonly [min: number, max: number]

interface Burst {
  sprite: string
  /** Ticks in which items appear. `count` is 256 times the number of items in each tick. */
  ticks: number
  /**
   * In `coinSpark` 128 gives half an item in each tick, so 15 over its 30 ticks; 8192 for one tick
   * gives 32 at once.
   */
  count: number
  life: Range
  radius: Range
  speed: Range
  scale: readonly [min: number, max: number, end: number]
}
/**
 * `more` is spread last, so it can replace the defaults as well as add fields: `bombBlast`
 * switches off `fade_out` and `blend_add` that way for its first burst.
 */
export const burst = (
  { sprite, ticks, count, life, radius, speed, scale }: Burst,
  more: Partial<EmitterDef>,
): EmitterDef => ({
  type: 'emitter',
  layer: 'GameVEK',
  item_type: 6,
  z_test: 1,
  emitter_life: ticks,
  item_count: count,
  item_life_min: life[0],
  item_life_max: life[1],
  radius_min: radius[0],
  radius_max: radius[1],
  speed_min: speed[0],
  speed_max: speed[1],
  scale_min: scale[0],
  scale_max: scale[1],
  scale_end: scale[2],
  dit_mode: 1,
  angle_h_min: 0,
  angle_h_max: 512,
  blend_add: 1,
  fade_out: 1,
  items: [{ spl, name: sprite }],
  ...more,
})
/**
 * `burst` sets only the `angle_h` range. An emitter given neither this nor its own `angle_v`
 * values, such as the one in `coinSpark`, leaves that range unset.
 */
export const ALL_WAYS = { angle_v_min: 0, angle_v_max: 512 }
export const TURNED = { rot_min: 0, rot_max: 512 }

/** Shown when a coin is taken. */
export const coinSpark: EffectDef = {
  name: 'CoinSpark',
  elements: [
    burst(
      {
        sprite: 'dot_gold',
        ticks: 30,
        count: 128,
        life: [30, 60],
        radius: [0.1, 0.5],
        speed: [0.3, 0.5],
        scale: [0.5, 0.8, 0.5],
      },
      { gravity: [0, 0, 0.03], intertia: 0.85 },
    ),
  ],
}

/**
 * By the counts, 6 blast items and 60 gold dots come over two ticks, with 32 smoke items in a
 * single one.
 */
export const bombBlast: EffectDef = {
  name: 'BombBlast',
  elements: [
    burst(
      {
        sprite: 'blast',
        ticks: 2,
        count: 768,
        life: [20, 30],
        radius: [0.5, 0.8],
        speed: [0.2, 0.2],
        scale: [2, 2.5, 1.5],
      },
      { ...ALL_WAYS, ...TURNED, intertia: 0.5, rescale_frame: 1, fade_out: 0, blend_add: 0 },
    ),
    burst(
      {
        sprite: 'dot_gold',
        ticks: 2,
        count: 7680,
        life: [30, 50],
        radius: [0.2, 0.2],
        speed: [0.3, 0.5],
        scale: [0.1, 0.3, 0.5],
      },
      { intertia: 0.99, angle_v_min: 0, angle_v_max: 256 },
    ),
    burst(
      {
        sprite: 'smoke',
        ticks: 1,
        count: 8192,
        life: [60, 75],
        radius: [0.3, 0.4],
        speed: [0.3, 0.36],
        scale: [1.5, 1.6, 4],
      },
      { ...TURNED, pos: [0, 0, -0.3], spread_even: 1, intertia: 0.95 },
    ),
    { type: 'audio', audio: 'audio/bomb.wav' },
  ],
}

/**
 * `touchLightning` lists this same object twice, so a change here alters both of its strips.
 */
const strip = {
  type: 'lightning',
  spl,
  sprite: 'Lightning',
  width: 1,
  frame_speed: 1,
  time: 10,
  fade: 1,
  z_test: 1,
  blend_add: 1,
  render_3d: 1,
} as const
/** Lightning from a pocket shield, or from a finger, to the cue ball. */
export const touchLightning: EffectDef = { name: 'TouchLightning', pos_mode: 1, elements: [strip, strip] }

interface Spark {
  core: Pick<Burst, 'count' | 'life'>
  halo: { count: number; alpha: number }
  volume: number
}
/** Sparks where lightning strikes. */
export const sparkOf = ({ core, halo, volume }: Spark): EffectDef => ({
  name: 'FlashSpark',
  elements: [
    burst(
      {
        sprite: 'dot_b',
        ticks: 3,
        ...core,
        radius: [0, 0.2],
        speed: [0.1, 0.15],
        scale: [0.3, 0.5, 0.5],
      },
      { ...ALL_WAYS, intertia: 1, alpha: 0.5 },
    ),
    burst(
      {
        sprite: 'dot_b',
        ticks: 2,
        count: halo.count,
        life: [10, 15],
        radius: [0.2, 0.3],
        speed: [0, 0],
        scale: [0.5, 0.8, 1.5],
      },
      { ...ALL_WAYS, intertia: 0.9, alpha: halo.alpha },
    ),
    { type: 'audio', audio: 'ixo/Pool/audio/eshot_1.wav', volume },
  ],
})
export const flashSpark = sparkOf({
  core: { count: 768, life: [8, 12] },
  halo: { count: 768, alpha: 0.3 },
  volume: 64,
})
/**
 * Each tick brings 8 core and 12 halo items, where `flashSpark` has 3 of each. Over 3 and 2 ticks
 * that makes 24 and 24, against 9 and 6.
 */
export const strongSpark = sparkOf({
  core: { count: 2048, life: [10, 20] },
  halo: { count: 3072, alpha: 0.5 },
  volume: 256,
})
