import { readFileSync } from 'node:fs'
import type { HeadlessOptions } from '#host/headless.ts'
import type { Item } from '#host/hud/types.ts'
import { befriend, testPlayer, type testServer, waitInRealTime } from '#pool/data/fixture.ts'
import { scripts } from '#pool/scripts.ts'
import type { RecordArgument, Screens } from '../app/screens.ts'
import { uiPadFrmStack } from '../frames/uiPadFrmStack.ts'

/** Ticks after which a screen or dialog has come or gone. */
const SETTLE = 35

/** Starts the whole game on a server, logged in, with helpers that tap and type. */
export async function playerAtScreen(
  server: Awaited<ReturnType<typeof testServer>>,
  options: Partial<HeadlessOptions> = {},
) {
  const { h } = await testPlayer(server, { ...options, more: scripts })
  const app = () => h.page.appEnv
  const dialog = () => app().curPmt as { uiBox: Item; dlgVO?: { info?: string } } | null
  const top = () => (dialog() ?? app().getTopAppUI()!).uiBox
  /** The item at the end of a path of ids, each of which lies in the one before. */
  const item = (ids: string) => ids.split(' ').reduce((box, id) => box.requireItem(id), top())
  const settle = async () => {
    h.tick(SETTLE)
    await waitInRealTime(h, () => app().curPmt !== app().dlgWait)
    h.tick(SETTLE)
  }
  const tap = async (ids: string) => {
    const [x = 0, y = 0] = item(ids).local2Scr([20, 20])
    h.tap(x, y)
    await settle()
  }
  const online = async () => {
    h.until(() => app().uiPoolStart?.curMode)
    await waitInRealTime(h, () => app().data.main.loginOK && app().data.editUserInfo.myUserInfo?.updateTime)
  }
  await online()
  return {
    h,
    app,
    item,
    tap,
    online,
    has: (id: string) => !!top().findItemById(id),
    screen: () => app().getTopAppUI()!.constructor.name,
    async open<N extends keyof Screens>(name: N, ...vo: RecordArgument<Screens[N]>) {
      app().showUI('ui', name, uiPadFrmStack, ...vo)
      await settle()
    },
    /** Types into a field and those after it, with Enter after each text. */
    async fill(id: string, ...texts: string[]) {
      await tap(id)
      for (const text of texts) {
        h.hud.editInput(text)
        h.hud.editReturn()
        h.tick()
      }
      await settle()
    },
    /** Taps a row of the open menu. */
    async choose(index: number) {
      app().dlgMenu.btns[index]!.OnClick!(1, 0)
      await settle()
    },
    /** Returns the text of the open message, and closes it. */
    async message() {
      const text = dialog()?.dlgVO?.info
      await tap('Btn1')
      return text
    },
  }
}

export type Player = Awaited<ReturnType<typeof playerAtScreen>>

export const makeFriends = (...players: Player[]) =>
  befriend(...players.map(({ h, app }) => ({ h, data: app().data, main: app().data.main })))

/** A file for the picture picker to return. */
export const PICTURE = { w: 256, h: 256, bytes: readFileSync('public/images/avt/user5_256.jpg') }
