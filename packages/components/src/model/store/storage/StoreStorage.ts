/** A text to keep under the entry's key, or null to remove the entry. */
export type EntryChanges = ReadonlyMap<string, string | null>

/** The text of an entry, or what reads it: most entries of a heavy user are not needed in a run. */
export type StoredText = string | (() => string)

export type StoredEntry = [key: string, text: StoredText]

/** Where the persisted state lies on the device, as many small entries. */
export type StoreStorage = {
  clear: () => Promise<void>
  readAll: () => Promise<Iterable<StoredEntry>>
  /** Has handed everything over when it returns; the promise tells whether it was kept. */
  write: (changes: EntryChanges) => Promise<void>
}
