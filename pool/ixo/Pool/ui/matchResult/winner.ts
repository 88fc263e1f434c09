/*
 * Describes the winner's decoration: a halo behind the picture and a crown with a line of light
 * flares. Both descriptions carry their own show method, which runs on the finished item and finds
 * its children by id and its animations by index. The order of entries in `anis` is therefore part
 * of the contract. Chance, taken from the `random` passed in, varies flares and speeds from crown
 * to crown.
 */
import type { Animation, Color, DescOf, Item, ItemDesc, Vec } from '#host/hud/types.ts'
import { MID } from '#pool/ui/css/layers.ts'
import { EASE, GMXS, WHITE } from '#pool/ui/css/style.ts'
import { fade } from '../aim/buttons.ts'
import { fadeLater, light, spin, turn } from '../result/star.ts'

type Random = () => number

/** The rays and sparks behind the winner's picture. */
export interface Halo extends Item {
  /**
   * `pause` delays only the rays; the halo itself starts to fade in at once.
   */
  showSpark(pause: number): void
}
export interface Crown extends Item {
  /**
   * Shows the crown behind a picture frame after `pause` ticks. `tilt`: its angle; `sway`: middle angle of its flares.
   */
  showCrown(frame: Item, tilt: number, sway: number, pause: number): void
}

const white = (alpha: number): Color => [1, 1, 1, alpha]
/** Lets an animation move back and forth between two values. */
function swing(ani: Animation, max: Vec, min: Vec, phase: Vec, speed: Vec) {
  // `max` and `min` bound the movement per axis, and `phase` sets where it starts. An axis with
  // speed 0 stands still.
  ani.setMaxLimit(0, max)
  ani.setMinLimit(0, min)
  ani.setCurValue(phase)
  ani.setFilter(1)
  ani.startAni(2, speed, 0)
}
/** Two crossed rays of light that fade in and turn. */
const rays = (first: ItemDesc, second: ItemDesc, more: ItemDesc[], pos: Vec = [0, 0]): ItemDesc => ({
  id: 'HudGlow',
  pos,
  ...MID,
  ui_event: 0,
  anis: [fade(20, 0, 0, 0.5), turn],
  children: [{ ...first, rot: 2 }, { ...second, rot: 2 + Math.PI / 2 }, ...more],
})

export function objUserSpark(pos: Vec, random: Random): DescOf<Halo> {
  const sparks = [0, 2.095, 5].map(
    (rot, i): ItemDesc => ({
      type: 'icon',
      id: `HudSpark${i + 1}`,
      w: 400,
      h: 400,
      ...MID,
      rot,
      obj: { type: 'image', spl: GMXS, image: 'img_over_spark', color: [1, 0.82, 0.25, 0.5] },
      anis: [{ type: 'tmfx', id: 'AdSize', mode: 'scale' }],
    }),
  )
  const glow = rays(light('fx_over_03', 3, 320, white(0.2)), light('fx_over_03', 3, 190, [1, 1, 0.5, 0.3]), [
    light('fx_over_01', 320, 320, white(0.3)),
    ...sparks,
  ])
  return {
    pos,
    w: 206,
    h: 206,
    ...MID,
    display: 0,
    ui_event: 0,
    anis: [fade(10, 0, 0, 0.7, 1)],
    children: [glow],
    showSpark(this: Halo, pause: number) {
      const cross = this.requireItem('HudGlow')
      this.fadeIn(10)
      fadeLater(cross, 0, EASE.brake, pause)
      // Index 1 is `turn`, after the fade. The speed lies between 0.001 and 0.002, so the rays
      // turn very slowly.
      spin(cross.requireAni(1), (0.01 + 0.01 * random()) * 0.1)
      // Different phases keep the three sparks from growing and shrinking in step.
      for (const [i, phase] of [0, 1.57, 3.14].entries()) {
        const speed = 0.05 + 0.05 * random()
        const pulse = this.requireItem(`HudSpark${i + 1}`).requireAni(0)
        // Scales each spark between 0.75 and 0.95 of its size; the third axis stays at 1.
        swing(pulse, [0.95, 0.95, 1], [0.75, 0.75, 1], [phase, phase, 0], [speed, speed, 0])
      }
    },
  }
}

