import type { EffectDesc, HudEffects, Item } from '#host/hud/types.ts'

type Elements = EffectDesc['elements']
export type Side = 'MenuL' | 'MenuR'
/** Ids of the effects with lights that run around a panel, around a button's ball, and along a button. */
interface Tracers {
  panel: number
  ball: number
  line: number
}

/** A point that runs along a path, with a light behind it. `index` is for effects with two of them. */
const tracer = (index: 0 | 1, shape: object, closed: 0 | 1, point: object, light: object): Elements => [
  { name: `path${index}`, type: 'path', pos_id: index, path: { closed, loop: closed, shape }, ...point },
  {
    name: `tracer${index}`,
    type: 'tracer2d',
    spl: 'ixo/Pool/images/fx.spl',
    image: 'tracer',
    seg_size: 4,
    fade: 0.98,
    color: [1, 1, 1, 0.9],
    pos_mode: `gen${index + 1}`,
    render_with_obj: 1,
    ...light,
  },
]
const effect = (name: string, ...elements: Elements[]): EffectDesc => ({
  name,
  elements: elements.flat(),
})

const WAIT = 5
const BUTTON_LIGHT = { len: 1600, fade_speed: 4, time: WAIT + 50 }

function panel(name: string, h: number, x: number, speed: number, start: number) {
  const shape = { type: 'roundbox', w: 650, h, r: 80, seg: 16 }
  const point = { pos: [x, 0], speed, init_pos: start, time: 70 }
  return effect(name, tracer(0, shape, 1, point, { width: 12, len: 600, fade_speed: 3, time: 70 }))
}
function ball(x: number) {
  const point = { pos: [x, 50], speed: 8, wait: WAIT, time: 80 }
  return effect(
    'BallTracer',
    tracer(0, { type: 'circle', r: 50, seg: 32 }, 1, point, { ...BUTTON_LIGHT, width: 24 }),
  )
}
/**
 * Lights along the upper and the lower edge, which start at `upperX` and `lowerX`. With `way` -1 they run to the left.
 */
function lines(upperX: number, lowerX: number, way: 1 | -1) {
  const line = (index: 0 | 1, x: number, y: number, speed: number, alpha: number) => {
    const points = [0, 200, 600].map(distance => [distance * way, y])
    const point = { pos: [x, 0], speed, wait: WAIT, time: 60 }
    return tracer(index, { points }, 0, point, { ...BUTTON_LIGHT, width: 16, color: [1, 1, 1, alpha] })
  }
  return effect('LineTracer', line(0, upperX, 15, 10, 0.9), line(1, lowerX, 90, 5, 0.6))
}

export function addTracers(effects: HudEffects): Record<Side, Tracers> {
  const add = (def: EffectDesc) => effects.addEffectDef(def)
  return {
    MenuL: {
      panel: add(panel('MenuTracerL', 570, -90, 10, 30)),
      ball: add(ball(600)),
      line: add(lines(600, 600, -1)),
    },
    MenuR: {
      panel: add(panel('MenuTracerR', 460, 0, -10, 600)),
      ball: add(ball(0)),
      line: add(lines(50, 0, 1)),
    },
  }
}

/** Offset from an item's middle, where an effect is attached, to its top left corner, where the paths begin. */
export const cornerOf = (item: Item) => [-item.getW() / 2, -item.getH() / 2]
