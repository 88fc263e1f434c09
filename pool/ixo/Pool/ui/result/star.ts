import type { Animation, Color, DescOf, EffectDesc, Item, ItemDesc } from '#host/hud/types.ts'
import { MID, onTap } from '#pool/ui/css/layers.ts'
import { EASE, GMXS, PZGM, WHITE } from '#pool/ui/css/style.ts'

/** One of the three stars of a result, with its light effects. */
export interface Star extends Item {
  /** Angle of its lens flare, radians. */
  flareAng: number
  /** Shows the star after `pause` ticks. `on`: it was earned. */
  showStar(on: unknown, pause: number): void
}
type Random = () => number

const SIZE = 206
/** Position of the bright spot in the upper right of a star. */
const GLINT = [25, -30]

const fade = (time: number, scale = 1) => ({
  type: 'std',
  id: 'AdFade',
  play_mode: 1,
  ani_time: time,
  fade_scale: scale,
  fade_alpha: 0,
})
export const turn = { type: 'tmfx', id: 'AdRot', mode: 'rotate' }
/** A sprite that is added to the colours behind it. */
export const light = (
  image: string,
  w: number,
  h: number,
  color: Color = WHITE,
  more: ItemDesc = {},
): ItemDesc => ({
  type: 'icon',
  w,
  h,
  ...MID,
  ui_event: 0,
  blend_mode: 1,
  obj: { type: 'image', spl: image === 'img_glow' ? PZGM : GMXS, image, color, blend_mode: 1 },
  ...more,
})
/** Light flares on a line: distance from the bright spot, size, picture and colour. */
const FLARES: readonly [x: number, w: number, h: number, image: string, color?: Color][] = [
  [100, 20, 20, 'fx_over_01'],
  [180, 40, 30, 'fx_over_01', [0.6, 1, 1, 0.8]],
  [240, 60, 60, 'fx_over_02'],
  [290, 90, 60, 'fx_over_02', [1, 0.5, 1, 0.5]],
  [340, 90, 60, 'fx_over_02', [1, 1, 1, 0.7]],
  [390, 60, 60, 'fx_over_02'],
  [450, 100, 100, 'fx_over_02', [1, 1, 1, 0.7]],
  [480, 120, 120, 'img_glow', [1, 1, 1, 0.2]],
]

/** Opacity of the flares. */
const FAINT = 0.3

const glint = (): ItemDesc => {
  const warm = (alpha: number): Color => [1, 0.86, 0.5, alpha]
  const half = warm(0.5)
  return {
    id: 'HudGlow',
    pos: GLINT,
    ui_event: 0,
    anis: [fade(20, 0.5), turn],
    children: [
      light('fx_over_03', 3, 150, half, { rot: 2 }),
      light('fx_over_03', 3, 150, half, { rot: 2 + Math.PI / 2 }),
      light('fx_over_02', 60, 60),
      light('fx_over_01', 220, 220, warm(0.6)),
    ],
  }
}
const body = (id: string, image: string, children: ItemDesc[] = []): ItemDesc => ({
  type: 'icon',
  id,
  w: SIZE,
  h: SIZE,
  ...MID,
  display: 0,
  obj: { type: 'image', spl: GMXS, image },
  anis: [fade(10)],
  children,
})

