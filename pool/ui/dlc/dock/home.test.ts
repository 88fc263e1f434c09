/*
 * Runs the whole app without a display and checks the home screen from the player's side. Each
 * test starts with home(), acts through taps or direct calls to the dock, lets time pass with
 * tick, advance or until, and then compares visible state. Taps go to page coordinates, so an item
 * has to be in view and uncovered to react. The lit buttons serve in several tests as the sign of
 * which tab or mode the dock believes is chosen.
 */
import { expect, test } from 'vitest'
import { createHeadless, type Headless, type HeadlessOptions } from '#host/headless.ts'
import type { Item } from '#host/hud/types.ts'
import { Menu } from '#pool/ixo/Pool/dlc/menu.ts'
import type { uiPoolStart } from '#pool/ixo/Pool/ui/entry/uiPoolStart.ts'
import { scripts } from '#pool/scripts.ts'
import type { SwitchRow } from '../../css/edits.ts'
import { uiPadFrmStack } from '../../frames/uiPadFrmStack.ts'
import type { DockButton } from './buttons.ts'

/**
 * Options are spread last, so a test that passes scripts replaces the whole set. The start counts
 * as done once the entry screen has a current mode; the further ticks let the first animations
 * run.
 */
async function home(options: Partial<HeadlessOptions> = {}) {
  const h = await createHeadless({ scripts, ...options })
  h.until(() => h.page.appEnv.uiPoolStart?.curMode, 5000)
  h.tick(20)
  return h
}
/** Taps an item by its place on the page, as a player would. The last id lies in the ones before it. */
function tap(h: Headless, ...ids: string[]) {
  const { curPmt, getTopAppUI } = h.page.appEnv
  // An open prompt takes precedence over the top screen, so a test must close it before it can tap
  // what lies below. The method was taken off its object, hence the call with appEnv.
  let item: Item = ((curPmt as { uiBox?: Item } | null) ?? getTopAppUI.call(h.page.appEnv)!).uiBox!
  for (const id of ids) {
    // Searching inside the previous item tells apart ids that occur in several rows, such as the
    // switch in BtnAudio and the one in Sound.
    const next = item.findItemById(id)
    if (!next) throw new Error(`there is no "${id}"`)
    item = next
  }
  const at = item.local2Scr([0, 0]) as [number, number]
  h.tap(...at)
  return at
}
const shown = (h: Headless) => h.page.appEnv.getTopAppUI()!.constructor.name
/**
 * Returns every lit button in the order of the bar, so a comparison with a single id also proves
 * that all the others are out.
 */
const lit = (h: Headless) => {
  const dock = h.page.appEnv.mainUIDock!.uiBox
  const ids = ['BtnArcade', 'BtnQuick', 'btnTab3', 'BtnOnline', 'BtnPrix', 'btnTab2', 'btnTab4']
  return ids.filter(id => dock.requireItem<DockButton>(id).isLit)
}

test('from the start to the table and back by taps; the choice is remembered', async () => {
  const h = await home()
  const { appEnv } = h.page
  expect([lit(h), appEnv.sound.curMusic, appEnv.gameFrame.showGameMode]).toEqual([
    ['BtnQuick'],
    'music.mp3',
    '8Ball',
  ])
  tap(h, 'Row9Ball')
  h.tick(30)
  expect(appEnv.gameFrame.showGameMode).toBe('9Ball')
  // Impatient double taps still start only one game.
  h.tap(...tap(h, 'Row9Ball', 'BtnSolo'))
  h.until(() => shown(h) === 'uiPoolGame')
  h.until(() => !appEnv.curPmt)
  // The two frames are the dock, which stays at the bottom, and one game.
  expect(appEnv.stack.frames).toHaveLength(2)
  expect(appEnv.getTopAppUI()).toMatchObject({
    startVO: { rule: { codeName: 'solo', ai: 0 }, keep8Ball: 0 },
    ixo: { entryFile: '9Ball_Offline' },
  })
  h.advance(3000)
  expect(appEnv.sound.curMusic).toBe('game.mp3')
  tap(h, 'BtnMenu')
  h.tick(30)
  tap(h, 'Btn1')
  h.until(() => shown(h) === 'uiMainDock')
  h.advance(3000)
  expect([appEnv.sound.curMusic, lit(h)]).toEqual(['music.mp3', ['BtnQuick']])

  h.restart()
  // The page is read from h again, because appEnv above was taken before the restart.
  h.until(() => h.page.appEnv.uiPoolStart?.curMode, 5000)
  expect(h.page.appEnv.gameFrame.showGameMode).toBe('9Ball')
  expect(h.traps).toEqual([])
})

