import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ChatEntry, Rule } from '#protocol/records.ts'
import { md5 } from '../secrets.ts'
import { Store } from './index.ts'
import { CHAT, ChatLogs } from './lines.ts'
import { migrations } from './schema.ts'
import { Sql } from './sql.ts'

let folder: string
let path: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'store-'))
  path = join(folder, 'game.db')
})
afterEach(() => rmSync(folder, { recursive: true }))

test('a file of an older build gets the migrations that it lacks, each once, and keeps its rows', () => {
  const open = (more: string[]) => {
    const sql = new Sql(path)
    try {
      sql.migrate([...migrations, ...more])
      return sql.all<{ name: string }>('SELECT * FROM bulletin').map(({ name }) => name)
    } finally {
      sql.close()
    }
  }
  const store = new Store(path, () => 1)
  store.write(() => store.bulletins.add({ id: 'a', title: 'A', pic: '', url: '', time: 1 }))
  store.close()

  const named = "ALTER TABLE bulletin ADD COLUMN name TEXT NOT NULL DEFAULT 'old'"
  expect(open([named])).toEqual(['old'])
  expect(open([named])).toEqual(['old'])
  expect(() => open([named, 'DELETE FROM bulletin', 'no query'])).toThrow('syntax')
  expect(open([named])).toEqual(['old'])
  const known = migrations.length
  expect(() => new Store(path, () => 1)).toThrow(new RegExp(`version ${known + 1}, .* up to ${known}`))
})

test.each(['', ';CREATE INDEX relBlocked ON rel (other, user)'])(
  'files get the index of blocked players, whether or not their build had it: %s',
  more => {
    const sql = new Sql(path)
    sql.migrate([...migrations.slice(0, 9), migrations[9] + more])
    sql.migrate(migrations)
    expect(sql.all("SELECT name FROM sqlite_master WHERE name = 'relBlocked'")).toHaveLength(1)
    sql.close()
  },
)

test('migrations that files may have had already are never changed', () => {
  expect(md5(migrations.slice(0, 12).join())).toBe('69463cb90f09f9a4d516bb78e7eba048')
})

test('of exact positions in an older file only the fields of the map are kept', () => {
  const older = new Store(path, () => 1)
  older.write(() => {
    older.users.add('1', { lat: 50.0249, lon: -179.9999 })
    older.sql.run(`UPDATE user SET places = '[{"at":[50.0249,10]}]'`)
  })
  older.sql.get('PRAGMA user_version = 12')
  older.close()
  const { sql } = new Store(path, () => 1)
  expect(sql.get('SELECT lat, lon, places FROM user')).toMatchObject({ lat: 50, lon: 180, places: '[]' })
  sql.close()
})

test('two servers cannot use one file', () => {
  const store = new Store(path, () => 1)
  expect(() => new Store(path, () => 1)).toThrow('another server')
  store.close()
  new Store(path, () => 1).close()
})

test('who fills a chat log drives only his own lines out of it', () => {
  const store = new Store(':memory:', () => 1)
  const say = (fm: string, to: string, text: string) =>
    store.write(() => store.lines.add('1', CHAT, { time: store.uniqueTime(), fm, to, type: 'text', text }))
  for (let i = 0; i < 20; i++) {
    say('2', '1', `line ${i}`)
    say('1', '2', `answer ${i}`)
  }
  for (const enemy of ['3', '4']) {
    for (let i = 0; i < 2500; i++) say(enemy, '1', 'x')
    expect(store.lines.after('1', CHAT, 0).length).toBeLessThanOrEqual(2000)
    for (let i = 0; i < 200; i++) say(enemy, '1', '"'.repeat(2000))
  }
  const log = store.lines.after('1', CHAT, 0)
  expect(log.filter(({ fm, to }) => fm === '2' || to === '2')).toHaveLength(40)
  expect(JSON.stringify(log).length).toBeLessThan(600_000)
})

