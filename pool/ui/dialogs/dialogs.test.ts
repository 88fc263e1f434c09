/*
 * Drives the shared dialogs in a headless app: the tests open them through `showPmt` or their own
 * `show`, let ticks pass, tap, and check the answers and `curPmt`, the dialog that holds the slot.
 * Ticks matter, because dialogs open and close over several frames and some answers come only when
 * the closing ends. Where a dialog reads `appEnv.data`, the test first assigns small replacements
 * that reply in a known way.
 */
import { expect, test } from 'vitest'
import type { Item } from '#host/hud/types.ts'
import type { Page } from '#host/types.ts'
import { dataViewHub } from '../../data/hub/data_viewhub.ts'
import { openScreen, startTestApp, TestScreen } from '../app/fixture.ts'
import { uiPadFrmIxo } from '../frames/uiPadFrmIxo.ts'
import dlgCover, { type dlgCover as Cover } from './dlgCover.ts'

type Fixture = Awaited<ReturnType<typeof startTestApp>>

/** Taps the middle of a button in a dialog. */
const tap = ({ h }: Fixture, box: Item, id: string) => {
  const [x = 0, y = 0] = box.requireItem(id).local2Scr([0, 0])
  h.tap(x, y)
}
/**
 * A user record with a name. Its 'Item' notices are what the banner follows, and `viewHub.Item`
 * lets a test count the followers.
 */
class User extends dataViewHub<{ Item: { Update: object | undefined } }> {
  constructor(
    page: Page,
    public userName: string,
  ) {
    super(page)
  }
}

test('a question answers once, with the last button, and leaves the slot to the next dialog', async () => {
  const app = await startTestApp()
  const { h, appEnv } = app
  const { dlgAsk, dlgWait } = appEnv
  const answers: unknown[] = []
  const ask = () =>
    appEnv.showPmt(dlgAsk, {
      title: 'a',
      info: 'b',
      btn3: 'c',
      // Opens the next dialog from within the answer. That works only if the question has already
      // given up the slot when `func` runs.
      func: choice => {
        answers.push(choice)
        appEnv.showPmt(dlgWait, { info: 'next' })
      },
      funcObj: appEnv,
    })
  ask()
  h.tick(25)
  // Lands beside the box. A question closes by its buttons alone, so it is still the current
  // dialog 30 ticks later.
  h.tap(20, 20)
  h.tick(30)
  expect(appEnv.curPmt).toBe(dlgAsk)
  tap(app, dlgAsk.uiBox, 'Btn1')
  // Two buttons in the same frame: 'Btn1' would answer 1, but 'Btn3' comes last and its 2 is
  // given. Nothing is answered until the closing has run, hence the empty list before the ticks.
  tap(app, dlgAsk.uiBox, 'Btn3')
  expect(answers).toEqual([])
  h.tick(30)
  expect([answers, appEnv.curPmt]).toEqual([[2], dlgWait])

  // Shown anew while it closes: the first showing still answers, and takes the second away no earlier than that.
  answers.length = 0
  ask()
  h.tick(25)
  tap(app, dlgAsk.uiBox, 'Btn2')
  // The second question has no `func`, so the 0 that arrives later can only be the first one's
  // answer from 'Btn2'.
  appEnv.showPmt(dlgAsk, { title: 'second', info: '' })
  h.tick(10)
  expect([answers, appEnv.curPmt]).toEqual([[], dlgAsk])
  h.tick(20)
  expect(answers).toEqual([0])
})

test('buttons stay at the bottom of a message however long it is', async () => {
  const app = await startTestApp()
  const { h, appEnv } = app
  const { dlgInfo } = appEnv
  const below = (info: string) => {
    appEnv.showPmt(dlgInfo, { title: '', info })
    h.tick(30)
    // The height on the screen of a point `h` below the item's origin. For 'Btn1' it is a point 42
    // above the origin, for the text its lower end, so a positive difference means that the text
    // stops above the button.
    const bottom = (id: string, h: number) => dlgInfo.uiBox.requireItem(id).local2Scr([0, h])[1]!
    return bottom('Btn1', -42) - bottom('TxtInfo', dlgInfo.uiBox.requireItem('TxtInfo').getTextH())
  }
  expect(below('球'.repeat(10))).toBeGreaterThan(0)
  // 250 characters wrap into many lines, so the box has to grow and take the buttons down with it.
  expect(below('球'.repeat(250))).toBeGreaterThan(0)
})

