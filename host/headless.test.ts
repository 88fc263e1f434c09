/*
 * Drives the host without a browser and checks what pages rely on: timers and clocks, script
 * loading, storage, restarts and sound. `host` wraps an `init` function in the default entry page.
 * Game time moves only through `tick`, `advance` and `sleep`, so the results do not depend on the
 * speed of the machine. Callbacks mostly push notes into an array that is compared as a whole,
 * which also proves their order and that nothing else ran. An error that a callback leaves
 * uncaught is thrown by `tick`.
 */
import { expect, test } from 'vitest'
import { createHeadless, type HeadlessOptions } from './headless.ts'
import type { Page, Script, ScriptTable } from './types.ts'

type Run = (page: Page) => void

/** A host whose entry page runs `init`. */
function host(init: Run = () => {}, options: Partial<HeadlessOptions> & { more?: ScriptTable } = {}) {
  const entry: Script<Page> = {
    default: page => {
      page.init = () => init(page)
    },
  }
  const { more, ...rest } = options
  // `rest` comes last: a `scripts` in the options would replace this table, entry page included.
  // Further scripts therefore go into `more`.
  return createHeadless({ scripts: { qev_kestrom: async () => entry, ...more }, ...rest })
}

test('timers fire in the order in which they are due, never in the tick that set them', async () => {
  const fired: string[] = []
  const h = await host()
  const { form, tqz } = h.page
  const note = (name: string) => () => fired.push(`${name} ${h.running.clock.tick}`)
  form.setTimeout(500, note('half a second'), fired)
  form.setFrameout(30, note('30 ticks'), fired)
  form.setTimeout(0, note('at once'), fired)
  form.setFrameout(0, note('next tick'), fired)
  // A tick lasts 50/3 ms. Tick 1 comes at 16 ms, when 10 ms are over; 20 ms are over only in tick
  // 2, at 33 ms. So the frameout of tick 1 clears that timer in time.
  form.setTimeout(10, note('10 ms'), fired)
  const off = form.setTimeout(20, note('cleared'), fired)
  form.setFrameout(1, () => form.clearTimeout(off), fired)
  // The owner is marked `deadOut`, so this callback must not run: the expected list lacks "gone".
  form.setTimeout(30, note('gone'), { deadOut: 1 })
  // Clears itself within its third call, which still runs to its end, hence three entries.
  const every = tqz.setInterval(
    0,
    () => {
      if (h.running.clock.tick === 3) tqz.clearTimeout(every)
      fired.push('every tick')
    },
    fired,
  )
  h.tick(31)
  expect(fired).toEqual([
    'at once 1',
    '10 ms 1',
    'next tick 1',
    'every tick',
    'every tick',
    'every tick',
    'half a second 30',
    '30 ticks 30',
  ])
})

test('a timer that ran out during a sleep fires at the next tick, once', async () => {
  const shown: unknown[] = []
  const h = await host(page => page.addEvent('appevent', (_, on) => shown.push(on), page))
  let fired = 0
  h.page.form.setTimeout(3600_000, () => fired++, h)
  h.tick()
  // `sleep` hides the page for one tick, moves the clock by an hour and shows the page for another
  // tick. The timer is overdue by then.
  h.sleep(3600_000)
  expect([fired, shown]).toEqual([1, [false, true]])
  expect(Number(h.page.getCookie('AppEvent', 'InactiveTime'))).toBeGreaterThanOrEqual(3600_000)
})

test('a clock that is set back delays neither timers nor intervals', async () => {
  const h = await host()
  const { form, tqz } = h.page
  const before = tqz.now()
  let [fired, rounds] = [0, 0]
  form.setTimeout(2000, () => fired++, h)
  tqz.setInterval(100, () => rounds++, h)
  h.advance(1000)
  // Only the wall clock goes back. The host passes the time of its ticks separately, and timers
  // follow that: 60 + 2 + 60 ticks are 2033 ms, enough for the timeout of 2000 ms and for 20
  // rounds of 100 ms.
  h.sleep(-3600_000)
  expect(tqz.now()).toBeLessThan(before)
  h.advance(1000)
  expect([fired, rounds]).toEqual([1, 20])
})

