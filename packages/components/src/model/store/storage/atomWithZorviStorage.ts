import {atom} from 'jotai'
import {RESET} from 'jotai/utils'
import {storage} from './storage'

/** The stored JSON of an atom's value. In storage, this JSON is itself encoded as a JSON string. */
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

/** A persistent atom. `RESET` removes the stored value. */
export const atomWithZorviStorage = <Value>(key: string, initialValue: Value) => {
  const readStored = (): Value => {
    try {
      return JSON.parse(getItem(key) ?? '')
    } catch {
      return initialValue
    }
  }
  // Reads storage on first use, because declaring an atom must have no side effects.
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
