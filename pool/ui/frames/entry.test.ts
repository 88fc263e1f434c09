/*
 * Drives an entry UI through a small host and compares the exact order of its callbacks. Each
 * loader yields a function that registers one panel, and the entry and its panels all write to one
 * shared log. The steps build on each other: what a step logs depends on the panel that the step
 * before left current.
 */
import { expect, test } from 'vitest'
import type { Item } from '#host/hud/types.ts'
import { dialog, startTestApp } from '../app/fixture.ts'
import { type EntryHost, type entryModUI, uiIxoEntryUI } from './uiIxoEntryUI.ts'

const told: string[] = []

class Entry extends uiIxoEntryUI<Record<string, object>> {
  readonly ixoCodeName = 'Pool'
  protected _createUI() {
    return this.newBox({ id: 'Entry' })
  }
  override _OnUIShowed() {
    told.push('shown')
  }
  _OnFrmHide() {}
  _OnFrmUnhide() {}
  protected override _OnSubUIAppear() {
    told.push('sub appears')
  }
  protected override _OnSubUIGone() {
    told.push('sub gone')
  }
}
const panel = (name: string, modIdx?: number) => async () => ({
  default: (entry: Entry) =>
    entry.addPanel({
      name,
      modIdx,
      init: () => told.push(`${name} init`),
      enter: (before, vo: { fadeDir?: number }) =>
        told.push(`${name} in ${before?.name ?? '-'} ${vo.fadeDir ?? ''}`),
      leave: (next, fadeDir) => told.push(`${name} out ${next ?? '-'} ${fadeDir ?? ''}`),
    } as entryModUI),
})

test('menus slide by their order, panels replace each other, and what cannot be loaded changes nothing', async () => {
  const info = dialog('dlgInfo')
  const { h, appEnv } = await startTestApp(
    {
      'ixo/Pool/dlc/muOne': panel('muOne', 1),
      'ixo/Pool/dlc/muThree': panel('muThree', 3),
      'ixo/Pool/dlc/suOne': panel('suOne'),
      'ixo/Pool/dlc/suTwo': panel('suTwo'),
    },
    page => {
      Object.assign(page.appEnv, { dlgInfo: info })
    },
  )
  h.tick(20)
  const gameBox = appEnv.getTopAppUI()!.uiBox
  const host: EntryHost = {
    uiBox: Object.assign(appEnv.newBox({}), { gameBox }) as Item & { gameBox: Item },
    _showEntryUI(entry) {
      this.curUI = entry
      entry._OnUIShowed()
    },
    _closeEntryUI: entry => entry._OnUIClosed(),
    _removeEntryUI() {
      this.curUI = null
    },
  }
  const entry = new Entry(appEnv, host)
  h.tick(11)
  const act = (run: () => void) => {
    // Emptied in place, since the entry and the panels write to this same array. The result is
    // that array too, so it must be compared before the next call.
    told.length = 0
    run()
    h.tick(3)
    return told
  }
  expect(told).toEqual(['shown'])

  expect(act(() => entry.showModUI('muThree', {}))).toEqual(['muThree init', 'muThree in - 0'])
  expect(act(() => entry.showModUI('muOne', {}))).toEqual([
    'muOne init',
    'muThree out muOne -1',
    'muOne in muThree -1',
  ])
  // Both panels have been loaded by now, so neither logs `init` again.
  expect(act(() => entry.showModUI('muThree', {}, 1))).toEqual(['muOne out muThree 0', 'muThree in muOne 0'])
  expect(act(() => entry.showModUI('muNone', {}))).toEqual([])
  expect([info.told.length, entry.wantedMod]).toEqual([1, 'muThree'])

  const both = () => {
    entry.showSubUI('suTwo', {})
    entry.showSubUI('suOne', {})
  }
  // Both panels get loaded, but only the one asked for last comes in.
  expect(act(both)).toEqual(['suTwo init', 'suOne init', 'sub appears', 'suOne in - '])
  expect(act(() => entry.showSubUI('suTwo', {}))).toEqual(['suOne out suTwo ', 'suTwo in suOne '])
  expect(act(() => entry.showSubUI('suNone', {}))).toEqual(['suTwo out suNone ', 'sub gone'])
  expect([info.told.length, entry.curSubUI]).toEqual([3, null])
  expect(act(() => entry.closeSubUI())).toEqual([])

  // Two panels are asked for at once, and one of them must still be loaded.
  act(() => entry.showSubUI('suOne', {}))
  const twice = () => {
    entry.showSubUI('suNone', {})
    entry.showSubUI('suTwo', {})
  }
  // `suTwo` is told that it follows `suOne`, although `suOne` left for `suNone`, and the hooks for
  // sub panels stay silent in between.
  expect(act(twice)).toEqual(['suOne out suNone ', 'suTwo in suOne '])

  expect([entry.isUIOnTop(), entry.deadOut]).toEqual([1, 0])
  expect(act(() => entry.closeUI())).toEqual(['suTwo out - '])
  // Closing also ends `muOne`, which was loaded but no longer current.
  expect([entry.isUIOnTop(), entry.deadOut, entry.panels.muOne?.deadOut]).toEqual([0, 1, 1])
})
