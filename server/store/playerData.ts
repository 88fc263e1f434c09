import type { Bulletin, Gift } from '#protocol/records.ts'
import type { Sql } from './sql.ts'

/** Gifts that wait for a player. */
export class Gifts {
  constructor(readonly sql: Sql) {}

  add(user: string, time: number, gift: Gift) {
    this.sql.run(
      'INSERT INTO gift (id, user, time, endtime, entry) VALUES (?, ?, ?, ?, ?)',
      gift._id,
      user,
      time,
      gift.endtime,
      JSON.stringify(gift),
    )
  }

  /** A player's gifts that have not expired, the newest first. */
  of(user: string, now: number): Gift[] {
    return this.sql
      .all<{ entry: string }>(
        'SELECT entry FROM gift WHERE user = ? AND endtime > ? ORDER BY time DESC LIMIT 500',
        user,
        now,
      )
      .map(row => JSON.parse(row.entry))
  }

  /** Removes a gift and returns it; undefined when it is not the player's or has expired. */
  take(user: string, id: string, now: number): Gift | undefined {
    const row = this.sql.get<{ entry: string }>(
      'SELECT entry FROM gift WHERE id = ? AND user = ? AND endtime > ?',
      id,
      user,
      now,
    )
    if (row) this.sql.run('DELETE FROM gift WHERE id = ?', id)
    return row && JSON.parse(row.entry)
  }

  /** Deletes some expired gifts, and returns how many. */
  deleteExpired(now: number): number {
    return this.sql.deleteSome('gift', 'id', 'endtime <= ?', now)
  }
}

/** Activities that are counted for each day, since the next day's gift depends on them. */
export const ACTIVITY = { login: 'login', game: 'game', win: 'win', chat: 'chat' } as const

/** How often a player did something on a day. */
export class DailyCounters {
  constructor(readonly sql: Sql) {}

  get(user: string, day: string, kind: string): number {
    return (
      this.sql.get<{ count: number }>(
        'SELECT count FROM daily WHERE user = ? AND day = ? AND kind = ?',
        user,
        day,
        kind,
      )?.count ?? 0
    )
  }

  count(user: string, day: string, kind: string, by = 1) {
    this.sql.run(
      `INSERT INTO daily (user, day, kind, count) VALUES (?, ?, ?, ?)
       ON CONFLICT DO UPDATE SET count = count + excluded.count`,
      user,
      day,
      kind,
      by,
    )
  }

  /** Deletes some counters from before a day, and returns how many. */
  deleteBefore(day: string): number {
    return this.sql.deleteSome('daily', 'user, day, kind', 'day < ?', day)
  }
}

interface StoryProgress {
  stars: number[]
  exinfos: number[]
  totalStars: number
  finished: number
}

/** Best scores of stages and the stars of campaigns. */
export class Stories {
  constructor(readonly sql: Sql) {}

  score(user: string, code: string): number | undefined {
    return this.sql.get<{ score: number }>('SELECT score FROM stage WHERE user = ? AND code = ?', user, code)
      ?.score
  }

  stageCount(user: string): number {
    return this.sql.get<{ n: number }>('SELECT count(*) AS n FROM stage WHERE user = ?', user)!.n
  }

  setScore(user: string, code: string, score: number) {
    this.sql.run(
      `INSERT INTO stage (user, code, score) VALUES (?, ?, ?)
       ON CONFLICT DO UPDATE SET score = max(score, excluded.score)`,
      user,
      code,
      score,
    )
  }

  get(user: string, story: string): StoryProgress | undefined {
    const row = this.sql.get<{ stars: string; exinfos: string; totalStars: number; finished: number }>(
      'SELECT stars, exinfos, totalStars, finished FROM story WHERE user = ? AND story = ?',
      user,
      story,
    )
    return row && { ...row, stars: JSON.parse(row.stars), exinfos: JSON.parse(row.exinfos) }
  }

  set(user: string, story: string, { stars, exinfos, totalStars, finished }: StoryProgress) {
    this.sql.run(
      'INSERT OR REPLACE INTO story (user, story, stars, exinfos, totalStars, finished) VALUES (?, ?, ?, ?, ?, ?)',
      user,
      story,
      JSON.stringify(stars),
      JSON.stringify(exinfos),
      totalStars,
      finished,
    )
  }

  /** Number of a player's campaigns, and the sum of their stars. */
  totals(user: string): { stories: number; stars: number } {
    return this.sql.get(
      'SELECT count(*) AS stories, coalesce(sum(totalStars), 0) AS stars FROM story WHERE user = ?',
      user,
    )!
  }
}

/** Owners of the uploaded pictures and clips. The files themselves are on the disk. */
export class FileList {
  constructor(readonly sql: Sql) {}

  add(name: string, owner: string, kind: string, time: number) {
    this.sql.run(
      'INSERT INTO file (name, owner, kind, time, used) VALUES (?, ?, ?, ?, 0)',
      name,
      owner,
      kind,
      time,
    )
  }

  isOf(name: string, owner: string): boolean {
    return this.sql.get('SELECT 1 AS yes FROM file WHERE name = ? AND owner = ?', name, owner) !== undefined
  }

  /** Marks an upload as used, so that it is kept. */
  use(name: string) {
    this.sql.run('UPDATE file SET used = 1 WHERE name = ? AND used = 0', name)
  }

  /** Marks an upload for deletion. It has no owner any more, so nobody can use it again. */
  release(name: string) {
    this.sql.run("UPDATE file SET owner = '', used = 0, time = 0 WHERE name = ?", name)
  }

  /** Marks some uploads for deletion that are older than `time` and not in use. Returns how many. */
  releaseUnused(time: number): number {
    return this.sql.run(
      `UPDATE file SET owner = '', time = 0
       WHERE name IN (SELECT name FROM file WHERE used = 0 AND time > 0 AND time < ? LIMIT 100)`,
      time,
    )
  }

  /** Some of the uploads that are marked for deletion. */
  released(): { name: string }[] {
    return this.sql.all('SELECT name FROM file WHERE used = 0 AND time = 0 LIMIT 1000')
  }

  delete(name: string) {
    this.sql.run('DELETE FROM file WHERE name = ?', name)
  }
}

type BulletinRow = Omit<Bulletin, 'titleColor'>

export class Bulletins {
  constructor(readonly sql: Sql) {}

  /** Published bulletins or drafts, the newest first. */
  list(published: 0 | 1): Bulletin[] {
    return this.sql
      .all<BulletinRow>(
        'SELECT id, title, pic, url, time FROM bulletin WHERE published = ? ORDER BY time DESC LIMIT 200',
        published,
      )
      .map(({ id, title, pic, url, time }) => ({ id, title, titleColor: '[255,255,255]', pic, url, time }))
  }

  add({ id, title, pic, url, time }: BulletinRow) {
    this.sql.run(
      'INSERT INTO bulletin (id, title, pic, url, time, published) VALUES (?, ?, ?, ?, ?, 0)',
      id,
      title,
      pic,
      url,
      time,
    )
  }

  publish(id: string, time: number) {
    this.sql.run('UPDATE bulletin SET published = 1, time = ? WHERE id = ? AND published = 0', time, id)
  }

  delete(id: string) {
    this.sql.run('DELETE FROM bulletin WHERE id = ?', id)
  }
}