test('what is missing or cannot be loaded ends in a message, and everything stays as it was', async () => {
  // This script exists, but it names an import that no script provides, so loading fails one step
  // later than for a script that is absent.
  const broken = async () => ({ imports: () => ['ixo/Pool/away'] })
  const own = Object.entries(scripts).filter(([path]) => !/muOnline|uiMainBdys/.test(path))
  const later = { ...Object.fromEntries(own), 'ixo/Pool/game/8Ball_Offline': broken }
  const h = await home({ scripts: later })
  const { appEnv } = h.page
  const state = () => [lit(h), appEnv.uiPoolStart!.curMode, appEnv.mainUIDock!.curTabIdx, shown(h)]
  const before = state()
  const { error } = appEnv.cssLib.txt
  // Each button fails in its own way: the mode's menu has no script, the friends tab has no page
  // in the dock, and the game has a broken import.
  for (const id of ['BtnOnline', 'btnTab3', 'BtnEasy']) {
    tap(h, id)
    h.until(() => appEnv.curPmt === appEnv.dlgInfo, 1000)
    h.tick(20)
    expect([appEnv.dlgInfo.uiBox.requireItem('TxtInfo').getText(), state()], id).toEqual([
      error.网络错误,
      before,
    ])
    // Closes the message; otherwise the next tap would look for its button inside the dialog.
    tap(h, 'Btn1')
    h.until(() => !appEnv.curPmt, 1000)
  }
  tap(h, 'Row9Ball')
  expect(appEnv.gameFrame.showGameMode).toBe('9Ball')
})

test('contests and rooms ask a player who has logged out to log in, and blame neither network nor chips', async () => {
  const h = await home()
  const { appEnv } = h.page
  Object.assign(appEnv.data.main, { isGuest: 0, userId: '100001', userToken: '' })
  // A mode passes the dock's own login check, which would open the login menu for another tab. The
  // request therefore reaches the contests, and they have to ask for the login themselves.
  appEnv.mainUIDock!.setCurTab(0, 'Prix')
  h.advance(11_000)
  const day = appEnv.uiPoolStart!.uiBox.requireItem('day')
  tap(h, 'day')
  h.until(() => appEnv.curPmt === appEnv.dlgInfo, 1000)
  const texts = [day.requireItem('TxtInfo'), appEnv.dlgInfo.uiBox.requireItem('TxtInfo')]
  const { 先登录 } = appEnv.cssLib.txt.error
  expect(texts.map(item => item.getText())).toEqual([先登录, 先登录])

  // The prompt has to go first, since tap would search it for the room.
  appEnv.closePmt()
  appEnv.mainUIDock!.setCurTab(0, 'Online')
  h.tick(60)
  tap(h, 'Room3')
  h.until(() => appEnv.curPmt === appEnv.dlgInfo, 1000)
  expect(texts[1].getText()).toBe(先登录)
})

test('the last button of the dock wins, however fast they are tapped', async () => {
  const h = await home()
  const dock = h.page.appEnv.mainUIDock!
  const [game, me] = [dock.tabUIs[0]!, dock.tabUIs[3]!]
  // The button is tapped by its place, so the end of the bar is scrolled into view first.
  dock.moveMenuRight()
  h.tick(20)
  tap(h, 'btnTab4')
  dock.setCurTab(0, 'Quick')
  // Three ticks are fewer than the five of a page's fade, so a page change begun here is still
  // under way when the next request comes.
  h.tick(3)
  dock.setCurTab(3)
  h.tick(20)
  expect([game.uiBox.getDisplay(), me.uiBox.getDisplay(), lit(h)]).toEqual([0, 1, ['btnTab4']])
  dock.setCurTab(0, 'Quick')
  h.tick(20)
  expect([game.uiBox.getDisplay(), me.uiBox.getDisplay(), lit(h)]).toEqual([1, 0, ['BtnQuick']])
  // A page ignores taps from the start of its fade until it is fully shown, so this also proves
  // that the game tab accepts them again.
  tap(h, 'RowAR')
  expect(dock.appEnv.uiPoolStart!.panels.muQuick).toMatchObject({ curOfflineType: 'AR' })
})

/**
 * A menu with a single bare box, under the name that the Online button loads. It lets the test
 * follow the change of menus without the content of a real one.
 */
class Plain extends Menu {
  readonly name = 'muOnline'
  readonly modIdx = 2
  protected layout() {
    return [{ id: 'Plain' }]
  }
}