test('a line to a group counts two of the full logs to which it is written, and each in its turn', () => {
  const store = new Store(':memory:', () => 1)
  const counted = vi.spyOn(store.sql, 'run')
  const members = Array.from({ length: 40 }, (_, i) => `${i}`)
  const say = () =>
    store.write(() => {
      const entry = {
        time: store.uniqueTime(),
        fm: '1',
        to: members,
        type: 'text',
        text: 'x'.repeat(2000),
      }
      for (const member of members) store.lines.add(member, CHAT, entry as ChatEntry)
    })
  const counts = Array.from({ length: 500 }, () => {
    counted.mockClear()
    say()
    return counted.mock.calls.filter(([query]) => query.includes('DELETE FROM line')).length
  })
  expect(Math.max(...counts)).toBeLessThan(3)
  // 512 KB are kept, and what came since the log was counted.
  for (const member of members) expect(store.lines.after(member, CHAT, 0).length).toBeLessThan(350)
})

test('a log is cut in the end, also when each message that should have cut it is refused', () => {
  const store = new Store(':memory:', () => 1)
  const changed = vi.spyOn(store.sql, 'run')
  const say = () => {
    const text = 'x'.repeat(2000)
    store.lines.add('1', CHAT, { time: store.uniqueTime(), fm: '2', to: '1', type: 'text', text })
    if (changed.mock.calls.some(([query]) => query.includes('DELETE'))) throw new Error('refused')
  }
  let refused = 0
  for (let i = 0; i < 600; i++) {
    changed.mockClear()
    try {
      store.write(say)
    } catch {
      refused++
    }
  }
  expect(refused).toBeGreaterThan(100)
  expect(JSON.stringify(store.lines.after('1', CHAT, 0)).length).toBeLessThan(600_000)
})

test('a chat log has an end also when the server forgets how long it is', () => {
  const store = new Store(':memory:', () => 1)
  let random = 0
  const evenly = vi.spyOn(Math, 'random').mockImplementation(() => {
    random = (random + 0.618) % 1
    return random
  })
  for (let start = 0; start < 40; start++) {
    const lines = new ChatLogs(store.sql)
    const say = () =>
      lines.add('1', CHAT, { time: store.uniqueTime(), fm: '2', to: '1', type: 'text', text: 'hi' })
    for (let i = 0; i < 200; i++) store.write(say)
  }
  evenly.mockRestore()
  expect(store.sql.get<{ lines: number }>('SELECT count(*) AS lines FROM line')!.lines).toBeLessThan(4000)
})

test('players who store much are not all kept in memory', () => {
  const store = new Store(':memory:', () => 1)
  const marks = ['x'.repeat(100_000)]
  for (let i = 0; i < 150; i++) store.write(() => store.users.add(String(i), { guestKey: String(i), marks }))
  const read = vi.spyOn(store.sql, 'get')
  store.users.get('149')
  expect(read).not.toHaveBeenCalled()
  expect(store.users.get('0')?.marks).toEqual(marks)
  expect(read).toHaveBeenCalled()
})

test('the newest notes of many friends are found without reading the others', () => {
  const store = new Store(':memory:', () => 1)
  const authors = Array.from({ length: 100 }, (_, i) => String(i))
  store.write(() => {
    for (let time = 1; time <= 2000; time++) {
      const userId = authors[Math.floor((time - 1) / 20)]
      store.notes.add({ _id: String(time), type: 'note', userId, time, text: '' })
    }
  })
  const read = vi.spyOn(store.sql, 'all')
  expect(store.notes.feed(authors, 1996, 4).map(({ time }) => time)).toEqual([1995, 1994, 1993, 1992])
  expect(read.mock.calls.length).toBeLessThan(10)
})

test('a note with more likes than anybody counts is read as fast as others', () => {
  const store = new Store(':memory:', () => 1)
  store.write(() => {
    store.notes.add({ _id: 'n', type: 'note', userId: '1', time: 1, text: '', pic: ['a', 'b'] })
    for (let i = 0; i < 10_050; i++) store.notes.laud('n', String(i), i)
  })
  expect(store.notes.get('n')?.laudnum).toBe(10_000)
  expect(store.notes.lauds('n')).toHaveLength(10_000)
})

