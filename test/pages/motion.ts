/** Curves side by side, and the effects of buttons, chips and counters. */
import type { EffectDesc, ItemDesc } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import { PVP_Chip } from '#pool/ixo/Pool/ui/matchResult/chips.ts'

const fx = 'ixo/Pool/images/fx.spl'
/**
 * What 'ring' and 'burst' have in common. It is spread first in both, so a field written after it
 * wins.
 */
const spark = {
  type: 'emitter',
  dit_mode: 1,
  pos_mode: 1,
  intertia: 0.9,
  angle_h_max: 512,
  items: [{ spl: fx, name: 'dot001' }],
}
/**
 * The order counts: `init` reaches these by their distance from the first one, 0 for 'ring', 1 for
 * 'burst', 2 for 'frame' and 3 for 'chips'. Put new effects at the end or change the offsets
 * there. The path of 'frame' is 210 by 110 and starts at -105, -55, so it runs 5 outside a box of
 * 200 by 100 on each side.
 */
const effects: EffectDesc[] = [
  {
    name: 'ring',
    elements: [
      {
        ...spark,
        emitter_life: -1,
        item_count: 2048,
        item_life_min: 10,
        item_life_max: 20,
        radius_min: 20,
        radius_max: 25,
        gravity: [0, -0.5, 0],
        render_with_obj: 1,
        speed_min: 0.5,
        speed_max: 1.5,
        scale_min: 0.6,
        scale_max: 1,
        scale_end: 0.2,
      },
    ],
  },
  {
    name: 'burst',
    elements: [
      {
        ...spark,
        emitter_life: 5,
        item_count: 2304,
        item_life_min: 20,
        item_life_max: 30,
        radius_min: 80,
        radius_max: 80,
        speed_min: 7,
        speed_max: 7,
        spread_even: 1,
        scale_min: 0.5,
        scale_max: 1,
        scale_end: 2,
        fade_out: 1,
      },
    ],
  },
  {
    name: 'frame',
    elements: [
      {
        type: 'path',
        speed: 4,
        pos: [-105, -55],
        time: 700,
        path: { closed: 1, loop: 1, shape: { type: 'roundbox', w: 210, h: 110, r: 20, seg: 16 } },
      },
      {
        type: 'tracer2d',
        spl: fx,
        image: 'tracer',
        width: 18,
        seg_size: 4,
        len: 160,
        fade: 0.95,
        fade_speed: 3,
        time: 700,
        pos_mode: 'gen1',
        render_with_obj: 1,
      },
    ],
  },
  { name: 'chips', elements: [{ ...PVP_Chip.elements[0], layer: 'hud' }] },
]

/**
 * Anchored at its centre, so x and y name the middle of the box. `more` is spread last and can
 * replace any default, as the runners do with their size.
 */
const box = (x: number, y: number, more: ItemDesc = {}): ItemDesc => ({
  pos: [x, y],
  w: 200,
  h: 100,
  anchor_h: 1,
  anchor_v: 1,
  obj: { type: 'box', color: [0.13, 0.68, 0.53], coner: 24 },
  ...more,
})

export default (page: Page) => {
  page.init = () => {
    const base = page.form.getLayer('base')
    const manager = page.form.getEffects()
    // Gives the index of the first new definition. The calls below add to it and don't count on
    // the list having been empty.
    const first = manager.addEffectDef(effects)
    const ring = base.addHud(box(180, 200))
    const burst = base.addHud(box(560, 200))
    const frame = base.addHud(box(180, 450))
    const target = base.addHud(box(560, 450))
    manager.addEffectOn(first, ring)
    manager.addPauseEftOn(first + 1, burst, [0, 0, 0], 0, 20)
    manager.addEffectOn(first + 2, frame)
    // Takes two items, the place where the chips start and the one they go to, so both must exist
    // by now.
    manager.addEffectOnAt(first + 3, ring, [0, 0, 0], target, [0, 0, 0])
    // One runner for each curve, 90 apart, from y 700 down to 1150.
    for (const [i, curve] of [0, 1, 2, 3, 5, 7].entries()) {
      const runner = base.addHud(box(100, 700 + i * 90, { w: 70, h: 70, anis: [{ type: 'std' }] }))
      // Index 0 is the 'std' animation passed in `anis` just above; without it there would be
      // nothing to require.
      const run = runner.requireAni(0)
      // The goal keeps the runner's own y, so each moves from x 100 to 600 along a level line. All
      // share the other settings, which leaves the curve as the one difference to see.
      run.startAniEx([600, 700 + i * 90], 1, 1, 60, curve)
      run.setRepeat(-1, 80)
    }
    page.form.setDisplay(1)
  }
}
