/** A text to keep under the entry's key, or null to remove the entry. */
export type EntryChanges = ReadonlyMap<string, string | null>

/** Where the persisted state lies on the device, as many small entries. */
export type StoreStorage = {
  clear: () => Promise<void>
  readAll: () => Promise<Map<string, string>>
  /** Has handed everything over when it returns; the promise tells whether it was kept. */
  write: (changes: EntryChanges) => Promise<void>
}
