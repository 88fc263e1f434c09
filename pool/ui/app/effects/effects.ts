/*
 * Describes the app's visual effects as plain data and hands them to the host's effect system.
 * Small builders fill in the fields that similar effects share, and the lists `EFFECTS` and
 * `TRACER` are put together from them when the module loads. Nothing is played here:
 * `registerEffects` passes the descriptions on, and screens then refer to them by number. The
 * order of `EFFECTS` is therefore part of its contract, and new effects belong at its end.
 */
import type { EffectDesc, HudEffects } from '#host/hud/types.ts'

/**
 * Accepts any field name, so the compiler doesn't notice a renamed or mistyped one. Names such as
 * `feild_type` and `intertia` reach the host exactly as they are spelled here.
 */
type Fields = { readonly [field: string]: unknown }

/**
 * The pictures, the halo sprites and the tracer's image are all taken from this one sheet.
 */
const SHEET = 'ixo/Pool/images/fx.spl'
const picture = (name: string) => ({ spl: SHEET, name })

/**
 * Shared start of the emitters. It is spread first, so later fields win: the effect `halo`
 * replaces both `name` and `item_type` this way.
 */
const EMITTER = { name: 'text', type: 'emitter', wait: 0, item_type: 0, form: 'XXX', pos_obj: 0 }
/**
 * Used by `drift` and `burst` only. The effect `halo` spreads `EMITTER` without it, and sets its
 * own `dit_mode` and `pos_mode` to 0.
 */
const SCALING = { rescale_frame: 1, rot_by_dit: 0, bounce: 0, intertia: 0.9, dit_mode: 1, pos_mode: 1 }

/** A ring or field of small lights attached to an item of a screen. */
const drift = (fields: Fields) => ({
  ...EMITTER,
  ...SCALING,
  layer: 'base',
  pos: [0, 0, 0],
  render_with_obj: 1,
  angle_h_min: 0,
  angle_h_max: 512,
  angle_v_min: 0,
  angle_v_max: 0,
  speed_min: 0.5,
  speed_max: 1.5,
  rot_min: 0,
  rot_max: 0,
  spread_even: 0,
  fade_out: 0,
  ...fields,
})

/** Pieces that fly apart in front of everything. */
const burst = (fields: Fields) => ({
  ...EMITTER,
  ...SCALING,
  layer: 'hud',
  emitter_life: 5,
  rot_min: 0,
  rot_max: 512,
  spread_even: 1,
  scale_min: 0.5,
  scale_max: 1,
  scale_end: 2,
  fade_out: 1,
  ...fields,
})

/**
 * Pieces drawn from the named pictures, flying out at one speed, as both limits are 7. `EFFECTS`
 * holds two results of this function, at positions 7 and 9, and both are called "dot_spark2". The
 * name can't tell them apart; the position can.
 */
const scatter = (...names: string[]): EffectDesc => ({
  name: 'dot_spark2',
  pos_mode: 5,
  elements: [
    burst({
      item_count: 2304,
      item_life_min: 20,
      item_life_max: 30,
      pos: [0, 64, 0],
      feild_type: 0,
      radius_min: 20,
      radius_max: 100,
      speed_min: 7,
      speed_max: 7,
      angle_h_min: 0,
      angle_h_max: 512,
      angle_v_min: 0,
      angle_v_max: 0,
      items: names.map(picture),
    }),
  ],
})

/** Sparks from the upper (1) or lower (-1) edge of a button. */
const strip = (side: 1 | -1) =>
  burst({
    item_count: 576,
    item_life_min: 10,
    item_life_max: 15,
    pos: [0, 70 * side, 0],
    feild_type: 1,
    feild_min: [-100, 0, 0],
    feild_max: [100, 10 * side, 0],
    gravity: [0, 0.5 * side, 0],
    speed_min: 6.5,
    speed_max: 10.5,
    items: [picture('dot002')],
  })

/** Pushes an item to a place or size, from where it springs back. */
const pusher = (name: string, fields: Fields): EffectDesc => ({
  name,
  elements: [
    {
      name: 'pusher',
      type: 'tmfx',
      ani_mode: 'pusher',
      ...(fields.tm_target !== 'pos' && { tm_target: 'scale', val_org: [1, 1, 1] }),
      bc_cap: 1,
      bc_start_speed: 0.2,
      bc_speed_lose: 0.7,
      bc_count: 2,
      ...fields,
    },
  ],
})

/**
 * The colour forms two names: "blue" gives the effect "halo_blue_ani" and the sprite
 * "halo_blue01". The effect `halo` lists "halo_blue_ani" among its items, so a change to this
 * pattern must be made there too.
 */
const halo = (colour: string): EffectDesc => ({
  name: `halo_${colour}_ani`,
  elements: [{ name: 'ani', type: 'sprite', spl: SHEET, sprite: `halo_${colour}01`, layer: 'hud', loop: 0 }],
})

