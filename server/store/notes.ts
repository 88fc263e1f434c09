import type { Comment, Note } from '#protocol/records.ts'
import { limits } from '../limits.ts'
import type { Sql, Value } from './sql.ts'

type NoteEntry = Omit<Note, 'cmnt' | 'laudnum'>

const select = `SELECT entry,
  (SELECT count(*) FROM comment WHERE note = note.id) AS cmnt,
  (SELECT count(*) FROM (SELECT 1 FROM laud WHERE note = note.id LIMIT ${limits.lauds})) AS laudnum FROM note`

const blocked = '(SELECT other FROM rel WHERE user = ? AND block = 1)'

/** Notes that players write for their friends, with comments and likes. */
export class Notes {
  constructor(readonly sql: Sql) {}

  get(id: string): Note | undefined {
    return this.#notes(`${select} WHERE id = ?`, id)[0]
  }

  /** Notes of several players before a time, the newest first. */
  feed(authors: string[], before: number, count: number): Note[] {
    // The inner query needs only the index.
    return this.#notes(
      `${select} WHERE rowid IN (SELECT rowid FROM note
         WHERE user IN (SELECT value FROM json_each(?)) AND time < ? ORDER BY time DESC LIMIT ?) ORDER BY time DESC`,
      JSON.stringify(authors),
      before,
      count,
    )
  }

  of(user: string, start: number, count: number): Note[] {
    return this.#notes(`${select} WHERE user = ? ORDER BY time DESC LIMIT ? OFFSET ?`, user, count, start)
  }

  /** Pictures of a player's newest notes. */
  picturesOf(user: string, count: number): string[] {
    return this.sql
      .all<{ entry: string }>('SELECT entry FROM note WHERE user = ? ORDER BY time DESC LIMIT 100', user)
      .flatMap(({ entry }) => (JSON.parse(entry) as NoteEntry).pic ?? [])
      .slice(0, count)
  }

  /** Whether any note contains this picture. */
  showPicture(name: string): boolean {
    return this.sql.get('SELECT 1 AS yes FROM notePicture WHERE name = ?', name) !== undefined
  }

  add(note: NoteEntry) {
    this.sql.run(
      'INSERT INTO note (id, user, time, match, entry) VALUES (?, ?, ?, ?, ?)',
      note._id,
      note.userId,
      note.time,
      note.gameId ?? null,
      JSON.stringify(note),
    )
    for (const name of new Set(note.pic))
      this.sql.run('INSERT INTO notePicture (note, name) VALUES (?, ?)', note._id, name)
  }

  delete(id: string) {
    for (const table of ['comment', 'laud', 'notePicture'])
      this.sql.run(`DELETE FROM ${table} WHERE note = ?`, id)
    this.sql.run('DELETE FROM note WHERE id = ?', id)
  }

  deleteAllOf(user: string) {
    for (const { id } of this.sql.all<{ id: string }>('SELECT id FROM note WHERE user = ?', user))
      this.delete(id)
  }

  comment(note: string, id: string): Comment | undefined {
    return this.#comments('SELECT * FROM comment WHERE id = ? AND note = ?', id, note)[0]
  }

  /** Comments on a note, without those of players whom the reader has blocked. */
  comments(note: string, reader: string, before: number, count: number): Comment[] {
    return this.#comments(
      `SELECT * FROM comment WHERE note = ? AND time < ?
         AND user NOT IN ${blocked} ORDER BY time DESC LIMIT ?`,
      note,
      before,
      reader,
      count,
    )
  }

  /** Number of comments on a note, without those of players whom the reader has blocked. */
  countComments(note: string, reader: string): number {
    return this.sql.get<{ count: number }>(
      `SELECT count(*) AS count FROM comment WHERE note = ? AND user NOT IN ${blocked}`,
      note,
      reader,
    )!.count
  }

  addComment(note: string, { id, userId, text, to, time }: Comment) {
    this.sql.run(
      'INSERT INTO comment (id, note, user, "to", text, time) VALUES (?, ?, ?, ?, ?, ?)',
      id,
      note,
      userId,
      to ?? null,
      text,
      time,
    )
  }

  deleteComment(id: string) {
    this.sql.run('DELETE FROM comment WHERE id = ?', id)
  }

  /** Ids of the players who like a note, in the order of their likes. */
  lauds(note: string): string[] {
    return this.sql
      .all<{ user: string }>(`SELECT user FROM laud WHERE note = ? ORDER BY time LIMIT ${limits.lauds}`, note)
      .map(row => row.user)
  }

  /** Adds a like. Returns false when the player has liked the note before. */
  laud(note: string, user: string, time: number): boolean {
    return (
      this.sql.run('INSERT OR IGNORE INTO laud (note, user, time) VALUES (?, ?, ?)', note, user, time) > 0
    )
  }

  deleteLaud(note: string, user: string) {
    this.sql.run('DELETE FROM laud WHERE note = ? AND user = ?', note, user)
  }

  #notes(query: string, ...values: Value[]): Note[] {
    return this.sql
      .all<{ entry: string; cmnt: number; laudnum: number }>(query, ...values)
      .map(({ entry, cmnt, laudnum }) => ({ ...JSON.parse(entry), cmnt, laudnum }))
  }

  #comments(query: string, ...values: Value[]): Comment[] {
    return this.sql
      .all<{ id: string; user: string; to: string | null; text: string; time: number }>(query, ...values)
      .map(({ id, user, to, text, time }) => ({ id, userId: user, text, time, ...(to !== null && { to }) }))
  }
}