/** A star. `dots`: number of small lights among its flares; `reach`: factor on the length of the line of flares. */
export function objOverStar(
  pos: readonly number[],
  {
    flareAng,
    reach,
    dots,
    random,
    tapped,
  }: {
    flareAng: number
    reach: number
    dots: number
    random: Random
    tapped(): void
  },
): DescOf<Star> {
  const flares = FLARES.map(([x, w, h, image, [r, g, b, a] = WHITE], i) =>
    light(image, w, h, [r, g, b, a * FAINT], {
      id: `HudFlare${i + 1}`,
      pos: [x * reach, 0],
      // Chance hides some flares, so that the stars look different.
      display: i < 6 && random() < 0.5 ? 0 : 1,
      anis: i === 7 ? [turn] : [],
    }),
  )
  const dust = Array.from({ length: dots }, () => {
    const [a, b, c, d] = [random(), random(), random(), random()]
    const x = (150 + 400 * a) * reach
    const size = 5 + 10 * c
    return light('fx_over_04', size, size, [1, 1, 1, 0.1 + 0.2 * d], { pos: [x, (b - 0.5) * x * 0.3] })
  })
  const flare: ItemDesc = {
    id: 'HudFlare',
    pos: GLINT,
    ui_event: 0,
    anis: [fade(10, 0.3), turn],
    children: [...flares, ...dust],
  }
  return {
    type: 'key',
    pos,
    w: SIZE,
    h: SIZE,
    ...MID,
    down_scale: 0.9,
    audio_up: 'audio/button2.wav',
    anis: [{ ...fade(10, 0.7), fade_alpha: 1 }],
    flareAng,
    children: [body('HudBodyOn', 'img_overstar_01', [glint(), flare]), body('HudBodyOff', 'img_overstar_02')],
    ...onTap(tapped),
    showStar(this: Star, on: unknown, pause: number) {
      show(this, !!on, pause, random)
    },
  }
}

/** Fades an item in with its first animation, after `pause` ticks. */
export function fadeLater(item: Item, time: number, curve: number, pause: number) {
  const ani = item.requireAni(0)
  ani.setPause(pause)
  ani.fadeIn(time, curve)
}
export const spin = (ani: Animation, speed: number) => ani.startAni(2, [0, 0, speed], 0)

function show(star: Star, on: boolean, pause: number, random: Random) {
  const part = (id: string) => star.requireItem(id)
  const [bodyOn, bodyOff, glow, flare] = ['HudBodyOn', 'HudBodyOff', 'HudGlow', 'HudFlare'].map(part)
  for (const item of [bodyOn, bodyOff, glow, flare]) item.setDisplay(0)
  fadeLater(on ? bodyOn : bodyOff, 5, EASE.out, pause)
  if (on) {
    fadeLater(glow, 0, EASE.brake, 50)
    spin(glow.requireAni(1), 0.01 + 0.01 * random())
    flare.fadeIn(10, EASE.brake)
    const sway = flare.requireAni(1)
    sway.setMaxLimit(0, [0, 0, star.flareAng - 0.1])
    sway.setMinLimit(0, [0, 0, star.flareAng + 0.1])
    sway.setCurValue([0, 0, 0])
    sway.setFilter(1)
    spin(sway, 0.005 + 0.005 * random())
    spin(part('HudFlare8').requireAni(0), 0.2 + 0.2 * random())
  }
  fadeLater(star, 10, EASE.overshoot, pause)
}

/** Sparks that fly from a star when it lights up. */
export const StarSpark: EffectDesc = {
  name: 'StarSpark',
  elements: [
    {
      name: 'spark1',
      type: 'emitter',
      wait: 0,
      item_type: 6,
      emitter_life: 1,
      item_count: 256 * 50,
      item_life_min: 50,
      item_life_max: 80,
      blend_add: 1,
      alpha: 0.5,
      alpha_end: 0,
      pos: [0, 0, 0],
      feild_type: 0,
      radius_min: 30,
      radius_max: 90,
      dit_mode: 1,
      pos_mode: 1,
      layer: 'hud',
      gravity: [0, 0, 0],
      speed_min: 5.5,
      speed_max: 7.7,
      intertia: 0.99,
      rot_min: 0,
      rot_max: 512,
      scale_min: 4,
      scale_max: 10,
      scale_end: 1.5,
      fade_out: 1,
      angle_h_min: 0,
      angle_h_max: 512,
      items: [{ spl: GMXS, name: 'Dot' }],
    },
  ],
}
