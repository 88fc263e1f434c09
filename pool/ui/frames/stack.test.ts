/*
 * Plays taps, swipes and closings against the frame stack and checks what each screen was told,
 * where its box is and which order its frame has. Each test starts its own app with one screen,
 * the dock, at the bottom. The number of ticks matters: after 12 a pushed frame has settled or
 * gone, while fewer catch it in motion.
 */
import { expect, test } from 'vitest'
import type { ItemPicture, TextureBox } from '#host/hud/types.ts'
import { TQZRandom } from '#host/services/random.ts'
import { openScreen, startTestApp, TestScreen } from '../app/fixture.ts'
import { SlideFrame } from './slideFrame.ts'
import { ORDER_TOPSTAY, type uiPadFrm } from './uiPadFrm.ts'
import { uiPadFrmFloat } from './uiPadFrmFloat.ts'
import { uiPadFrmIxo } from './uiPadFrmIxo.ts'
import { uiPadFrmNode } from './uiPadFrmNode.ts'
import { uiPadFrmStack } from './uiPadFrmStack.ts'

async function start() {
  const app = await startTestApp()
  const { h, appEnv } = app
  h.tick(20)
  const open = (frame = uiPadFrmStack as new (app: typeof appEnv) => uiPadFrm) => {
    const screen = new TestScreen(appEnv)
    openScreen(appEnv, screen, frame, { name: '' })
    return screen
  }
  const dock = appEnv.getTopAppUI() as TestScreen
  return { ...app, open, dock }
}
const xOf = (screen: TestScreen) => screen.uiFrm!.uiBox.getPos()[0]

test('screens are told once when they come, are covered, uncovered and closed', async () => {
  const { h, appEnv, open, dock } = await start()
  expect(dock.told).toEqual(['showed'])
  const first = open()
  expect([first.isUIOnTop(), dock.isUIOnTop()]).toEqual([1, 0])
  h.tick(12)
  const second = open()
  h.tick(12)
  expect([xOf(second), first.uiFrm!.uiBox.getDisplay(), dock.uiFrm!.uiBox.getDisplay()]).toEqual([0, 0, 0])
  expect([dock.told, first.told]).toEqual([
    ['showed', 'hide'],
    ['showed', 'hide'],
  ])

  second.closeUI()
  // A second call while the frame is leaving must change nothing, so `closed` appears only once
  // below. The screen underneath hears `unhide` as soon as the leaving starts, before any tick.
  second.closeUI()
  expect(first.told.at(-1)).toBe('unhide')
  h.tick(12)
  expect([second.told, second.deadOut, xOf(first)]).toEqual([['showed', 'closed'], 1, 0])
  expect(appEnv.getTopAppUI()).toBe(first)
  expect(first.uiFrm!.orderMode).toBe(ORDER_TOPSTAY)
  // The screen below stays hidden, and a covered one goes at once.
  expect(dock.told).toEqual(['showed', 'hide'])
  const frame = open().uiFrm
  expect(frame).not.toBe(first.uiFrm)
  h.tick(12)
  first.closeUI()
  // No tick is needed here, because the stack removes a covered frame without sliding it out.
  expect(first.told.at(-1)).toBe('closed')
  expect(appEnv.stack.frames).toHaveLength(2)
})

// Steps of 8 stay below `FLICK`, which is 30 a tick, so the distance decides: the page is 750
// wide, and 450 passes the half at 375 while 300 does not. Steps of 60 are a flick, which closes
// the screen after only 180.
test.each([
  ['a slow swipe over half the page', 'closes', 450, 8],
  ['a slow swipe over less', 'springs back', 300, 8],
  ['a flick', 'closes', 180, 60],
])('%s %s', async (_, end, way, step) => {
  const { h, open, dock } = await start()
  const screen = open()
  h.tick(12)
  const points = Array.from({ length: way / step + 1 }, (_, i) => [10 + i * step, 700] as const)
  h.drag(...points)
  expect(dock.told.at(-1)).toBe('unhide')
  h.tick(12)
  // A screen that springs back is not told `showed` again, since only a frame that was entering
  // reports it. The dock, visible during the drag, is hidden once more.
  expect(screen.told.at(-1)).toBe(end === 'closes' ? 'closed' : 'showed')
  expect(dock.told.at(-1)).toBe(end === 'closes' ? 'unhide' : 'hide')
  if (end === 'closes') expect(xOf(dock)).toBe(0)
})

