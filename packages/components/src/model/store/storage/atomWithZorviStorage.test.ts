/*
 * Checks how an atom's value gets into storage and back, using a new jotai store wherever the
 * value must come from storage instead of the first store's memory.
 */
import {createStore} from 'jotai'
import {RESET} from 'jotai/utils'
import {atomWithZorviStorage, getItem} from './atomWithZorviStorage'
import {storage} from './storage'

describe('atomWithZorviStorage', () => {
  it('stores the value as JSON encoded twice', () => {
    const store = createStore()
    const emojis = atomWithZorviStorage<string[]>('emojis', [])
    store.set(emojis, ['a'])
    expect(storage.getString('emojis')).toBe('"[\\"a\\"]"')
    expect(getItem('emojis')).toBe('["a"]')
    expect(createStore().get(atomWithZorviStorage<string[]>('emojis', []))).toEqual(['a'])

    store.set(emojis, before => [...before, 'b'])
    expect(store.get(emojis)).toEqual(['a', 'b'])
    store.set(emojis, RESET)
    expect(store.get(emojis)).toEqual([])
    expect(storage.getString('emojis')).toBeUndefined()
  })

  // `"{"` decodes to a string that isn't JSON itself, and `7` to a number instead of a string.
  it.each(['', '{', '"{"', '7'])('starts with its initial value when %j is stored', text => {
    storage.set('broken', text)
    expect(createStore().get(atomWithZorviStorage('broken', 3))).toBe(3)
  })
})
