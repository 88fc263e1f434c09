/*
 * Runs the app headless with small scripts that work, throw or do not exist, and checks how
 * loading them ends. Game modules go through a queue and get a new record for each load, while the
 * code of screens is shared by requests that overlap. The later tests take the same paths through
 * `openGame` and `showUI`, where a failure has to end in a message and leave the stack as it was.
 */
import { expect, test } from 'vitest'
import type { Page, ScriptTable } from '#host/types.ts'
import { dataObject } from '../../data/dataObject.ts'
import { mode } from '../../ixo/Pool/game/modes.ts'
import { uiPadFrmIxo } from '../frames/uiPadFrmIxo.ts'
import { uiPadFrmStack } from '../frames/uiPadFrmStack.ts'
import type { AppEnv } from './app_env.ts'
import { dialog, openScreen, startTestApp, TestScreen } from './fixture.ts'
import type { IxoRecord } from './modules.ts'

/**
 * These entries exist for the type check alone and register no script. `Missing` has a record type
 * but no script anywhere, so asking for it compiles and then fails while loading.
 */
declare module './screens.ts' {
  interface Screens {
    Broken: NoRecord
    Missing: { name: string }
    TestScreen: { name: string }
  }
}
declare module './games.ts' {
  interface Modes {
    Game: object
  }
}

const scripts: ScriptTable = {
  'ixo/Pool/game/Good': async () => ({
    default: (ixo: IxoRecord & { told: string[] }) => {
      ixo.told = []
      ixo.init = () => ixo.told.push('init')
      ixo.free = () => ixo.told.push('free')
    },
  }),
  'ixo/Pool/game/Bad': async () => ({
    default: () => {
      throw new Error('broken')
    },
  }),
  'ixo/Pool/game/BadInit': async () => ({
    default: (ixo: IxoRecord) => {
      // The entry file itself runs without error here, so the failure comes later, when the loader
      // calls `init` and turns what it throws into the `error` of the callback.
      ixo.init = () => {
        throw new Error('broken')
      }
    },
  }),
  'ui/dlc/TestScreen': async () => ({ default: (page: Page) => Object.assign(page, { TestScreen }) }),
}

test('modules load in turn, each afresh, and every load reports once', async () => {
  const { h, appEnv } = await startTestApp(scripts)
  const done: [string, string | null, IxoRecord & { told?: string[] }][] = []
  const load = (entry: string, owner: object = {}) =>
    appEnv.loadIxo('Pool', (ixo, error) => done.push([entry, error, ixo]), owner, entry)
  for (const entry of ['Good', 'Bad', 'Missing', 'BadInit', 'Good']) load(entry)
  // This owner counts as gone, so its module is loaded and dropped again without a callback. That
  // is why six loads give five reports.
  load('Good', { deadOut: 1 })
  h.until(() => done.length === 5, 1000)
  // The extra ticks give the sixth load time to finish; a callback from it would make the list
  // below too long.
  h.tick(10)
  expect(done.map(([entry, error]) => [entry, !error])).toEqual([
    ['Good', true],
    ['Bad', false],
    ['Missing', false],
    ['BadInit', false],
    ['Good', true],
  ])
  const [first, last] = [done[0]![2], done[4]![2]]
  expect(first).not.toBe(last)
  appEnv.unloadIxo(first)
  // A second unload of the same record must do nothing: `free` appears once in `told`, and the
  // other load of `Good` keeps running untouched.
  appEnv.unloadIxo(first)
  expect([first.told, first.deadOut, last.told]).toEqual([['init', 'free'], 1, ['init']])
})

test('code of screens: requests join a running load, later ones run it again', async () => {
  let runs = 0
  const code = { default: () => runs++ }
  const { h, appEnv } = await startTestApp({ 'ui/dlc/code': async () => code })
  const told: number[] = []
  const load = (n: number) => appEnv.loadCodeLib('ui', 'code', () => told.push(n), {})
  load(1)
  // The first request is still waiting for the script, so this one is added to its loaders and
  // both are called after a single run.
  load(2)
  h.tick(3)
  expect([told, runs]).toEqual([[1, 2], 1])
  // The entry is still known but has no loaders left, so the script runs a second time.
  load(3)
  h.tick(3)
  expect([told, runs]).toEqual([[1, 2, 3], 2])
  const entry = appEnv.getCodeEnv('ui/dlc/code')!
  appEnv.useCodeEnv(entry)
  appEnv.useCodeEnv(entry)
  // Two uses need two frees. The first returns 0, and the second returns 1 and removes the entry,
  // so the lookup below finds nothing.
  expect([appEnv.freeCodeEnv(entry), appEnv.freeCodeEnv(entry)]).toEqual([0, 1])
  expect(appEnv.getCodeEnv('ui/dlc/code')).toBeNull()
})

