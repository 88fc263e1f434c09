/*
 * Checks that drawing with reused branches gives the same picture as drawing everything anew.
 * Random acts change a tree of items for 800 rounds, with the clock run now and then. In some
 * rounds the picture is taken, the caches of all layers are cleared, and a second picture must
 * equal the first.
 */
import { expect, it } from 'vitest'
import { openHud } from './fixture.ts'
import type { Form } from './form.ts'
import type { HudItem } from './item.ts'
import type { Item, ItemDesc, ScrollBox } from './types.ts'

/** Forgets what was drawn, so that the next picture is made from nothing. */
function forget(item: HudItem) {
  item.drawn = null
  item.dirty = true
  item.children.forEach(forget)
}
/**
 * Replaces three keys by 0, so they don't count in the comparison. The trip through JSON also
 * drops undefined members, so a missing key equals an undefined one.
 */
const plain = (value: unknown) =>
  JSON.parse(
    JSON.stringify(value, (key, part) =>
      key === 'version' || key === 'drawable' || key === 'box' ? 0 : part,
    ),
  )

const KINDS: ItemDesc[] = [
  { w: 50, h: 40, anchor_h: 1, anchor_v: 2, clip: 1 },
  {
    type: 'icon',
    obj: { type: 'text', text: 'ab' },
    anis: [
      { type: 'std', play_mode: 1 },
      { type: 'tmfx', mode: 2 },
    ],
  },
  {
    type: 'key',
    w: 'FW/2',
    h: 20,
    down_scale: 0.5,
    state_up: { type: 'box' },
    state_disabled: { type: 'text', text: 'off' },
  },
  { type: 'autosize', auto_w: 1, auto_h: 1, anchor_h: 2, obj: { type: 'box' } },
  {
    type: 'scrollbox',
    w: 100,
    h: 60,
    children: [{ h: 50 }, { h: 70, obj: { type: 'image', spl: 'a.spl', image: 'b' } }],
  },
  { type: 'r2tex', w: 30, h: 30, use_r2tex: 1 },
  { type: 'r2tex', w: 30, h: 30, snap_url: 'snap://part' },
]

it.each([1, 2, 3, 4])('a picture that reuses branches equals one made from nothing, run %i', seed => {
  const { hud, form, base, run, errors } = openHud()
  // The numbers follow from the seed alone, so a failing run can be repeated. The products stay
  // far below 2 ** 53 and are therefore exact.
  let state = seed * 7919
  const random = (n: number) => {
    state = (state * 16807) % 2147483647
    return state % n
  }
  const live: Item[] = []
  let offscreen = 0
  const any = () => live[random(live.length)]
  const acts: ((item: Item) => unknown)[] = [
    item => live.push(item.appendNewChild(KINDS[random(KINDS.length)])),
    item => live.push(item.appendNewChild(KINDS[random(KINDS.length)])),
    item => item.setPos([random(100), random(100)]),
    item => item.setW(random(200) - 20),
    item => item.setScale(1 + random(3)),
    item => item.setDisplay(random(8) > 0),
    item => item.setCurShowAlpha((1 + random(3)) / 2),
    item => item.setText(`text ${random(1000)}`),
    item => item.setColor([1, random(2), 0]),
    item => item.setEnable(random(2) > 0),
    item => item.fadeIn(random(9), 1),
    item => random(4) === 0 && item.fadeOut(random(9), 5),
    item => item.getAni(1)?.startAni(3, [2, 1, 1], 5),
    item => item.toFront(),
    item => random(4) === 0 && item.getFather()?.removeChild(item),
    item => {
      const parent = any()
      // Skips the move when the item is the chosen parent or one of its ancestors, as that would
      // close a loop in the tree.
      for (let up: Item | null = parent; up; up = up.getFather()) if (up === item) return
      parent.appendChild(item)
    },
    item => {
      if (item.type === 'scrollbox') (item as ScrollBox).showItem(random(4), random(2) > 0)
    },
  ]
  for (let i = 0; i < 800; i++) {
    // Comes before the act, so `any()` has an item to pick even in the first round.
    if (live.length < 5) live.push(base.addHud(KINDS[random(KINDS.length)]))
    acts[random(acts.length)](any())
    // Goes backwards because `splice` shifts the items behind the removed one.
    for (let j = live.length - 1; j >= 0; j--) if (live[j].deadOut) live.splice(j, 1)
    if (random(3) === 0) run()
    if (random(4) > 0) continue
    const picture = hud.picture()
    // Copied before the caches are cleared, so the second drawing can't change what is compared.
    const reused = plain(picture)
    offscreen += picture.offscreen.length
    for (const layer of (form as Form).layers) forget(layer.root)
    expect(reused).toEqual(plain(hud.picture()))
  }
  expect(errors).toEqual([])
  // Makes sure that textures took part; without them the comparison would pass without testing
  // that path.
  expect(offscreen).toBeGreaterThan(0)
})
