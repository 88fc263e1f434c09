/*
 * Checks how slider filters move their bars over time and when they call `OnSlideDone`, using a
 * box in a test HUD.
 */
import { expect, test } from 'vitest'
import { openHud } from '../fixture.ts'
import type { Slider, TextureBox } from '../types.ts'

function openSlider(name: string, fields: object) {
  const { base, run } = openHud()
  const box = base.addHud<TextureBox>({ type: 'r2tex', w: 400, h: 400, use_r2tex: 1 })
  const slider = box.createFilter(name, 1) as Slider
  const done: number[] = []
  Object.assign(slider, { bar_num: 4, timeGap: 2, OnSlideDone: () => done.push(1) }, fields)
  return { box, slider, run, done, shifts: () => slider.bars?.map(({ shift }) => shift) }
}

test.each([
  [0, 0, [0.125, 0.5, 1, 1]],
  [1, 0.75, [-0.125, -0.5, -1, -1]],
])('bars of kind %i come in one after the other, and report once', (kind, firstFrom, after3) => {
  const { slider, run, done, shifts } = openSlider('BarSlider', { kind })
  slider.startSlideIn(0.5)
  run(4)
  // These are the shifts after three steps at speed 0.5: bar 0 has halved to 0.125, bar 1 waited
  // two ticks and halved once, and bars 2 and 3 haven't started.
  expect([slider.bars?.[0].from, shifts()]).toEqual([firstFrom, after3])
  run(40)
  expect([shifts(), done]).toEqual([[], [1]])
})

test('a dragged slider waits where the finger is; one that is taken off reports nothing', () => {
  const { box, slider, run, done, shifts } = openSlider('DragSlider', {})
  slider.setSlidePos(0.5)
  run(20)
  expect(shifts()?.[0]).toBe(0.5)
  // The slide goes on from the dragged position instead of starting over, so one step takes bar 0
  // from 0.5 to 0.25.
  slider.startSlideIn(0.5)
  run(2)
  expect(shifts()?.[0]).toBe(0.25)
  box.removeFilter(slider)
  run(40)
  expect(done).toEqual([])
})
