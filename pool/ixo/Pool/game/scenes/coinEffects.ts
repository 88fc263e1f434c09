import type { EffectDef, EmitterDef, LightningDef } from '#host/scene/types.ts'

const fx = 'ixo/Pool/images/fx.spl'

/** Sparks that a coin gives off where it stands, until it is gone. */
const spark = (name: string, sprite: string, more: Partial<EmitterDef>): EffectDef => ({
  name,
  elements: [
    {
      name: 'spark',
      type: 'emitter',
      wait: 0,
      form: '',
      layer: 'GameVEK',
      pos: [0, 0, -0.3],
      pos_obj: 0,
      emitter_life: -1,
      done_on_lost_org: 1,
      z_test: 1,
      feild_type: 0,
      dit_mode: 0,
      pos_mode: 0,
      speed_min: 0,
      speed_max: 0,
      bounce: 0,
      rot_min: 0,
      rot_max: 0,
      rot_by_dit: 0,
      rescale_frame: 0,
      fade_out: 1,
      angle_h_min: 0,
      angle_h_max: 512,
      angle_v_min: 0,
      angle_v_max: 0,
      items: [{ spl: fx, name: sprite }],
      ...more,
    },
  ],
})

export const coinLive = spark('CoinLive', 'dot_gold_liv', {
  item_type: 6,
  item_count: 25.6,
  item_life_min: 30,
  item_life_max: 60,
  blend_add: 1,
  radius_min: 0,
  radius_max: 0.5,
  gravity: [0, 0, 0.02],
  intertia: 0.7,
  scale_min: 0.3,
  scale_max: 0.5,
  scale_end: 0.2,
  aspect_func: 2,
  aspect: 1,
  aspect_f1: 1.07,
})

/** Trail of a moving coin; `life` ticks long. */
const trail = (life: number) =>
  spark('CoinMove', 'dot_gold', {
    item_type: 7,
    item_count: 256,
    item_life_min: life,
    item_life_max: life,
    blend_add: 0,
    radius_min: 0,
    radius_max: 0,
    gravity: [0, 0, 0],
    intertia: 0,
    scale_min: 0.6,
    scale_max: 0.6,
    scale_end: 2,
    alpha: 0.2,
  })
export const coinMoveLong = trail(150)
export const coinMoveMiddle = trail(100)
export const coinMoveShort = trail(50)

/** Beam between the ends of a laser wall. */
export const beam = (sprite: string, width: number, frame_speed = 1): EffectDef => {
  const lightning: LightningDef = {
    name: 'lightning',
    type: 'lightning',
    spl: fx,
    sprite,
    width,
    frame_speed,
    time: 0,
    fade: 1,
    loop: 1,
    layer: 'GameVEK',
    z_test: 1,
    blend_add: 1,
    render_3d: 1,
    cap_start: 0,
    cap_end: 0,
    capu_start: 0,
    capu_end: 0,
  }
  // Added light alone turns pale on the bright cloth: a wider strip under it keeps the colour.
  const glow = { ...lightning, width: width + 0.7, blend_add: 0 }
  return { name: 'EWarRed', pos_mode: 1, elements: [glow, glow, lightning] }
}
export const redBeam = beam('LightningR', 1)
export const blueBeam = beam('Lightning', 0.2)