test('menus come and go, and only the current one hangs on the page', async () => {
  // The script's default export receives the entry screen and adds its panel there. Its key comes
  // after the spread and so overrides the regular menu.
  const online = async () => ({ default: (entry: uiPoolStart) => entry.addPanel(new Plain(entry)) })
  const h = await home({ scripts: { ...scripts, 'ixo/Pool/dlc/muOnline': online } })
  const entry = h.page.appEnv.uiPoolStart!
  const hanging = () => ['muQuick', 'muOnline'].filter(id => entry.muUIBox.findItemById(id))
  for (const [key, ticks, menus] of [
    ['BtnOnline', 30, ['muOnline']],
    ['BtnQuick', 15, ['muQuick']],
    // Back while the other one is still on its way out.
    ['BtnOnline', 12, ['muOnline']],
  ] as const) {
    tap(h, key)
    h.tick(ticks)
    expect([hanging(), lit(h)]).toEqual([menus, [key]])
  }
  // Online was chosen last, yet the stored mode is still Quick, so this menu does not become the
  // one to start with.
  expect(h.page.getCookie('QEVStart', 'CurMode')).toBe('Quick')
})

test("the player's own page changes what is stored, and follows the settings", async () => {
  const h = await home()
  const { appEnv } = h.page
  appEnv.mainUIDock!.setCurTab(3)
  h.tick(20)
  // Reads the cookie at each call, so the checks see what was really stored and not what the page
  // shows.
  const options = () => h.tqz.fromJSON(h.page.getCookie('QEV', 'GameOpts'))
  tap(h, 'BtnAimAdd')
  tap(h, 'BtnAimAdd')
  expect(options()).toMatchObject({ aim: 2 })
  tap(h, 'BtnAudio', 'HudSwchBtn')
  expect(options()).toMatchObject({ sound: 0, music: 1, aim: 2 })
  // Sound was switched off on the player's page and is switched on again in the settings above it.
  // The page below must show that change when the player returns.
  appEnv.showUI('ui', 'uiGameOpts', uiPadFrmStack)
  h.until(() => shown(h) === 'uiGameOpts')
  h.tick(30)
  tap(h, 'Sound', 'HudSwchBtn')
  tap(h, 'BtnBack')
  h.tick(30)
  expect(appEnv.mainHomeUI!.uiBox.requireItem<SwitchRow>('BtnAudio').hudBtn.getChecked()).toBe(1)
})

test('a signature that cannot be saved is taken back, with a message', async () => {
  const h = await home()
  const { appEnv } = h.page
  appEnv.mainUIDock?.setCurTab(3)
  h.tick(20)
  const signature = appEnv.mainHomeUI?.uiBox.requireItem('Signature')
  signature?.setText('offline')
  // Called directly after the text is set, as if the player had just finished typing. The wait is
  // long because the message comes only after saving has failed.
  appEnv.mainHomeUI?.OnEditSignature()
  h.until(() => appEnv.curPmt?.name === 'dlgInfo', 15_000)
  expect(signature?.getText()).toBe('')
})

test('menus have widgets of their own style over those of the app', async () => {
  const h = await home()
  const { appEnv } = h.page
  // The entry screen has a style library of its own, apart from the one of appEnv; the same calls
  // give different sizes in the two.
  const { cssLib: css, muUIBox } = appEnv.uiPoolStart!
  const box = muUIBox.appendNewChild({
    w: 'FW',
    h: 'FH',
    children: [
      css.boxUITitle([0, 0], 'Title', null, 'Rooms'),
      css.boxUITab([0, 0], 'Tabs', 'Rooms'),
      css.btnUITab([0, 0], 'Tab', 200, 0, 'All'),
      css.btnTxtUITitle([0, 0], 'Text', 'Rules', [1, 1, 1, 1], 1),
      css.btnImgUITitle([0, 0], 'Back', 0, 'back'),
      css.btnStdGame([0, 0], 'Game', 300, 'Play', 1),
    ],
  })
  h.tick(2)
  const key = box.requireItem('Game')
  key.setText('Again')
  expect([key.getText(), key.getH(), box.requireItem('Title').getH()]).toEqual(['Again', 84, css.titleH])
  // The same button is 84 high in the menus and 96 in the app, so the menus' style has not leaked
  // into the shared one.
  expect(appEnv.cssLib.btnStdGame([0, 0], 'Game', 300, 'Play', 1).h).toBe(96)
  expect(h.traps).toEqual([])
})