test('a row of the menu may open the next dialog; the other ways out open nothing', async () => {
  const { h, appEnv } = await startTestApp()
  const { dlgMenu, dlgWait } = appEnv
  const chosen: string[] = []
  const func = (msg: string) => {
    chosen.push(msg)
    appEnv.showPmt(dlgWait, { info: '' })
  }
  const btns = ['Camera', 'Local'].map(msg => ({ text: msg, msg, color: [0, 0, 0, 1] }))
  const show = (row: number) => {
    appEnv.showPmt(dlgMenu, { btns, func, funcObj: appEnv })
    h.tick()
    // An index without a row falls back to [20, 20], a tap beside the menu.
    const [x = 0, y = 0] = dlgMenu.btns[row]?.local2Scr([0, 0]) ?? [20, 20]
    h.tap(x, y)
    // Read without a tick after the tap: the menu leaves the slot at once, and for a chosen row
    // `func` has already put `dlgWait` there.
    return appEnv.curPmt
  }
  // The menu has two entries, so 2 and 9 lie past them. Both close it without a call of `func`.
  expect([show(2), show(9), chosen]).toEqual([null, null, []])
  expect([show(1), chosen]).toEqual([dlgWait, ['Local']])
})

test('after a stage the buttons wait for the video, and the scores stand in order', async () => {
  const reply = { game: 'A', scores: [500, 400, 200].map((score, i) => ({ userId: `u${i}`, score })) }
  const app = await startTestApp()
  const { h, appEnv } = app
  const { dlgTalk } = appEnv
  const laid: object[] = []
  const answers: unknown[] = []
  Object.assign(appEnv.data, {
    main: Object.assign(new dataViewHub(h.page), { userId: 'me' }),
    users: { getUserInfo: (id: string) => new User(h.page, id) },
    ixos: {
      Pool: {
        // Replies within the call itself, so the ranking is filled by the time `showPmt` returns.
        NT_GetOfflineScore: (_: string, func: (...reply: unknown[]) => void, obj: object) =>
          func.call(obj, 'Done', reply),
      },
    },
  })
  h.page.setCookie('ZUVOziv', 'A', '400', 0)
  appEnv.showPmt(dlgTalk, {
    codeName: 'A',
    btn1: '确定',
    gameResult: 1,
    showRank: 1,
    bages: { n: 1 },
    ixo: { utBages: { addBages: (_: Item, bag: object) => laid.push(bag) } },
    funcParam: 'p',
    func: (...result) => answers.push(result),
  })
  // Name and score of the first row in the list, which must belong to the best score, 500 by 'u0'.
  const names = () => {
    const list = dlgTalk.uiBox.requireItem('HudRank')
    return ['Name', 'Score'].map(id => list.findItemById(id)?.getText())
  }
  expect(names()).toEqual(['u0', '第1名: 500分'])
  // Right after this click 'Btn1' is still hidden and no bages are laid. 40 ticks later the button
  // shows and the bag has been handed over exactly once.
  dlgTalk.uiBox.OnClick!(1, 0)
  expect([dlgTalk.uiBox.requireItem('Btn1').getDisplay(), laid]).toEqual([0, []])
  h.tick(40)
  expect([dlgTalk.uiBox.requireItem('Btn1').getDisplay(), laid]).toEqual([1, [{ n: 1 }]])
  tap(app, dlgTalk.uiBox, 'Btn1')
  // A second tap, beside the buttons, does not take the choice back.
  h.tap(200, 300)
  h.tick(30)
  // `func` receives the number of the button and then `funcParam`, and the slot is empty
  // afterwards.
  expect([answers, appEnv.curPmt]).toEqual([[[1, 'p']], null])
})

test('the banner shows live lines of others, and follows one sender only', async () => {
  const { h, appEnv } = await startTestApp()
  const users: { [id: string]: User } = { a: new User(h.page, 'Ann'), b: new User(h.page, 'b') }
  const chats = Object.assign(new dataViewHub<{ ChatMsg: { ChatMsg: object } }>(h.page), { isPushUpdate: 0 })
  const { dlgChat } = appEnv
  Object.assign(appEnv.data, {
    chats,
    main: Object.assign(new dataViewHub(h.page), { userId: 'me' }),
    users: { getUserInfo: (id: string) => users[id] ?? null },
  })
  // Called by hand once `data.chats` is in place, because it subscribes there.
  dlgChat.initDlg(appEnv)
  // Sends a line and returns what the banner then says, or '' while it is hidden.
  const shown = (line: object) => {
    chats.notifyHubedView('ChatMsg', 'ChatMsg', line)
    const text = (id: string) => dlgChat.uiBox.requireItem(id).getText()
    return dlgChat.uiBox.getDisplay() ? `${text('TxtName')}: ${text('TxtInfo')}` : ''
  }
  // Dropped because `isPushUpdate` is 0. Of the next two, one is the user's own line and the other
  // is of a kind without a text.
  expect(shown({ fm: 'a', type: 'text', text: 'old' })).toBe('')
  chats.isPushUpdate = 1
  expect(shown({ fm: 'me', type: 'text', text: 'mine' })).toBe('')
  expect(shown({ fm: 'a', type: 'map' })).toBe('')
  expect(shown({ fm: 'a', type: 'text', text: 'hi' })).toBe('Ann: hi')
  expect(shown({ fm: 'b', type: 'voice' })).toBe('b: [语音]')
  users.b!.userName = 'Bob'
  users.b!.notifyHubedView('Item', 'Update', users.b)
  // A 'card' has no text and is dropped, so the voice line stays. The new name came with the
  // record's notice, not with this line.
  expect(shown({ fm: 'b', type: 'card' })).toBe('Bob: [语音]')
  // Long enough for the 2000 ms of the banner and for its fade. After that neither sender has a
  // follower: 'a' was let go when 'b' wrote, and 'b' when the banner went.
  h.advance(2500)
  expect(dlgChat.uiBox.getDisplay()).toBe(0)
  expect(Object.values(users).map(user => user.viewHub.Item?.length)).toEqual([0, 0])
})

