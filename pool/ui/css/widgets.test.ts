/*
 * Runs the css library in a headless host and reads the resulting items back. `start` makes a
 * fresh host for a test, or for one case of it, and `add` puts a described item on the base layer.
 * The tests then tap, drag and tick, and compare texts, positions, display flags and the calls
 * that handlers received. Positions are in page units, so a tap has to hit where the item was laid
 * out.
 */
import { expect, test } from 'vitest'
import { createHeadless } from '#host/headless.ts'
import type { Item, ItemDesc } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import { dataViewHub } from '../../data/hub/data_viewhub.ts'
import app_css from './app_css.ts'
import type { RoundUserBox } from './boxes.ts'
import type { StdEditBox, SwitchButton, SwitchRow } from './edits.ts'
import type { TabButton } from './tabs.ts'
import type { UnreadMark } from './unreadMarks.ts'

/**
 * A page with little more than the css library: its `init` creates `cssLib` and shows the form,
 * which `start` relies on.
 */
const scripts = {
  qev_kestrom: async () => ({
    imports: () => [app_css],
    default: (page: Page) => {
      page.init = () => {
        page.initCSSLib()
        page.form.setDisplay(1)
      }
    },
  }),
}
/**
 * `properties` are the device settings that the library reads while it is set up, so another set
 * of them needs another host.
 */
async function start(properties = {}) {
  const h = await createHeadless({ scripts, properties })
  h.tick()
  const css = h.page.cssLib
  const add = <T extends Item>(desc: ItemDesc) => h.page.form.getLayer('base').addHud<T>(desc)
  return { h, css, add }
}

test('bars leave the room that the device needs, and texts take the fonts of the language', async () => {
  const cases = [
    [{ UITopGap: '', UIBottomGap: '' }, 0, 0],
    [{ UITopGap: '88', UIBottomGap: '68' }, 48, 68],
    [{ UITopGap: '20' }, -20, 0],
  ] as const
  // The top gap counts from 40: '88' gives 48 and '20' gives -20, while an empty one gives 0. The
  // bottom gap is taken whole, and a missing one is 0. The title bar follows the top gap: 160 + 48
  // = 208, or 160 - 20 = 140.
  for (const [properties, top, bottom] of cases) {
    const { css } = await start(properties)
    expect([css.uiTopGap, css.uiBottomGap, css.boxUITitle([0, 0], '', null, '').h]).toEqual([
      top,
      bottom,
      160 + top,
    ])
  }
  const { css } = await start({ Language: 'TW' })
  expect([css.txtFont.big, css.bagePath]).toEqual(['c1', 'ixo/Pool/images/bages_tw/'])
  // An object that inherits from the library and replaces `rowH` alone. Its rows become 90 high
  // and those of `css` stay at 160, so `rowBtn` must read the height through `this` at each call.
  const own = Object.assign(Object.create(css) as typeof css, { rowH: 90 })
  expect([own.rowBtn([0, 0], '', '').h, css.rowBtn([0, 0], '', '').h]).toEqual([90, 160])
})

test('a switch follows taps and what it is told, and reports only taps', async () => {
  const { h, css, add } = await start()
  const row = add<SwitchRow>(css.rowImgSwitch([0, 0], 'row', 'Sound', 'audio'))
  const heard: unknown[] = []
  row.OnSwitch = on => heard.push(on)
  const { hudBtn } = row
  // The three signs of the state, which must agree: the checked flag, the display of the lit part
  // and the x of the moving part, -40 for off and 40 for on.
  const looks = (key: SwitchButton) => [key.getChecked(), key.hudOn.getDisplay(), key.hudBtn.getPos()[0]]
  expect(looks(hudBtn)).toEqual([0, 0, -40])
  row.setChecked(1)
  expect(looks(hudBtn)).toEqual([1, 1, 40])
  // The tap switches from 1 to 0 and reports that 0. The earlier `setChecked(1)` left nothing in
  // `heard`.
  h.tap(620, 80)
  h.tick(20)
  expect([looks(hudBtn), heard]).toEqual([[0, 0, -40], [0]])
  // A drag that starts on the switch and ends 320 lower is no tap: state and reports stay as they
  // were.
  h.drag([620, 80], [620, 400])
  h.tick(10)
  expect([looks(hudBtn), heard]).toEqual([[0, 0, -40], [0]])
})

test('a field shows its hint while it is empty', async () => {
  const { h, css, add } = await start()
  const field = add<StdEditBox>(css.stdEdit([0, 0], 'edit', 700, 'Ann', 'Your name', 0, 1))
  const changes: string[] = []
  field.OnEdit = () => changes.push(field.getText())
  // A missing text counts as an empty one, so the first entry in `changes` is '' and neither
  // 'undefined' nor the hint.
  field.setText(undefined as never)
  h.tap(300, 30)
  h.hud.editInput('Bob')
  h.tick()
  // Near the right end of the field, which is 700 wide, a tap clears the text. Once `OnDel` is
  // set, the same tap calls that handler, and `OnEdit` adds no further entry.
  h.tap(668, 30)
  field.OnDel = () => changes.push('own')
  h.tap(668, 30)
  expect(changes).toEqual(['', 'Bob', '', 'own'])
})