test('an error in a callback stops neither the tick nor the others', async () => {
  const h = await host()
  let ran = 0
  h.page.form.setTimeout(
    0,
    () => {
      throw new Error('broken timer')
    },
    h,
  )
  h.page.form.setTimeout(0, () => ran++, h)
  // `tick` throws only once the tick is complete, so the second timer has run by now.
  expect(() => h.tick()).toThrow('broken timer')
  expect(ran).toBe(1)
  expect(h.page.getCookie('CrashLog', 'CrashLog')).toContain('broken timer')
  // Throwing emptied the list of errors, so this tick must not throw the old one again.
  h.tick()
})

interface Mode {
  parts: string[]
}
const part = (name: string) => async (): Promise<Script<Mode>> => ({
  default: mode => void mode.parts.push(name),
})

test('scripts run afresh on their owner, imports first, and report once in a later tick', async () => {
  const more: ScriptTable = {
    'game/a': part('a'),
    'game/b': part('b'),
    'game/mode': async (): Promise<Script<Mode>> => ({
      imports: () => ['game/a', mode => mode.parts.push('own'), 'pool://game/b.js'],
      default: mode => mode.parts.push('mode'),
    }),
    'game/broken': async () => ({
      default: () => {
        throw new Error('no rack')
      },
    }),
    'game/half': async () => ({ imports: () => ['game/none'] }),
    'game/round': async () => ({ imports: () => ['game/round'] }),
  }
  const h = await host(undefined, { more })
  const reports: unknown[] = []
  const load = (path: string, owner: Mode) =>
    h.page.execFileCode(path, (error, stub) => reports.push([stub.address, error, owner.parts]), h, owner)
  // Both addresses lead to the same script. Each call has its own owner, and each owner must get
  // all four parts: a module that ran only once would leave the second list empty.
  load('pool/game/mode.jml', { parts: [] })
  load('game/mode', { parts: [] })
  for (const name of ['none', 'broken', 'half', 'round']) load(`game/${name}`, { parts: [] })
  // Even a missing script is not reported within the call that asks for it.
  expect(reports).toEqual([])
  h.tick(3)
  const parts = ['a', 'own', 'b', 'mode']
  expect(reports).toEqual([
    ['pool/game/mode.jml', null, parts],
    ['game/mode', null, parts],
    ['game/none', 'there is no script "game/none"', []],
    ['game/broken', 'no rack', []],
    ['game/half', 'there is no script "game/none"', []],
    ['game/round', '"game/round" imports itself', []],
  ])
  // Plain objects inherit `constructor`, so a lookup that is not limited to own keys would take it
  // for a script.
  expect([h.page.hasCode('game/a.js'), h.page.hasCode('game/none'), h.page.hasCode('constructor')]).toEqual([
    true,
    false,
    false,
  ])
})

test('records are copies, lists close their gaps, and all of it survives a restart', async () => {
  const h = await host()
  const { TQZBufDB, TQZBufDBBufObj } = h.tqz
  const db = new TQZBufDB()
  db.openDB('AD7/bdys')
  const buf = new TQZBufDBBufObj()
  const record = { id: '7', names: ['\ue001甲'] }
  buf.packJSON(record)
  buf.packStr('end')
  db.objUpdateBuf('sys', buf)
  // Changes the record after it was packed. The stored copy must not follow.
  record.names.push('later')
  for (const id of ['1', '2', '3']) {
    buf.reset()
    buf.packStr(id)
    db.listAppendBufTaged('List_Like', buf, id, 1)
  }
  // One of three entries goes, and "3" moves from index 2 to index 1.
  db.listRemoveBuf('List_Like', 1, 1, 1)
  h.page.setCookie('QEV', 'CurOfflineType', 'Snk', 0)
  h.page.setCookie('QEV', 'gone', 'x', 0)
  h.page.setCookie('QEV', 'gone', '', 0)
  // Broken JSON, written past the database. Reading it must give 1, like a key that does not
  // exist, and must not throw.
  h.storage.write('records', 'AD7/bdys', 'damaged', '[{')

  // The same checks run twice: on the open page, then after a restart. They take the classes from
  // `h.tqz` again, because a restart makes a new page.
  for (const again of [() => {}, () => h.restart()]) {
    again()
    const other = new h.tqz.TQZBufDB()
    other.openDB('AD7/bdys')
    const read = new h.tqz.TQZBufDBBufObj()
    expect(other.objGetBuf('sys', read)).toBe(0)
    expect([read.readJSON(), read.readStr()]).toEqual([{ id: '7', names: ['\ue001甲'] }, 'end'])
    expect([other.objGetBuf('damaged', read), other.objGetBuf('none', read)]).toEqual([1, 1])
    expect(other.listGetLen('List_Like')).toBe(2)
    expect([other.listGetBuf('List_Like', 1, read), read.readStr()]).toEqual([0, '3'])
    expect(h.tqz.TQZBufDB.getLiveDB('AD7/bdys')).not.toBeNull()
    expect(h.page.getCookie('QEV', 'CurOfflineType') + h.page.getCookie('QEV', 'gone')).toBe('Snk')
  }
})

