/*
 * Tests the store against real SQLite databases: files in a temporary folder where reopening or
 * locking matters, `:memory:` elsewhere. The tests change data inside of `write`, mostly through
 * the store's own parts, and check what can be read afterwards. The clock is passed in as a
 * function, so times are under the tests' control. Each test gets a new folder, which is removed
 * after it.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { ChatEntry, Rule } from '#protocol/records.ts'
import { md5 } from '../secrets.ts'
import { MINUTE } from '../time.ts'
import { Store } from './index.ts'
import { CHAT } from './lines.ts'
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
  // Only the extra migration creates the column `name`, so the returned list shows both that it
  // ran and that the row survived.
  const open = (more: string[]) => {
    const sql = new Sql(path)
    try {
      sql.migrate([...migrations, ...more])
      return sql.all<{ name: string }>('SELECT * FROM bulletin').map(({ name }) => name)
    } finally {
      // Also closes after a failed migration, since the file is locked exclusively and the next
      // `open` needs it.
      sql.close()
    }
  }
  const store = new Store(path, () => 1)
  store.write(() => store.bulletins.add({ id: 'a', title: 'A', pic: '', url: '', time: 1 }))
  store.close()

  const named = "ALTER TABLE bulletin ADD COLUMN name TEXT NOT NULL DEFAULT 'old'"
  expect(open([named])).toEqual(['old'])
  // A second run of the same ALTER TABLE would fail on the duplicate column.
  expect(open([named])).toEqual(['old'])
  // The DELETE succeeds before the last text fails to parse. That the row is still there
  // afterwards shows that all pending migrations are rolled back together.
  expect(() => open([named, 'DELETE FROM bulletin', 'no query'])).toThrow('syntax')
  expect(open([named])).toEqual(['old'])
  const known = migrations.length
  // The file is now one version ahead of `migrations`, which `migrate` refuses.
  expect(() => new Store(path, () => 1)).toThrow(new RegExp(`version ${known + 1}, .* up to ${known}`))
})

test.each(['', ';CREATE INDEX relBlocked ON rel (other, user)'])(
  'files get the index of blocked players, whether or not their build had it: %s',
  more => {
    const sql = new Sql(path)
    // Stops at version 10, so the next call starts with `migrations[10]`, which creates the index.
    // Its IF NOT EXISTS lets it pass where the index is there already.
    sql.migrate([...migrations.slice(0, 9), migrations[9] + more])
    sql.migrate(migrations)
    expect(sql.all("SELECT name FROM sqlite_master WHERE name = 'relBlocked'")).toHaveLength(1)
    sql.close()
  },
)

test('migrations that files may have had already are never changed', () => {
  // Any edit to the first twelve texts changes the hash. Migrations appended after them do not.
  expect(md5(migrations.slice(0, 12).join())).toBe('69463cb90f09f9a4d516bb78e7eba048')
})

test('of exact positions in an older file only the fields of the map are kept', () => {
  const older = new Store(path, () => 1)
  older.write(() => {
    older.users.add('1', { lat: 50.0249, lon: -179.9999 })
    older.sql.run(`UPDATE user SET places = '[{"at":[50.0249,10]}]'`)
  })
  // Sets the version back to 12, so that reopening runs only `migrations[12]`, the one that rounds
  // positions. `get` is used because it works outside of `write`.
  older.sql.get('PRAGMA user_version = 12')
  older.close()
  const { sql } = new Store(path, () => 1)
  // 50.0249 * 20 rounds to 1000, which gives 50. -179.9999 rounds to -180, which the migration
  // turns into 180, so that the same meridian has one value.
  expect(sql.get('SELECT lat, lon, places FROM user')).toMatchObject({ lat: 50, lon: 180, places: '[]' })
  sql.close()
})

test('two servers cannot use one file', () => {
  const store = new Store(path, () => 1)
  // The first connection holds the exclusive lock, so the second gets SQLITE_BUSY, which `Sql`
  // reports with these words. After `close` the file opens again.
  expect(() => new Store(path, () => 1)).toThrow('another server')
  store.close()
  new Store(path, () => 1).close()
})

test('after a loss of data, newcomers get ids that nobody has had', () => {
  const start = Date.UTC(2026, 11, 28)
  // Each call starts with an empty database, as after a loss of data. Nothing but the later clock
  // sets the second store apart from the first.
  const newIds = (now: number) => {
    const store = new Store(':memory:', () => now)
    return store.write(() => [store.nextUserId(), store.nextUserId()].map(Number))
  }
  const [first, second] = newIds(start)
  expect(second).toBeGreaterThan(first)
  expect(newIds(start + MINUTE)[0]).toBeGreaterThan(second)
})

test('who fills a chat log drives only his own lines out of it', () => {
  const store = new Store(':memory:', () => 1)
  // Both directions go into the log of player 1. The clock stands still at 1, so `uniqueTime` has
  // to supply the distinct times that the key of `line` needs.
  const say = (fm: string, to: string, text: string) =>
    store.write(() => store.lines.add('1', CHAT, { time: store.uniqueTime(), fm, to, type: 'text', text }))
  const cleanUp = () => {
    for (const [owner, log] of store.lines.takeGrown()) store.write(() => store.lines.shorten(owner, log))
  }
  const readAll = () => {
    const log: ChatEntry[] = []
    // Continues after the last entry read, until a call returns nothing, so the log may come in
    // pieces.
    const next = () => store.lines.after('1', CHAT, log.at(-1)?.time ?? 0)
    for (let some = next(); some.length > 0; some = next()) log.push(...some)
    return log
  }
  for (let i = 0; i < 20; i++) {
    say('2', '1', `line ${i}`)
    say('1', '2', `answer ${i}`)
  }
  // Each enemy first exceeds the number of lines, then the size. A quote takes two characters in
  // JSON, so 300 texts of 2000 quotes make about 1,200,000 characters, twice what is allowed
  // below.
  for (const enemy of ['3', '4']) {
    for (let i = 0; i < 2500; i++) say(enemy, '1', 'x')
    cleanUp()
    expect(readAll()).toHaveLength(2000)
    for (let i = 0; i < 300; i++) say(enemy, '1', '"'.repeat(2000))
  }
  cleanUp()
  const log = readAll()
  // All 20 lines and 20 answers of the talk with player 2 are left, though they are the oldest in
  // the log.
  expect(log.filter(({ fm, to }) => fm === '2' || to === '2')).toHaveLength(40)
  expect(JSON.stringify(log).length).toBeLessThan(600_000)
})

test('a note with more likes than anybody counts is read as fast as others', () => {
  const store = new Store(':memory:', () => 1)
  store.write(() => {
    store.notes.add({ _id: 'n', type: 'note', userId: '1', time: 1, text: '', pic: ['a', 'b'] })
    // The likes come from 10,050 different players, 50 more than the count and the list go up to.
    for (let i = 0; i < 10_050; i++) store.notes.laud('n', String(i), i)
  })
  expect(store.notes.get('n')?.laudnum).toBe(10_000)
  expect(store.notes.lauds('n')).toHaveLength(10_000)
})

test('a player is deleted with all that is his', () => {
  const store = new Store(':memory:', () => 1)
  store.write(() => {
    for (const id of ['0', '1']) store.users.add(id, {})
    for (const [_id, userId] of [
      ['own', '0'],
      ['other', '1'],
    ]) {
      store.notes.add({ _id, type: 'note', userId, text: '', time: 1 })
      // Both players comment on both notes, which makes four comments. Only player 1's comment on
      // his own note has nothing to do with player 0.
      for (const id of ['0', '1'])
        store.notes.addComment(_id, { id: `${_id} ${id}`, userId: id, text: '', time: 1 })
    }
    store.relations.setLike('1', '0', 1)
  })
  store.write(() => store.deleteUser('0'))
  expect([store.users.get('0'), store.notes.get('own'), store.relations.likes('1')]).toEqual([
    undefined,
    undefined,
    [],
  ])
  expect(store.sql.all('SELECT id FROM comment')).toMatchObject([{ id: 'other 1' }])
  // The deletion must also reach the log of the follower, so that `changes` reports the lost
  // follow. The start is 1 because `changes` returns undefined for 0.
  expect(store.relations.changes('1', 1, store.lastTime)?.ops.at(-1)).toEqual({ op: 'delLike', uid: '0' })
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
      // Even times are struck, odd ones are not.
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
  // The times 2, 4, up to 450 in ascending order: 225 games. The bound itself is included; the
  // struck games from 452 to 500 are not due yet.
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
  // The spy is set only after the failure, so it counts just the reads that follow. One query is
  // expected: player 1 is read anew, with his 1000 chips, while player 2 still comes from memory.
  const read = vi.spyOn(store.sql, 'get')
  expect(['1', '2'].map(id => store.users.get(id)?.chip)).toEqual([1000, 1000])
  expect(read).toHaveBeenCalledTimes(1)
})
