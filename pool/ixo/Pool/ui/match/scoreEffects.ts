import type { EffectDesc, HudEffects } from '#host/hud/types.ts'

const FX = 'ixo/Pool/images/fx.spl'
const emitter = (name: string, fields: object): EffectDesc['elements'][number] => ({
  name,
  type: 'emitter',
  wait: 0,
  item_type: 0,
  layer: 'hud',
  pos: [0, 0, 0],
  feild_type: 0,
  dit_mode: 1,
  pos_mode: 0,
  ...fields,
})

/** Sparks to the left and right of a pop-up with points. */
const VOVScore: EffectDesc = {
  name: 'VOVScore',
  elements: [
    emitter('spark1', {
      emitter_life: 5,
      item_count: 128 * 18,
      item_life_min: 20,
      item_life_max: 30,
      radius_min: 80,
      radius_max: 80,
      speed_min: 7,
      speed_max: 7,
      intertia: 0.9,
      rot_min: 0,
      rot_max: 512,
      scale_min: 1,
      scale_max: 2,
      scale_end: 2,
      // The sparks are in front of the text, which must stay readable.
      alpha: 0.25,
      blend_add: 1,
      fade_out: 1,
      angle_h_min: -64,
      angle_h_max: 64,
      angle_v_min: 0,
      angle_v_max: 256,
      items: [{ spl: FX, name: 'dot002' }],
    }),
  ],
}
const VOVScoreTracer: EffectDesc = {
  name: 'VOVScoreTracer',
  elements: [
    {
      name: 'tracer',
      type: 'tracer2d',
      layer: 'hud',
      spl: FX,
      image: 'tracer',
      width: 8,
      seg_size: 10,
      len: 30,
      fade: 0.95,
      fade_speed: 5,
      alpha: 0.3,
    },
  ],
}
/** Invisible particles, each with a visible trail. */
const VOVScoreFireworks: EffectDesc = {
  name: 'VOVScoreFireworks',
  elements: [
    emitter('CoreEmitter', {
      emitter_life: 1,
      item_count: 256 * 20,
      item_life_min: 100,
      item_life_max: 150,
      radius_min: 10,
      radius_max: 20,
      angle_h_min: 0,
      angle_h_max: 512,
      speed_min: 6.5,
      speed_max: 12.5,
      intertia: 0.98,
      scale_min: 0,
      scale_max: 0,
      scale_end: 1,
      alpha: 0,
      trace_type: 1,
      acc_speed: 0.1,
      tgt_speed: 10,
      rot_speed: 0.15,
      easy_speed_factor: 0.1,
      rot_gap: 0.95,
      hit_range: 30,
      effect_sp: 'VOVScoreTracer',
      items: [{ spl: FX, name: 'dot' }],
    }),
  ],
}

/** Number of an effect. It is registered at its first use, and then shared by all games. */
export function effectId(effects: HudEffects, def: EffectDesc) {
  const known = effects.getEffectDef(def.name)
  return known < 0 ? effects.addEffectDef(def) : known
}
export function scoreEffects(effects: HudEffects) {
  effectId(effects, VOVScoreTracer)
  return [VOVScore, VOVScoreFireworks].map(def => effectId(effects, def))
}
