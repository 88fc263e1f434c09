import { expect, it } from 'vitest'
import { openHud } from './fixture.ts'
import type { Form } from './form.ts'
import type { HudItem } from './item.ts'
import type { Item, ItemDesc, ScrollBox } from './types.ts'

/** Forgets what was drawn, so that the next picture is made from nothing. */
function forget(item: HudItem) {
  item.drawn = null
  item.marked = true
  item.children.forEach(forget)
}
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
  let state = seed * 7919
  const lot = (n: number) => {
    state = (state * 16807) % 2147483647
    return state % n
  }
  const live: Item[] = []
  let offscreen = 0
  const any = () => live[lot(live.length)]
  const acts: ((item: Item) => unknown)[] = [
    item => live.push(item.appendNewChild(KINDS[lot(KINDS.length)])),
    item => live.push(item.appendNewChild(KINDS[lot(KINDS.length)])),
    item => item.setPos([lot(100), lot(100)]),
    item => item.setW(lot(200) - 20),
    item => item.setScale(1 + lot(3)),
    item => item.setDisplay(lot(8) > 0),
    item => item.setCurShowAlpha((1 + lot(3)) / 2),
    item => item.setText(`text ${lot(1000)}`),
    item => item.setColor([1, lot(2), 0]),
    item => item.setEnable(lot(2) > 0),
    item => item.fadeIn(lot(9), 1),
    item => lot(4) === 0 && item.fadeOut(lot(9), 5),
    item => item.getAni(1)?.startAni(3, [2, 1, 1], 5),
    item => item.toFront(),
    item => lot(4) === 0 && item.getFather()?.removeChild(item),
    item => {
      const parent = any()
      for (let up: Item | null = parent; up; up = up.getFather()) if (up === item) return
      parent.appendChild(item)
    },
    item => {
      if (item.type === 'scrollbox') (item as ScrollBox).showItem(lot(4), lot(2) > 0)
    },
  ]
  for (let i = 0; i < 800; i++) {
    if (live.length < 5) live.push(base.addHud(KINDS[lot(KINDS.length)]))
    acts[lot(acts.length)](any())
    for (let j = live.length - 1; j >= 0; j--) if (live[j].deadOut) live.splice(j, 1)
    if (lot(3) === 0) run()
    if (lot(4) > 0) continue
    const picture = hud.picture()
    const reused = plain(picture)
    offscreen += picture.offscreen.length
    for (const layer of (form as Form).layers) forget(layer.root)
    expect(reused).toEqual(plain(hud.picture()))
  }
  expect(errors).toEqual([])
  expect(offscreen).toBeGreaterThan(0)
})