/** Screens play these effects by their position in this list. */
const EFFECTS: readonly EffectDesc[] = [
  {
    name: 'dot_spark',
    pos_mode: 5,
    elements: [
      drift({
        emitter_life: -1,
        item_count: 2048,
        item_life_min: 10,
        item_life_max: 20,
        feild_type: 0,
        radius_min: 20,
        radius_max: 25,
        gravity: [0, -0.5, 0],
        scale_min: 0.6,
        scale_max: 1,
        scale_end: 0.2,
        items: [picture('dot001')],
      }),
    ],
  },
  {
    name: 'mainbtn_spark',
    elements: [
      burst({
        item_count: 2304,
        item_life_min: 20,
        item_life_max: 30,
        pos: [10, 0, 0],
        feild_type: 0,
        radius_min: 190,
        radius_max: 190,
        speed_min: 7,
        speed_max: 7,
        angle_h_min: -64,
        angle_h_max: 64,
        angle_v_min: 0,
        angle_v_max: 256,
        items: [picture('dot002')],
      }),
      strip(1),
      strip(-1),
    ],
  },
  pusher('pusher-pos', {
    tm_target: 'pos',
    val_tgt: [0, -80, 0],
    bc_speed: 0.2,
    bc_acc_speed: 0.03,
    bc_count: 5,
    life: 10,
  }),
  halo('blue'),
  halo('yellow'),
  {
    name: 'halo',
    elements: [
      {
        ...EMITTER,
        name: 'effects',
        item_type: 1,
        emitter_life: -1,
        item_count: 128,
        pos: [0, 0, 0],
        feild_type: 0,
        radius_min: 10,
        radius_max: 150,
        dit_mode: 0,
        pos_mode: 0,
        layer: 'hud',
        angle_h_min: 0,
        angle_h_max: 512,
        angle_v_min: 0,
        angle_v_max: 0,
        spread_even: 0,
        render_with_obj: 1,
        items: [{ name: 'halo_blue_ani' }],
      },
    ],
  },
  {
    name: 'halo_spark',
    pos_mode: 5,
    elements: [
      drift({
        emitter_life: 800,
        item_count: 32,
        item_life_min: 50,
        item_life_max: 100,
        feild_type: 1,
        feild_min: [-150, -15, 0],
        feild_max: [150, 15, 0],
        gravity: [0, 0, 0],
        scale_min: 1,
        scale_max: 1,
        scale_end: 1,
        items: [picture('halo_yellow01'), picture('halo_blue01')],
      }),
    ],
  },
  scatter('rock01', 'rock02'),
  pusher('pusher-scale', { val_tgt: [1.5, 1.5, 1], bc_speed: 0.2, bc_acc_speed: 0.02 }),
  scatter('dot001', 'dot002'),
  pusher('pusher-scale2', { val_tgt: [1.1, 1.1, 1], bc_speed: 0.3, bc_acc_speed: 0.04 }),
  pusher('pusher-scale3', {
    val_tgt: [1.05, 1.05, 1],
    bc_speed: 0.3,
    bc_acc_speed: 0.04,
    bc_speed_lose: 0.8,
    bc_count: 5,
  }),
]

/** A point that runs around a rounded box, and the light that trails behind it. */
const trail = (id: 0 | 1, start: number): EffectDesc['elements'] => [
  {
    name: id ? 'path2' : 'path',
    type: 'path',
    speed: 2,
    pos_id: id,
    pos: [-210, -156],
    init_pos: start,
    time: 700,
    path: {
      type: 0,
      closed: 1,
      ...(id === 0 && { loop: 1 }),
      shape: { type: 'roundbox', w: 418, h: 310, r: 20, seg: 16 },
    },
  },
  {
    name: id ? 'tracer2' : 'tracer',
    type: 'tracer2d',
    spl: SHEET,
    image: 'tracer',
    width: 18,
    seg_size: 4,
    len: 160,
    fade: 0.95,
    fade_speed: 3,
    time: 700,
    color: [1, 1, 1, 0.9],
    pos_mode: id ? 'gen2' : 'gen1',
    render_with_obj: 1,
  },
]
/**
 * Two lights share one rounded path and start at different points of it, 30 and 792. The id keeps
 * their parts apart: 0 gives "path", "tracer" and "gen1", 1 gives "path2", "tracer2" and "gen2".
 * Two trails with the same id would get the same names and the same `pos_id`.
 */
const TRACER: EffectDesc = {
  name: 'tracer2',
  pos_mode: 5,
  elements: [...trail(0, 30), ...trail(1, 792)],
}

/**
 * Registers the app's own effects. It must run before others are registered, as screens use positions in `EFFECTS` for
 * ids. Returns the id of the tracer.
 */
export function registerEffects(effects: HudEffects): number {
  // The result is not needed, as the position in the list serves as the id: "pusher-pos" is 2, for
  // example. An effect inserted before `halo('blue')` would move that one from 3 to 4 and shift
  // all after it, so screens would play the wrong effects.
  effects.addEffectDef(EFFECTS)
  // Registered in a call of its own because its id is returned. Callers that use this value
  // needn't know how long `EFFECTS` is, so the list can grow at its end without affecting them.
  return effects.addEffectDef(TRACER)
}
