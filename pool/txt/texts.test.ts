/*
 * Checks the text tables of the app, the entry page and the game in all three languages.
 * `tablesOf` runs the real installers on bare objects and reads back what they left there; the
 * three results are built once, when the module loads, and shared by the tests, which must not
 * change them. `textsIn` flattens a table into paths and texts, so that the first test can look
 * for foreign characters and empty texts. The other tests cover the fallback between tables, keys
 * known only at run time, and formatted values.
 */
import { expect, test } from 'vitest'
import { type EntryTexts, installEntry } from '../ixo/Pool/txt/entry.ts'
import { type GameTexts, installGame } from '../ixo/Pool/txt/game.ts'
import { surfaceLesson } from '../ixo/Pool/txt/lessons.ts'
import { type AppTexts, installApp } from './app.ts'
import { chs, en, formatIn, type Say, textIn, tw } from './language.ts'

interface Tables {
  app: AppTexts
  entry: EntryTexts
  game: GameTexts
}

/**
 * The fake `getProperty` answers every property with `appName`, so passing "Cue Club" makes that
 * the app's title.
 */
function tablesOf(t: Say, appName = ''): Tables {
  const page = {
    cssLib: {} as { txt: AppTexts },
    uiPoolStart: {} as { txtLib: EntryTexts },
    tqz: { System: { getProperty: () => appName } },
  }
  const ixo = { page } as unknown as { txtLib: GameTexts }
  // The app's table is installed first, as the tables of the entry page and the game fall back to
  // it.
  installApp(t)(page as never)
  installEntry(t)(page as never)
  installGame(t)(ixo as never)
  return { app: page.cssLib.txt, entry: page.uiPoolStart.txtLib, game: ixo.txtLib }
}
const [cn, english, taiwan] = [tablesOf(chs), tablesOf(en), tablesOf(tw)]

/** Stands for a number, a name and a record in a formatter. */
const sample = { toString: () => '1', def: { name: 'A', botCallName: 'B' }, rank: 1, gem: 1 }

/** Every text of a table with its path. */
function* textsIn(table: unknown, path = ''): Generator<[path: string, text: string]> {
  // `Object.entries` lists own keys only. Tables made with `over` have the app's as prototype, so
  // texts they merely inherit don't turn up a second time.
  if (typeof table === 'string') yield [path, table]
  else if (typeof table === 'function') yield [path, String(table(sample, sample, sample))]
  else for (const [key, value] of Object.entries(table as object)) yield* textsIn(value, `${path}.${key}`)
}

/** The characters that a double-byte encoding has in these rows, from this column on. */
function charactersOf(encoding: string, first: number, last: number, column: number): Set<string> {
  // Pairs each lead byte with each trail byte up to 0xfe. For the GBK call that is 72 rows of 94
  // columns, 6768 pairs. Pairs without a character do not throw, as the decoder isn't fatal; what
  // they decode to doesn't matter, since only Han characters are looked up.
  const pairs: number[] = []
  for (let row = first; row <= last; row++) for (let i = column; i < 0xff; i++) pairs.push(row, i)
  return new Set(new TextDecoder(encoding).decode(Uint8Array.from(pairs)))
}
const isHan = (c: string) => c >= '\u3400' && c <= '\u9fff'

test('each language says everything, in its own characters', () => {
  const simplified = charactersOf('gbk', 0xb0, 0xf7, 0xa1)
  const traditional = charactersOf('big5', 0xa4, 0xf9, 0x40)
  const languages: [Say, Tables, (han: string) => boolean][] = [
    [chs, cn, c => simplified.has(c)],
    [en, english, () => false],
    [tw, taiwan, c => traditional.has(c)],
  ]
  // The lesson is added by hand because it isn't part of the three tables. Path and text are kept
  // together, so a failure shows which entry is wrong.
  const strange = languages.flatMap(([t, tables, isOwn]) =>
    [...textsIn({ ...tables, lesson: surfaceLesson(t) })].filter(([, text]) =>
      [...text].some(c => isHan(c) && !isOwn(c)),
    ),
  )
  expect(strange).toEqual([])

  const silent = languages.map(([, tables]) =>
    [...textsIn(tables)].filter(([, text]) => !text).map(([path]) => path),
  )
  // With the sample in place of a gift's key, this formatter gives an empty text in each language.
  const always = ['.app.giftInfo.n个x']
  expect(silent).toEqual([always, ['.app.chat.暂无', ...always, '.game.结算激励1_1'], always])
})

test('menus and games fall back to the app, but a group of theirs hides the whole of the app’s', () => {
  expect([english.entry.确定, english.game.确定]).toEqual(['OK', 'OK'])
  expect([english.app.RankStore(3, 1200), english.entry.RankStore(3, 1200)]).toEqual(['No.3: 1,200', '1,200'])
  // `over` replaces whole groups, as it copies top-level keys only. The game's four keys are
  // therefore all that its `ARGame` has, and `准备好了` is not found.
  expect(Object.keys(cn.game.ARGame)).toHaveLength(4)
  expect(textIn(english.game.ARGame, '准备好了')).toBe('')
  expect(cn.entry.OnlineGame.无法Info3).toContain('5小时')
  expect(taiwan.entry.OnlineGame.无法Info3).toBeUndefined()
})

test('keys from records never show anything but a text', () => {
  expect(textIn(cn.app.gift, '每日礼包')).toBe('每日礼包')
  expect(formatIn(cn.app.giftInfo, 'n个x')(2, 'gem')).toBe('2个钻石。')
  // The last three keys are reached through the prototype: `textIn` rejects them because they
  // aren't strings, `formatIn` because they aren't the table's own. `x天后过期` is a real formatter,
  // so only `textIn` must give "" for it.
  for (const key of ['nothing', 'x天后过期', 'constructor', '__proto__', 'toString']) {
    expect(textIn(cn.app.gift, key)).toBe('')
    if (key !== 'x天后过期') expect(formatIn(cn.app.gift, key)('a')).toBe('')
  }
})

test('texts take their values in', () => {
  expect([tablesOf(en).app.翠柠台球, tablesOf(en, 'Cue Club').app.翠柠台球]).toEqual([
    'AR Cue Regent',
    'Cue Club',
  ])
  const { app, entry, game } = english
  const said = [
    app.time.m分钟前(1),
    app.time.d天(2),
    app.time.m分钟(0),
    app.time.夜里hm(0, '05'),
    app.tips.是否赠送钻石('Ann', 1),
    app.loginError.服务器维护(0),
    app.giftInfo.翠柠报到('gem', 2),
    entry.DPAGame.剩余时间1(2, 1),
    entry.StoryWin(0),
    game.medal.winCombo(1),
    game.当前连胜(2),
    game.当前连胜(3),
    game.ZUVOziv.关卡数(5),
    game.ZUVOziv.关卡数(5, 1),
  ]
  expect(said).toEqual([
    '1 minute ago',
    '2 days',
    '0 minute',
    '0:05',
    'Are you sure to send Ann 1 gem?',
    'Server is under maintenance.',
    'Game login: 2 gems.\n',
    'Time left: 2 days 1 hour',
    'No Win',
    '1 Win',
    '2 WINS IN A ROW!',
    'SUPERB! 3 WINS IN A ROW!',
    'Stage 5',
    'Training 5',
  ])
  expect(cn.game.ZUVOziv.时间奖励(1, 3)).toBe('进球奖励: +3秒')
  expect(cn.game.ZUVOziv.时间奖励(2, 3)).toBe('2\ue0093\ue00f')
  expect(cn.game.ZUVOziv.白球落袋(-20)).toBe('\ue008-20')
})