test('a game or screen that breaks while it is built ends in a message too', async () => {
  class Broken {
    constructor() {
      throw new Error('broken')
    }
  }
  const { h, appEnv } = await startTestApp({
    'ixo/Pool/game/Game': async () => ({
      default: (ixo: object) => Object.assign(ixo, { uiGameUIClass: Broken }),
    }),
    'ui/dlc/Broken': async () => ({ default: (page: Page) => Object.assign(page, { Broken }) }),
  })
  h.tick(20)
  for (const open of [
    () => appEnv.openGame('Game', {}),
    () => appEnv.showUI('ui', 'Broken', uiPadFrmStack),
  ]) {
    open()
    // The error from the constructor still comes out of the tick, so it is not swallowed. By then
    // the busy dialog has given way to the message, and the dock is the one frame left.
    expect(() => h.tick(5)).toThrow('broken')
    expect([appEnv.curPmt, appEnv.stack.frames.length]).toEqual([appEnv.dlgInfo, 1])
    appEnv.closePmt()
  }
})

test('a screen opens within 100 ms of the tap, once for two taps; one that fails leaves the next tap working', async () => {
  const info = dialog('dlgInfo')
  const { h, appEnv } = await startTestApp(scripts, page => {
    Object.assign(page.appEnv, { dlgInfo: info })
  })
  h.tick(20)
  const dock = appEnv.getTopAppUI()!
  // The key reads this variable at the moment of the click, so the same key first asks for a
  // screen that fails and then for one that works.
  let next: 'Missing' | 'TestScreen' = 'Missing'
  dock.uiBox.appendNewChild({
    type: 'key',
    pos: [300, 600],
    w: 100,
    h: 100,
    OnClick: msg => msg === 1 && appEnv.showUI('ui', next, uiPadFrmStack, { name: 'x' }),
  })
  h.tap(350, 650)
  h.tick(3)
  expect([info.told.at(-1), appEnv.stack.frames.length]).toEqual(['dlgInfo enter after undefined', 1])
  appEnv.closePmt()

  next = 'TestScreen'
  const start = h.tqz.now()
  h.tap(350, 650)
  // The second tap comes before the screen is up. If it opened a screen of its own, the stack
  // would end with three frames instead of the dock and one screen.
  h.tap(350, 650)
  h.until(() => appEnv.getTopAppUI() !== dock, 100)
  expect(h.tqz.now() - start).toBeLessThan(100)
  h.tick(20)
  expect(appEnv.stack.frames).toHaveLength(2)
})

test('a newer version of the game is loaded when code is missing, but never during a game', async () => {
  const { h, appEnv } = await startTestApp()
  // Keeps hold of the first page, because a reload puts another one into `h.page`.
  const { page } = h
  page.isOutdated = () => true
  h.tick(20)
  const game = new TestScreen(appEnv)
  // The frame class is what makes this plain test screen count as a running game.
  openScreen(appEnv, game, uiPadFrmIxo, { name: '' })
  h.tick(20)
  appEnv.tellLoadError()
  h.tick()
  expect([h.page, appEnv.curPmt]).toEqual([page, appEnv.dlgInfo])
  appEnv.closePmt()
  game.closeUI()
  // The game's frame needs time to leave the stack; after that, the same load error replaces the
  // page instead of showing the message.
  h.tick(60)
  appEnv.tellLoadError()
  h.tick()
  expect(h.page === page).toBe(false)
})

/** Never runs: `npm run check` fails when the compiler accepts one of these mistakes. */
export function misspelt(appEnv: AppEnv) {
  // @ts-expect-error the name of a screen
  appEnv.showUI('ui', 'uiSett', uiPadFrmStack)
  // @ts-expect-error a field of its record
  appEnv.showUI('ui', 'TestScreen', uiPadFrmStack, { name: 'x', nmae: 'x' })
  // @ts-expect-error the record is required
  appEnv.showUI('ui', 'TestScreen', uiPadFrmStack)
  // @ts-expect-error the name of a mode
  appEnv.openGame('8Ball_Ofline', {})
  // @ts-expect-error a field of its record
  appEnv.openGame('8Ball_Offline', { gameID: '1' })
  // @ts-expect-error a script of a mode
  mode({ env: 'game_env', logic: 'lgc_8ball', screen: 'uiPoolGame', parts: ['stAimm'] })
  // @ts-expect-error the name of a data object
  dataObject('users', { after: ['mian'], create: data => data.users })
}
