/*
 * Checks that an effect started through the page's effects plays in the effects of the 3D game.
 * Before a game exists the same call returns -1. After `endEffect` the effect gets 100 ticks to
 * run out, and then both sides must report -1 for it.
 */
import { expect, it } from 'vitest'
import { createHeadless } from '#host/headless.ts'

it('an effect of the interface that begins at a point of the table plays in the 3D game', async () => {
  const h = await createHeadless({ scripts: { qev_kestrom: async () => ({ default: () => {} }) } })
  const { form } = h.page
  const effects = form.getEffects()
  const spark = {
    type: 'emitter',
    emitter_life: -1,
    item_count: 256,
    items: [{ spl: 'fx.spl', name: 'dot' }],
  }
  const id = effects.addEffectDef({ name: 'spark', elements: [spark] })
  expect(effects.addEffect(id, [0, 0, 0], [1, 0, 0])).toBe(-1)

  const inScene = form.createGame('vek').getEffects()
  const running = effects.addEffect(id, [0, 0, 0], [1, 0, 0])
  h.tick(5)
  expect(inScene.getEffectTag(0)).toBeGreaterThan(0)
  effects.endEffect(running, effects.getEffectTag(running))
  h.tick(100)
  expect([inScene.getEffectTag(0), effects.getEffectTag(running)]).toEqual([-1, -1])
})
