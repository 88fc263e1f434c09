/*
 * Measures what the interface costs: the time of a tick and of its picture in a busy scene, the
 * time to build a page, and the heap that stays in use after many pages. Each bench opens its own
 * HUD and returns rows of name, value and unit. Times are given as medians, so that a few slow
 * samples, such as those with a garbage collection, hardly count.
 */
import { heapInUse } from '#test/heap.ts'
import { openHud } from './fixture.ts'
import type { Item, ItemDesc } from './types.ts'

/**
 * Sorts the array it is given in place. For an even count it takes the upper of the two middle
 * values: index 1000 of 2000.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]

const row = (i: number): ItemDesc => ({
  type: 'key',
  id: `row${i}`,
  pos: [0, 0],
  w: 'FW',
  h: 80,
  state_up: { type: '3x3', spl: 'images/ui.spl', image: 'btn', size3x3: [8, 8, 8, 8] },
  children: [
    {
      type: 'icon',
      id: 'name',
      pos: [100, 'FH/2'],
      anchor_v: 1,
      obj: { type: 'text', text: `Player ${i} 球员` },
    },
    {
      type: 'icon',
      pos: ['FW-20', 'FH/2'],
      anchor_h: 2,
      anchor_v: 1,
      obj: { type: 'image', spl: 'images/ui.spl', image: 'arrow' },
    },
  ],
})

/** 300 items: 100 rows of three. */
const page = (): ItemDesc => ({
  w: 'FW',
  h: 'FH',
  children: [
    {
      type: 'scrollbox',
      id: 'list',
      w: 'FW',
      h: 'FH',
      children: Array.from({ length: 100 }, (_, i) => row(i)),
    },
  ],
})

/** A tick and its picture with 800 items, 60 of them moving. */
function ticks() {
  const { hud, base, run } = openHud()
  for (let i = 0; i < 740; i++) {
    base.addHud({ type: 'icon', pos: [i % 700, i], obj: { type: 'text', text: `still ${i}` } })
  }
  const ring = base.addHud({ w: 'FW', h: 'FH' })
  for (let i = 0; i < 60; i++) {
    const item: Item = ring.appendNewChild({
      type: 'icon',
      pos: [i * 10, 300],
      obj: { type: 'image', spl: 'images/ui.spl', image: 'dot' },
      anis: [{ type: 'std' }],
    })
    const ani = item.getAni(0)!
    ani.setRepeat(-1, 50)
    ani.startAniEx([600, i * 20], 2, 0, 50, 1)
  }
  // Lets the scene run before sampling, so that the cost of building it and of the first pictures
  // stays out of the result.
  run(200)
  const tick: number[] = []
  const picture: number[] = []
  for (let i = 0; i < 2000; i++) {
    const from = performance.now()
    hud.tick()
    const middle = performance.now()
    hud.picture()
    tick.push(middle - from)
    picture.push(performance.now() - middle)
  }
  return [
    { name: 'hud-tick', value: median(tick), unit: 'ms' },
    { name: 'hud-picture', value: median(picture), unit: 'ms' },
  ]
}

function builds() {
  const { hud, base, run } = openHud()
  const times: number[] = []
  for (let i = 0; i < 60; i++) {
    const from = performance.now()
    const item = base.addHud(page())
    hud.tick()
    // Taken before the page is removed, so the sample covers building and the first tick, but not
    // the clean-up.
    times.push(performance.now() - from)
    base.removeHudItem(item)
    run()
  }
  return [{ name: 'hud-build', value: median(times), unit: 'ms' }]
}

/** Memory that is still in use after 1,000 screens were opened and closed. */
function growth() {
  const { hud, base, run } = openHud()
  const visit = () => {
    const item = base.addHud({ ...page(), anis: [{ type: 'std', play_mode: 1, ani_time: 2 }] })
    item.fadeIn(2)
    run(1)
    hud.picture()
    item.fadeOut(2)
    run(1)
    base.removeHudItem(item)
    run(1)
    hud.picture()
  }
  // Fills caches and makes one-time allocations before the first reading; they would otherwise
  // count as growth.
  for (let i = 0; i < 200; i++) visit()
  const before = heapInUse()
  for (let i = 0; i < 1000; i++) visit()
  // The heap may also have shrunk since the first reading, which is reported as 0.
  return [{ name: 'hud-growth', value: Math.max(0, heapInUse() - before) / 1024, unit: 'kB' }]
}

export const benches = [ticks, builds, growth]