test('counts show above 0, up to 99', async () => {
  const { css, add } = await start()
  // The empty string becomes 0 as a number and is hidden like 0 and -1. 99 is the last count shown
  // as it is; 100 turns into '99+'.
  const shown = [0, '', -1, 5, 99, 100].map(count => {
    const mark = add<UnreadMark>(css.mrkUnread([0, 0], '', count, 32, 32))
    return mark.getDisplay() ? mark.objText.getText() : null
  })
  expect(shown).toEqual([null, null, null, '5', '99', '99+'])
})

test('a tapped tab is chosen once and loses its marks', async () => {
  const { h, css, add } = await start()
  const box = add({ w: 750, h: 80, children: [css.btnUITab([200, 40], 'tab', 240, 0, 'Friends')] })
  const tab = box.requireItem<TabButton>('tab')
  const chosen: unknown[] = []
  Object.assign(tab, { ui: { OnTabCheck: (key: TabButton) => chosen.push(key) }, autoHideMark: 1 })
  tab.setMark(3)
  tab.objMrkBtnTab.setDisplay(1)
  h.tap(200, 40)
  h.tap(200, 40)
  // The second tap on the chosen tab is not reported. The count mark still exists with display 0,
  // whereas `hideMark` would have set `objMark` to null.
  expect([chosen, tab.objMark!.getDisplay(), tab.objMrkBtnTab.getDisplay()]).toEqual([[tab], 0, 0])
  tab.tabUp()
  // Calling it twice must still end with a dot on show that has no text.
  tab.showMark()
  tab.showMark()
  expect([tab.objMark!.getDisplay(), tab.objMark!.objText.getText()]).toEqual([1, ''])
})

test("players' pictures come from the game's servers or from encrypted ones", async () => {
  const { css } = await start()
  css.photoPrefix = 'http://play.example:10071/images/'
  // The size picks the next larger stored picture: 64 takes 64, 80 takes 128 and 130 takes 256.
  // Plain names get the prefix. Full https addresses pass, http ones pass from the prefix's host
  // even on another port, and the rest give an empty address.
  const cases: [string | undefined, number, string][] = [
    ['5', 80, 'http://play.example:10071/images/5_128.jpg'],
    ['5', 64, 'http://play.example:10071/images/5_64.jpg'],
    ['avt/user', 130, 'http://play.example:10071/images/avt/user_256.jpg'],
    ['https://a.example/b.jpg', 80, 'https://a.example/b.jpg'],
    ['http://play.example:1/b.jpg', 80, 'http://play.example:1/b.jpg'],
    ['http://a.example/b.jpg', 80, ''],
    ['temp://private.jpg', 80, ''],
    [undefined, 80, ''],
  ]
  for (const [photo, size, address] of cases) expect(css.photoURL(photo, size)).toBe(address)
})

test('a round picture shows the middle of a wide photo', async () => {
  const { css, add } = await start()
  const { objPhoto } = add<RoundUserBox>(css.boxUserR([0, 0], '', 80))
  // Pretends that a photo of 400 by 200 has loaded. The middle square is 200 wide, so it starts at
  // 100 / 400 = 0.25 and spans 200 / 400 = 0.5 of the width, at full height.
  Object.assign(objPhoto, { getTexW: () => 400, getTexH: () => 200 })
  objPhoto.OnLoad?.(1)
  expect(objPhoto.getTexUVWH()).toEqual([0.25, 0, 0.5, 1])
})

test('a picture follows the record on show, and no other', async () => {
  const { h, css, add } = await start()
  const user = (photo: string) =>
    Object.assign(new dataViewHub<{ Item: { Update: object } }>(h.page), { photo })
  const [ann, bob] = [user(''), user('2')]
  const box = add<RoundUserBox>(css.boxUserR([0, 0], '', 80, ann, 1))
  const loaded: string[] = []
  // Keeps just the file name, since the prefix does not matter here.
  box.objPhoto.setTexURL = address => loaded.push(address.replace(/.*\//, ''))
  ann.photo = '1'
  ann.notifyHubedView('Item', 'Update', ann)
  box.setUser(bob)
  box.setUser(bob)
  ann.notifyHubedView('Item', 'Update', ann)
  bob.notifyHubedView('Item', 'Update', bob)
  // The first load comes from ann's notice and the other three are bob's. Her second notice adds
  // nothing, because the box no longer follows her.
  expect(loaded).toEqual(['1_128.jpg', '2_128.jpg', '2_128.jpg', '2_128.jpg'])
  box.setUser(null)
  // With no user on show, neither record keeps a subscriber, although bob was set twice.
  expect([ann, bob].map(({ viewHub }) => viewHub.Item!.length)).toEqual([0, 0])
})
