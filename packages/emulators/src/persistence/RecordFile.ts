import {DatabaseSync} from 'node:sqlite'
import type {Place} from './Journal.ts'

/** Ends each key with a slash, so that the text of a place is a prefix of all places below it. */
export const toText = (place: readonly string[]) =>
  place.map(key => `${JSON.stringify(key).slice(1, -1)}/`).join('')

const toKey = (text: string) => (text.includes('\\') ? (JSON.parse(`"${text}"`) as string) : text)

export const toPath = (text: string) => text.split('/').slice(0, -1).map(toKey)
/** Unlike keys of a path, an id can contain slashes. */
export const toId = (text: string) => toKey(text.slice(0, -1))

/** Separates the list's name from the rest. */
export const splitPlace = (text: string) => {
  const end = text.indexOf('/')
  return [text.slice(0, end), text.slice(end + 1)] as const
}

/** The end of the range of texts that start with `place`: "0" follows "/" in Unicode. */
const endOfRange = (place: string) => `${place.slice(0, -1)}0`

type Row = {place: string; value: string}

/**
 * An SQLite file with records as JSON, keyed by place. The process locks it as long as it runs; the
 * operating system releases the lock even after a crash.
 */
export class RecordFile {
  private readonly database: DatabaseSync
  private readonly statements

  constructor(path: string) {
    this.database = new DatabaseSync(path)
    try {
      // With these settings, committed data survives a crash of the process, but a power failure can lose the
      // last transactions.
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
        // Updates the row in place, because `all` returns records in the order of insertion.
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

  /** Whether the file has no damage. */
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

  /** Finds the record that contains a place: its own, or one of a parent. */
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

  /** Removes the records at and below a place. */
  removeBelow(place: string) {
    this.statements.removeBelow.run(place, endOfRange(place))
  }

  replaceText(former: string, next: string) {
    this.statements.move.run(JSON.stringify(former).slice(1, -1), JSON.stringify(next).slice(1, -1))
  }

  /** Commits all writes, or none if `write` throws. */
  runTransaction(write: () => void) {
    this.database.exec('BEGIN')
    try {
      write()
      this.database.exec('COMMIT')
    } catch (error) {
      // SQLite ends the transaction itself after some errors.
      if (this.database.isTransaction) this.database.exec('ROLLBACK')
      throw error
    }
  }
}
