/*
 * Opens the page of all widgets on a fixture HUD, once per language. The test checks which kinds
 * of drawables appear, presses and lifts at one point, then removes the page and expects an empty
 * layer without errors.
 */
import { describe, expect, it } from 'vitest'
import { openHud, plainMeasures } from '#host/hud/fixture.ts'
import type { DrawablePicture, ItemPicture, Key } from '#host/hud/types.ts'
import { type Language, showWidgets } from '../pages/widgets.ts'

const GLYPHS = ['txtimg_40_add', ...Array.from({ length: 10 }, (_, i) => `txtimg_40_${i}`)]

/**
 * Descends into child items and into the objects nested in text drawables, so a kind that occurs
 * only there is still found.
 */
const kinds = (items: readonly ItemPicture[]): Set<string> => {
  const found = new Set<string>()
  const visit = (item: ItemPicture) => {
    const draw = (drawn: DrawablePicture) => {
      found.add(drawn.kind)
      if (drawn.kind === 'text') drawn.objects.forEach(draw)
    }
    item.drawables.forEach(draw)
    item.children.forEach(visit)
  }
  items.forEach(visit)
  return found
}

describe('the page of all widgets', () => {
  it.each<Language>(['CN', 'TW', 'EN'])('stands, moves and goes in %s', language => {
    const { hud, form, base, run, errors, log } = openHud({ ...plainMeasures, sprites: () => GLYPHS })
    const page = showWidgets(hud.font, form, language)
    run(100)
    const [, layer] = hud.picture().layers
    expect([...kinds(layer.items)].sort()).toEqual(['box', 'image', 'path', 'slices', 'text', 'value'])
    hud.press(0, 280, 780)
    hud.lift(0, 280, 780)
    run()
    expect(page.requireItem<Key>('check').getChecked()).toBe(0)
    base.removeHudItem(page)
    run(3)
    expect([hud.picture().layers[1].items, errors]).toEqual([[], []])
    // Counts over the whole run, so a second load at any step fails too.
    expect(log.filter(line => line.startsWith('load images/ui.spl'))).toHaveLength(1)
  })
})
