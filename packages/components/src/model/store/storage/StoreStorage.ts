/** A string to store under the entry's key, or null to delete the entry. */
export type EntryChanges = ReadonlyMap<string, string | null>

/**
 * The text of an entry, or a function that reads it: most entries of a large state are never
 * needed.
 */
export type StoredText = string | (() => string)

export type StoredEntry = [key: string, text: StoredText]

/** The device's storage for the persisted state, as many small entries. */
export type StoreStorage = {
  clear: () => Promise<void>
  /** Whether several browser tabs have written the entries, without knowing each other's changes. */
  isMixed?: () => boolean
  readAll: () => Promise<Iterable<StoredEntry>>
  /**
   * Passes all changes to the storage before it returns; the promise resolves once they are stored.
   */
  write: (changes: EntryChanges) => Promise<void>
}
