import {atom} from 'jotai'
import {RESET} from 'jotai/utils'
import {storage} from './storage'

/** The text kept for an atom: its value as JSON. Devices hold that text encoded as JSON once more. */
export const getItem = (key: string): string | null => {
  const stored = storage.getString(key)
  if (!stored) return null
  try {
    const text: unknown = JSON.parse(stored)
    return typeof text === 'string' ? text : null
  } catch {
    return null
  }
}

type Update<Value> = Value | typeof RESET | ((before: Value) => Value | typeof RESET)

/** An atom whose value outlives the run. `RESET` removes the stored value. */
export const atomWithZorviStorage = <Value>(key: string, initialValue: Value) => {
  const readStored = (): Value => {
    try {
      return JSON.parse(getItem(key) ?? '')
    } catch {
      return initialValue
    }
  }
  // Read when somebody first asks, as declaring an atom must not touch the device.
  const storedAtom = atom(readStored)
  const writtenAtom = atom<{value: Value} | null>(null)

  return atom(
    get => {
      const written = get(writtenAtom)
      return written ? written.value : get(storedAtom)
    },
    (get, set, update: Update<Value>) => {
      const before = get(writtenAtom)?.value ?? get(storedAtom)
      const value = update instanceof Function ? update(before) : update
      set(writtenAtom, {value: value === RESET ? initialValue : value})
      if (value === RESET) storage.remove(key)
      else storage.set(key, JSON.stringify(JSON.stringify(value)))
    },
  )
}
