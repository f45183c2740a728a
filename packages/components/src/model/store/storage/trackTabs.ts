import {randomUuid} from '@/model/device/randomUuid'
import {storage} from './storage'
import type {StoreStorage} from './StoreStorage'

/** The tab that last read the state. */
const readerKey = 'stateReader'
/** The reader of the state that another tab has changed since. Removed once a later reader has stored its own. */
const mixedKey = 'mixedStateReader'

/**
 * Notices that several browser tabs store their states at the same time. Each writes only what has changed in
 * itself, so the stored state then mixes old and new parts.
 */
export const trackTabs = (entries: StoreStorage): StoreStorage => {
  const ownId = randomUuid()
  let isMixed = false
  return {
    ...entries,
    isMixed: () => isMixed,
    readAll: () => {
      isMixed = storage.getString(mixedKey) !== undefined
      storage.set(readerKey, ownId)
      return entries.readAll()
    },
    write: changes => {
      const readerId = storage.getString(readerKey) ?? ''
      if (readerId !== ownId) storage.set(mixedKey, readerId)
      else if (storage.getString(mixedKey) !== ownId) storage.remove(mixedKey)
      return entries.write(changes)
    },
  }
}