test('a finger catches a screen that springs back, and the one below moves with it', async () => {
  const { h, open, dock } = await start()
  const screen = open()
  h.tick(12)
  // The finger rests at 300 before it lifts, so the swipe has no speed left, and at less than half
  // the width the screen springs back.
  h.drag([10, 700], [40, 700], [150, 700], [250, 700], [300, 700], [300, 700], [300, 700], [300, 700])
  h.tick(2)
  const caught = xOf(screen)!
  expect(caught).toBeGreaterThan(20)
  h.input({ kind: 'press', pen: 0, x: 10, y: 700 })
  h.tick()
  for (const x of [60, 120, 180]) {
    h.input({ kind: 'move', pen: 0, x, y: 700 })
    h.tick()
    // The dock goes from -375 to 0 while the screen goes from 0 to 750, so with the screen at 150
    // it is at -300. The first move only starts the drag and is not compared.
    if (x > 60) expect(xOf(dock)).toBeCloseTo((xOf(screen)! - 750) / 2)
  }
  expect(xOf(screen)).toBeGreaterThan(caught)
})

test('over a textured frame a sliding one comes, follows a swipe and goes in bars, while its box stays', async () => {
  const { h, open } = await start()
  const below = open(uiPadFrmNode)
  h.tick(12)
  const screen = open(SlideFrame)
  const frame = screen.uiFrm!
  const bars = () => {
    const inside = (item: ItemPicture): ItemPicture[] => [item, ...item.children.flatMap(inside)]
    return h.hud
      .picture()
      .layers.flatMap(one => one.items)
      .flatMap(inside)
      .flatMap(item => item.texture?.filters.flatMap(one => one.bars ?? []) ?? [])
  }
  h.tick(5)
  // The ten bars are `bar_num`. The box is at 0 from the start because only the bars move, and
  // `showed` waits until they are done.
  expect([bars().length, xOf(screen), screen.told]).toEqual([10, 0, []])
  h.tick(50)
  expect([bars(), screen.told, below.told.at(-1)]).toEqual([[], ['showed'], 'hide'])

  h.drag(...Array.from({ length: 30 }, (_, i) => [10 + i * 8, 700] as const))
  // The swipe moves the empty handle, and the bars take their shift from it, so both boxes stay at
  // 0.
  expect([bars()[0].shift > 0.1, xOf(screen), xOf(below)]).toEqual([true, 0, 0])
  h.tick(12)
  expect([bars(), frame.orderMode]).toEqual([[], ORDER_TOPSTAY])

  screen.closeUI()
  h.tick(5)
  expect(bars()[0].shift).toBeGreaterThan(0.3)
  h.tick(7)
  expect([bars(), screen.told.at(-1), below.isUIOnTop()]).toEqual([[], 'closed', 1])
})

test('buttons at the left edge take taps all the same', async () => {
  const { h, open } = await start()
  const { uiBox } = open()
  h.tick(12)
  let taps = 0
  uiBox.appendNewChild({ type: 'key', pos: [0, 500], w: 99, h: 99, OnClick: msg => msg === 1 && taps++ })
  // The point lies within the strip for swiping, which is 50 wide and covers part of the key.
  h.tap(20, 550)
  expect(taps).toBe(1)
})

/** What must hold of every stack once all movements have ended. */
function check({ appEnv }: Awaited<ReturnType<typeof start>>, all: readonly TestScreen[]) {
  const { frames, top } = appEnv.stack
  const touchable = frames.filter(frame => frame.orderMode === ORDER_TOPSTAY)
  expect(touchable).toEqual([top])
  expect(top!.uiBox.getPos().slice(0, 2)).toEqual([0, 0])
  expect(frames.map(frame => frame.uiBox.getDisplay())).toEqual(frames.map(frame => (frame === top ? 1 : 0)))
  for (const screen of all) {
    const open = frames.some(frame => frame.padUI === screen)
    const told = screen.told.join(' ')
    const seen = screen === top!.padUI
    // Hiding and unhiding must alternate, and `closed` comes once, at the end. A screen closed
    // before it had settled may lack `showed`, so `closed` alone is valid too.
    expect(told).toMatch(
      open ? /^showed( hide unhide)*( hide)?$/ : /^(showed )?(hide unhide )*(hide )?closed$/,
    )
    if (open) expect(told.endsWith(' hide')).toBe(!seen)
    expect(screen.deadOut).toBe(open ? 0 : 1)
  }
}