test('a script brings the dictionary that it needs', async () => {
  // It is enough that the script is in the table; nothing executes it. Each host has its own
  // `Spelling`, so the first one stays without the dictionary.
  const more: ScriptTable = { names: async () => ({ needs: ['spelling'] }) }
  const spelt = async (options = {}) =>
    (await host(undefined, options)).tqz.System.getSpellString('长城Zoe 12')
  expect([await spelt(), await spelt({ more })]).toEqual(['长城Zoe 12', 'changchengZoe 12'])
})

test('a restart ends the old page before the new one begins', async () => {
  const told: string[] = []
  const h = await host(page => {
    told.push(`start ${page.getCookie('QEV', 'RandomVersion')}`)
    page.form.getLayer('base').addHud({ id: 'FreeTrigger', OnFree: () => told.push('free') })
    page.form.setTimeout(0, () => told.push('timer'), page)
    page.form.setTimeout(
      0,
      () => {
        // The switch waits for the next tick. This function still ends normally, but the timer
        // after it no longer fires. Tick 2 closes the old page, which calls `OnFree`, and then
        // starts the new one.
        page.tqz.App.switchApp('pool://qev_kestrom')
        told.push('end of the function')
      },
      page,
    )
    page.form.setTimeout(0, () => told.push('never'), page)
  })
  const old = h.page
  h.tick(2)
  expect(told).toEqual(['start 1', 'timer', 'end of the function', 'free', 'start 1'])
  expect(h.page).not.toBe(old)
})

test('what ends in the tick of a restart calls back no more', async () => {
  const ends: number[] = []
  const h = await host(page => {
    for (const i of [0, 1]) {
      const move = page.form
        .getLayer('base')
        .addHud({ anis: [{ type: 'std' }] })
        .getAni(0)!
      move.OnAniDone = () => {
        ends.push(i)
        page.tqz.App.switchApp('pool://qev_kestrom')
      }
      move.startAniEx([1, 1], 1, 1, 5)
    }
  })
  // Both moves end in the same tick, and the first asks for the restart. The new page starts both
  // afresh, but 7 ticks are too few for these to end.
  h.tick(7)
  expect(ends).toEqual([0])
})

test('a track is played, and fetched, only when it can be heard', async () => {
  const h = await host()
  const { Audio } = h.tqz
  const tracks = () => h.sounds.map(({ address, volume }) => [address, volume])
  Audio.playMusic({ src: 'a', loop: 1 })
  Audio.playMusic({ src: 'b', loop: 1 })
  expect(tracks()).toEqual([])
  h.running.sounds.suspendMusic(true)
  Audio.setMusicVolume(50)
  expect(tracks()).toEqual([])
  h.running.sounds.suspendMusic(false)
  Audio.setMusicVolume(100)
  // "a" was replaced before it could be heard, so it never appears. The volume 100 is listed as
  // 256.
  expect(tracks()).toEqual([['b', 256]])
})

test('an import that fails is reported, and the page starts', async () => {
  const told: unknown[] = []
  const entry: Script<Page> = {
    imports: () => [
      'txt/none',
      page => {
        // Set by the import after the failing one and still called: the report waits for this
        // import, but comes before `init`.
        page.OnPageLoadError = (...args) => told.push(args)
      },
    ],
    default: page => {
      page.init = () => told.push('init')
    },
  }
  const h = await createHeadless({ scripts: { qev_kestrom: async () => entry } })
  expect(told).toEqual([['txt/none', 'there is no script "txt/none"'], 'init'])
  // The failure is also logged as an error, which the first tick throws.
  expect(() => h.tick()).toThrow('txt/none')
})