test('a new decal covers everything until it is taken; a refusal shows a message', async () => {
  const app = await startTestApp()
  const { h, appEnv } = app
  const { dlgNewMark } = appEnv
  const main = Object.assign(new dataViewHub(h.page), { tabDecal: 'Standard', saveLoginInfo() {} })
  let answer = 'NTError'
  Object.assign(appEnv.data, {
    main,
    editUserInfo: {
      // Replies after 100 ms, which leaves time to see `dlgWait` in the slot.
      NTSetUserInfo: (_: object, func: (msg: string) => void, obj: object) =>
        appEnv.form.setTimeout(100, () => func.call(obj, answer), obj),
    },
  })
  const take = () => {
    // Clears the message that a refused attempt has left open, so that the second attempt starts
    // with a free slot.
    appEnv.closePmt()
    dlgNewMark.show('Combo2')
    h.tick(90)
    tap(app, dlgNewMark.uiBox, 'BtnOk')
    expect(appEnv.curPmt).toBe(appEnv.dlgWait)
    h.advance(200)
    return [main.tabDecal, appEnv.curPmt?.name]
  }
  // A refusal keeps the old decal and opens `dlgInfo`. With 'Done' the new decal is stored and the
  // slot ends up empty.
  expect(take()).toEqual(['Standard', 'dlgInfo'])
  answer = 'Done'
  expect(take()).toEqual(['Combo2', undefined])
})

test('new decals wait for the end of the game and of the dialog after it, and show one after the other', async () => {
  const { h, appEnv } = await startTestApp()
  const { dlgNewMark, dlgInfo } = appEnv
  // Lets a second pass before looking, since a waiting decal does not open in the very moment the
  // way becomes free.
  const isOpen = () => {
    h.advance(1000)
    return dlgNewMark.isOpen
  }
  h.tick(20)
  const game = new TestScreen(appEnv)
  openScreen(appEnv, game, uiPadFrmIxo, { name: '' })
  // Both are asked for while the game is open, so they queue up. First the game holds them back,
  // then the message, and then 'Combo2' holds back 'PveStar3' until it is hidden.
  dlgNewMark.show('Combo2')
  dlgNewMark.show('PveStar3')
  expect(isOpen()).toBe(false)
  appEnv.inform('the result')
  game.closeUI()
  expect([isOpen(), appEnv.curPmt]).toEqual([false, dlgInfo])
  appEnv.closePmt()
  expect([isOpen(), dlgNewMark.markCodeName]).toEqual([true, 'Combo2'])
  dlgNewMark.hide()
  expect([isOpen(), dlgNewMark.markCodeName]).toEqual([true, 'PveStar3'])
  dlgNewMark.hide()
  expect(isOpen()).toBe(false)
})

test('flashes that overlap take items of their own and call back at full colour', async () => {
  const { h, appEnv } = await startTestApp()
  const { sfxFlash } = appEnv
  let calls = 0
  // Three flashes in one frame. None can reuse the item of another, so `freeHuds` is empty while
  // they run and holds three once they have ended.
  for (const _ of [1, 2, 3]) sfxFlash.show(() => calls++, appEnv, [1, 0, 0, 0.5])
  h.tick(2)
  expect([calls, sfxFlash.freeHuds.length]).toEqual([0, 0])
  h.tick(3)
  // The calls come between the second and the fifth tick, well before the flashes end, and are not
  // repeated at the end.
  expect(calls).toBe(3)
  h.tick(25)
  expect([calls, sfxFlash.freeHuds.length]).toEqual([3, 3])
})

test('the cover fills the width of the page', async () => {
  const { h, appEnv } = await startTestApp({}, dlgCover)
  // Found by name among the live states, as its module sets no field on `appEnv`.
  const cover = appEnv.liveStates.find(state => state.name === 'dlgCover') as Cover
  appEnv.showPmt(cover, {})
  // The height follows from the width: 750 * 1386 / 640 is about 1624.2.
  expect([cover.uiBox.getDisplay(), cover.uiBox.getW(), Math.round(cover.uiBox.getH())]).toEqual([
    1, 750, 1624,
  ])
  appEnv.closePmt()
  h.tick()
  expect(cover.uiBox.getDisplay()).toBe(0)
})
