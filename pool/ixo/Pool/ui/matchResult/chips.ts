import type { EffectDesc } from '#host/hud/types.ts'
import { UIXS } from '#pool/ui/css/style.ts'

/** The chips of a stake, which burst out of a player's picture and fly to another item. */
export const PVP_Chip: EffectDesc = {
  name: 'PVP_Chip',
  elements: [
    {
      name: 'cash',
      type: 'emitter',
      layer: 'base',
      item_type: 4,
      emitter_life: 50,
      item_count: 128,
      item_life_min: 100,
      item_life_max: 150,
      pre_trace_time: 60,
      radius_max: 5,
      angle_h_min: 0,
      angle_h_max: 512,
      speed_min: 1,
      speed_max: 6,
      intertia: 0.97,
      scale_min: 0.5,
      scale_max: 0.5,
      scale_end: 1,
      trace_type: 1,
      acc_speed: 0.1,
      tgt_speed: 40,
      rot_speed: 0.1,
      easy_speed_factor: 0.06,
      rot_gap: 0.99,
      hit_range: 50,
      items: [{ spl: UIXS, name: 'Chip' }],
    },
    { type: 'audio', audio: 'audio/cash.wav' },
  ],
}