/** Light flares on a line: distance, size, picture and colour. */
const FLARES: readonly [y: number, w: number, h: number, image: string, color?: Color][] = [
  [100, 20, 20, 'fx_over_01'],
  [180, 30, 40, 'fx_over_01', [0.6, 1, 1, 0.8]],
  [240, 60, 60, 'fx_over_02'],
  [290, 60, 120, 'fx_over_02', [1, 0.5, 1, 0.5]],
  [380, 90, 90, 'fx_over_02', white(0.7)],
  [430, 60, 60, 'fx_over_02'],
  [470, 100, 100, 'fx_over_02', white(0.7)],
  [500, 120, 120, 'img_glow', white(0.2)],
]
/**
 * Lengthens the whole line without touching the table: a flare at 100 lands at 150.
 */
const STRETCH = 1.5
const DOTS = 30
/** Number of flares that chance may hide, so that no two crowns look the same. */
const OPTIONAL = 6
/** Opacity of the flares, which are in front of the badges. */
const FAINT = 0.3

function flareLine(random: Random): ItemDesc {
  // A flare without a colour is white. The opacity is multiplied by `FAINT`, so 0.8 becomes 0.24.
  // The first six are hidden with an even chance; the last two are always displayed.
  const flares = FLARES.map(([y, w, h, image, [r, g, b, a] = WHITE], i) =>
    light(image, w, h, [r, g, b, a * FAINT], {
      id: `HudFlare${i + 1}`,
      pos: [0, y * STRETCH],
      display: i < OPTIONAL && random() < 0.5 ? 0 : 1,
      anis: [turn],
    }),
  )
  const dots = Array.from({ length: DOTS }, () => {
    // Gives distances from 225 to 825.
    const y = (150 + 400 * random()) * STRETCH
    const size = 5 + 10 * random()
    return light('fx_over_04', size, size, white(0.1 + 0.2 * random()), {
      pos: [(random() - 0.5) * y * 0.5, y],
    })
  })
  return {
    id: 'HudFlare',
    pos: [0, -60],
    ...MID,
    anis: [fade(10, 0, 0, 0.3), turn],
    children: [...flares, ...dots],
  }
}

export function objPvPWinner(pos: Vec, random: Random): DescOf<Crown> {
  const ray = light('fx_over_03', 3, 150, white(0.3))
  const glows = [light('fx_over_02', 60, 60, white(0.5)), light('fx_over_01', 150, 150, white(0.4))]
  return {
    pos,
    w: 144,
    h: 144,
    ...MID,
    display: 0,
    ui_event: 0,
    anis: [fade(10, 0, 0, 0.7, 1), turn],
    children: [
      {
        type: 'icon',
        id: 'HudCrown',
        pos: [0, -50],
        w: 128,
        h: 98,
        anchor_h: 1,
        anchor_v: 2,
        obj: { type: 'image', spl: GMXS, image: 'img_over_win' },
        children: [rays(ray, ray, glows, [0, -60]), flareLine(random)],
      },
    ],
    showCrown(this: Crown, frame: Item, tilt: number, sway: number, pause: number) {
      const [glow, line] = [this.requireItem('HudGlow'), this.requireItem('HudFlare')]
      // A second draw, made when the crown is shown. It stops after three hits, and a flare that
      // was hidden already counts as one. The last two flares are out of its reach.
      for (let n = 1, hidden = 0; n <= OPTIONAL && hidden < 3; n++)
        if (random() < 0.5) {
          this.requireItem(`HudFlare${n}`).setDisplay(0)
          hidden++
        }
      for (const item of [this, glow, line]) item.setDisplay(0)
      const { firstChild } = frame
      // Inserting before the first child puts the crown behind the picture. If it is there
      // already, it need not move.
      if (firstChild && firstChild !== this) {
        // Between removal and insertion the crown has no parent, so it is held until the new frame
        // has it.
        this.hold()
        this.getFather()?.removeChild(this)
        frame.insertBefore(this, firstChild)
        this.release()
      }
      // Crown, rays and flares follow one another 10 ticks apart: with a pause of 35, they start
      // at 35, 45 and 55.
      fadeLater(this, 10, EASE.in, pause)
      // Sets the angle through the `turn` animation at index 1; only the third axis is used.
      this.requireAni(1).setCurValue([0, 0, tilt])
      fadeLater(glow, 0, EASE.brake, pause + 10)
      spin(glow.requireAni(1), 0.01 + 0.01 * random())
      fadeLater(line, 10, EASE.brake, pause + 20)
      const speed = [0, 0, 0.005 + 0.005 * random()]
      swing(line.requireAni(1), [0, 0, sway - 0.15], [0, 0, sway + 0.15], [0, 0, 0], speed)
      // The last flare spins far faster than the rays, between 0.2 and 0.4. The id comes from the
      // length of the table, so a flare added at its end takes over this role.
      spin(this.requireItem(`HudFlare${FLARES.length}`).requireAni(0), 0.2 + 0.2 * random())
    },
  }
}