test('the stack stays consistent under rapid random input', { timeout: 60_000 }, async () => {
  const kinds = [
    uiPadFrmStack,
    uiPadFrmStack,
    uiPadFrmStack,
    uiPadFrmFloat,
    uiPadFrmNode,
    uiPadFrmIxo,
    SlideFrame,
    SlideFrame,
  ]
  // One generator with a fixed seed serves all rounds, so each round goes on in the sequence where
  // the last one stopped.
  const random = new TQZRandom(7)
  const pick = (n: number) => random.getValue() % n
  for (let round = 0; round < 25; round++) {
    const game = await start()
    const { h, appEnv, open, dock } = game
    const all = [dock]
    for (let i = 0; i < 40; i++) {
      const act = pick(6)
      if (act < 2) all.push(open(kinds[pick(kinds.length)]))
      else if (act < 4) {
        // The index starts at 1, so the dock is never closed. It can be one past the end, which
        // gives no screen, or hit a screen that has closed already.
        const screen = all[1 + pick(all.length)]
        screen?.closeUI()
      } else if (act === 4) {
        const step = 10 + pick(60)
        h.drag(...Array.from({ length: 1 + pick(12) }, (_, i) => [5 + i * step, 600] as const))
      } else if (pick(8) === 0) {
        appEnv.discardCoveredFrmTo(dock)
      }
      // Between 0 and 13 ticks pass, so the next action may come at once, in the middle of a
      // movement or after it.
      h.tick(pick(14))
    }
    h.tick(60)
    check(game, all)
  }
})

test('a screen that a second frame shows goes back to the first, unless that one has closed meanwhile', async () => {
  const { h, appEnv, open } = await start()
  const screen = open()
  h.tick(12)
  const lender = screen.uiFrm!
  const showAgain = () => {
    openScreen(appEnv, screen, uiPadFrmStack, { name: '' })
    h.tick(12)
    return screen.uiFrm!
  }
  expect(showAgain()).not.toBe(lender)
  screen.closeUI()
  h.tick(12)
  expect([screen.uiFrm === lender, screen.deadOut, screen.uiBox.getFather() === lender.uiBox]).toEqual([
    true,
    0,
    true,
  ])

  showAgain()
  // The first frame closes while the second shows the screen, which must survive that. Closing the
  // second then finds no frame to go back to and ends the screen.
  lender._closeUI()
  expect(screen.deadOut).toBe(0)
  screen.closeUI()
  h.tick(12)
  expect([screen.uiFrm, screen.deadOut, appEnv.stack.frames.length]).toEqual([null, 1, 1])
})

test('a filter that has been given back serves the next box of its size', async () => {
  const { appEnv } = await start()
  const box = (w: number) => appEnv.newBox<TextureBox>({ type: 'r2tex', w, h: 10 })
  const [small, large] = [box(10), box(20)]
  const first = appEnv.allocFilter('GaussBlurAni', small)
  const second = appEnv.allocFilter('GaussBlurAni', small)
  appEnv.recycleFilter(first, small)
  appEnv.recycleFilter(second, small)
  expect(appEnv.allocFilter('GaussBlurAni', large)).not.toBe(first)
  expect(appEnv.allocFilter('GaussBlurAni', small, 'own')).not.toBe(first)
  expect(appEnv.allocFilter('GaussBlurAni', small)).toBe(first)
  // Both filters were given back, yet only the first is handed out again.
  expect(appEnv.allocFilter('GaussBlurAni', small)).not.toBe(second)
})

/**
 * Counts the items with all their descendants: one item with two childless children gives 3.
 */
const countBelow = (items: readonly ItemPicture[]): number =>
  items.reduce((sum, item) => sum + 1 + countBelow(item.children), 0)

test('200 screens opened and closed leave nothing behind', async () => {
  const { h, appEnv, open } = await start()
  const items = () => countBelow(h.hud.picture().layers.flatMap(one => one.items))
  const before = items()
  for (let i = 0; i < 200; i++) {
    const screen = open()
    h.tick(11)
    screen.closeUI()
    h.tick(11)
  }
  expect(items()).toBe(before)
  // Each opening takes the frame that the closing before it returned, so one frame serves all 200
  // screens.
  expect(appEnv.stack.free.get(uiPadFrmStack)).toHaveLength(1)
})