test('moves that are made for it take hardly longer to pack than others', () => {
  const store = new Store(':memory:', () => 1)
  const took = (digits: string) => {
    const number = () =>
      Array.from({ length: 16 }, () => digits[(Math.random() * digits.length) | 0]).join('')
    const moves = Array.from({ length: 28_000 }, number).join()
    // On a busy machine many take longer.
    const times = Array.from({ length: 20 }, () => {
      const began = performance.now()
      store.write(() => store.matches.endRound('m', 0, moves, 1))
      return performance.now() - began
    })
    return Math.min(...times)
  }
  expect(took('0123')).toBeLessThan(5 * took('0123456789'))
})

test('the balls of a match are not read when its states have no honest length', () => {
  const store = new Store(':memory:', () => 1)
  const balls = (padding: string) => JSON.stringify({ balls: [{ idx: 9, padding }] })
  const read = () => store.matches.ballsByRound('m')
  store.write(() => store.matches.addRound('m', 0, '1', balls('')))
  expect(read()).toEqual([{ user: '1', balls: new Set([9]) }])
  for (let i = 1; i < 50; i++)
    store.write(() => store.matches.addRound('m', i, '1', balls('x'.repeat(60_000))))
  expect(read()).toEqual([])
})

test('a player is deleted in small pieces, with all that is his', () => {
  const store = new Store(':memory:', () => 1)
  const ids = Array.from({ length: 300 }, (_, i) => `${i}`)
  store.write(() => {
    for (const id of ids) store.users.add(id, {})
    store.notes.add({ _id: 'own', type: 'note', userId: '0', text: '', time: 1 })
    store.notes.add({ _id: 'other', type: 'note', userId: '1', text: '', time: 1 })
    for (const id of ids) {
      store.notes.addComment('own', { id: `a${id}`, userId: id, text: '', time: 1 })
      store.notes.addComment('other', { id: `b${id}`, userId: '0', text: '', time: 1 })
      if (id !== '0') store.relations.setLike(id, '0', 1)
    }
  })
  const changed = vi.spyOn(store.sql, 'run')
  let pieces = 0
  while (store.write(() => store.deleteSomeOfUser('0')) > 0) pieces++
  expect(pieces).toBeGreaterThan(10)
  expect(Math.max(...changed.mock.results.map(({ value }) => value))).toBe(100)
  const left = ['a0', 'b0'].map((id, i) => store.notes.comment(['own', 'other'][i], id))
  expect([store.users.get('0'), store.relations.fanCount('0'), ...left]).toEqual([
    undefined,
    0,
    undefined,
    undefined,
  ])
})

test('only those contest games are looked through that are due', () => {
  const store = new Store(':memory:', () => 1)
  const { matches } = store
  const rule = { mode: 'Dpa', aimAid: 2, uiIXO: 'Pool' } as Rule
  const played = {
    round: 0,
    lastAck: -1,
    master: { uses: [0], rounds: [0] },
    sizes: [0, 0],
    winner: '',
    endTime: 0,
  }
  const plain = {
    bot: 0,
    dizzy: 0,
    ar: 0,
    chip: 0,
    beatableFrom: 0,
    golden: 0,
    cheated: 0,
    tag: 'D',
  } as const
  store.write(() => {
    for (let i = 1; i <= 500; i++) {
      const struck = i % 2 === 0 ? 1 : 0
      matches.add({
        ...played,
        ...plain,
        id: `${i}`,
        kind: 'contest',
        users: ['1'],
        curUser: '1',
        rule,
        time: i,
        struck,
      })
    }
  })
  const due = [...matches.stale('contest', 1, 450)]
  expect(due.map(({ time }) => time)).toEqual(Array.from({ length: 225 }, (_, i) => 2 * i + 2))
})

test('a transaction that fails forgets the players whom it has changed, and reads no others anew', () => {
  const store = new Store(':memory:', () => 1)
  store.write(() => ['1', '2'].map(id => store.users.add(id, {})))
  const fail = () => {
    store.users.change('1', { chip: 5 })
    throw new Error('refused')
  }
  expect(() => store.write(fail)).toThrow('refused')
  const read = vi.spyOn(store.sql, 'get')
  expect(['1', '2'].map(id => store.users.get(id)?.chip)).toEqual([1000, 1000])
  expect(read).toHaveBeenCalledTimes(1)
})
