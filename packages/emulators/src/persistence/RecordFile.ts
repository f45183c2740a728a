import {DatabaseSync} from 'node:sqlite'
import type {Place} from './Journal.ts'

/** Each key ends with a slash, which none contains: all places below one begin with it. */
export const toText = (place: readonly string[]) =>
  place.map(key => `${JSON.stringify(key).slice(1, -1)}/`).join('')

const toKey = (text: string) => (text.includes('\\') ? (JSON.parse(`"${text}"`) as string) : text)

export const toPath = (text: string) => text.split('/').slice(0, -1).map(toKey)
/** An id may contain slashes of its own. */
export const toId = (text: string) => toKey(text.slice(0, -1))

/** The list's name, and what follows it. */
export const splitPlace = (text: string) => {
  const end = text.indexOf('/')
  return [text.slice(0, end), text.slice(end + 1)] as const
}

/** The first text after all that begin with this one. */
const endOfRange = (place: string) => `${place.slice(0, -1)}0`

type Row = {place: string; value: string}

/**
 * Records as JSON texts, each under its place. The process holds the file for as long as it runs: when it
 * ends, in whatever way, the system lets go of it.
 */
export class RecordFile {
  private readonly database: DatabaseSync
  private readonly statements

  constructor(path: string) {
    this.database = new DatabaseSync(path)
    try {
      // What was written outlives the process at once, and a power cut but for the last moments.
      this.database.exec(`
        PRAGMA locking_mode = EXCLUSIVE;
        PRAGMA journal_mode = WAL;
        PRAGMA synchronous = NORMAL;
        PRAGMA temp_store = MEMORY;
        CREATE TABLE IF NOT EXISTS records (place TEXT PRIMARY KEY, value TEXT NOT NULL) STRICT;
      `)
      this.statements = {
        all: this.database.prepare('SELECT place, value FROM records ORDER BY rowid'),
        check: this.database.prepare('PRAGMA quick_check(1)'),
        find: this.database.prepare('SELECT value FROM records WHERE place = ?'),
        last: this.database.prepare(
          'SELECT place FROM records WHERE place <= ? ORDER BY place DESC LIMIT 1',
        ),
        move: this.database.prepare(
          'UPDATE records SET value = replace(value, ?1, ?2) WHERE instr(value, ?1)',
        ),
        // In its old row: lists are read in the order in which they were written.
        put: this.database.prepare(
          'INSERT INTO records VALUES (?, ?) ON CONFLICT DO UPDATE SET value = excluded.value',
        ),
        remove: this.database.prepare('DELETE FROM records WHERE place = ?'),
        removeBelow: this.database.prepare('DELETE FROM records WHERE place >= ? AND place < ?'),
      }
    } catch (error) {
      this.database.close()
      throw error
    }
  }

  close() {
    this.database.close()
  }

  /** Whether all of the file can be read. */
  isIntact() {
    return this.statements.check.get()?.quick_check === 'ok'
  }

  clear() {
    this.database.exec('DELETE FROM records')
  }

  all() {
    return this.statements.all.iterate() as Iterable<Row>
  }

  find(place: Place): unknown {
    const row = this.statements.find.get(toText(place)) as Row | undefined
    return row && JSON.parse(row.value)
  }

  /** The record that holds a place: its own, or that of something around it. */
  findContaining(place: string) {
    const row = this.statements.last.get(place) as Row | undefined
    return row && place.startsWith(row.place) ? row.place : undefined
  }

  put(place: string, value: string) {
    this.statements.put.run(place, value)
  }

  remove(place: string) {
    this.statements.remove.run(place)
  }

  /** Takes away what stands at a place and below. */
  removeBelow(place: string) {
    this.statements.removeBelow.run(place, endOfRange(place))
  }

  replaceText(former: string, next: string) {
    this.statements.move.run(JSON.stringify(former).slice(1, -1), JSON.stringify(next).slice(1, -1))
  }

  /** All of it reaches the file, or nothing. */
  runTransaction(write: () => void) {
    this.database.exec('BEGIN')
    try {
      write()
      this.database.exec('COMMIT')
    } catch (error) {
      // Some failures have ended it already.
      if (this.database.isTransaction) this.database.exec('ROLLBACK')
      throw error
    }
  }
}
