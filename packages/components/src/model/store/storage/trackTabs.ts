import {randomUuid} from '@/model/device/randomUuid'
import {storage} from './storage'
import type {StoreStorage} from './StoreStorage'

/** The tab that last read the state. */
const readerKey = 'stateReader'
const mixedKey = 'isStateMixed'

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
      storage.remove(mixedKey)
      storage.set(readerKey, ownId)
      return entries.readAll()
    },
    write: changes => {
      if (storage.getString(readerKey) !== ownId) storage.set(mixedKey, 'true')
      return entries.write(changes)
    },
  }
}
