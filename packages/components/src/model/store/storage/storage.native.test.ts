import {storage} from './storage.native'

const mockStored = new Map<string, string>()
let mockIsFull = false

/** Like MMKV on a full device: `set` throws, and `remove` changes nothing. */
jest.mock('./deviceStorage.native', () => ({
  deviceStorage: () => ({
    contains: (key: string) => mockStored.has(key),
    getString: (key: string) => mockStored.get(key),
    remove: (key: string) => !mockIsFull && mockStored.delete(key),
    set: (key: string, text: string) => {
      if (mockIsFull) throw new Error('Failed to set value')
      mockStored.set(key, text)
    },
  }),
}))

it('keeps changes while the device is full, and stores them when it has space again', () => {
  storage.set('changed', 'old')
  storage.set('removed', 'old')
  mockIsFull = true
  storage.set('changed', 'new')
  storage.remove('removed')
  expect([storage.getString('changed'), storage.getString('removed')]).toEqual(['new', undefined])
  expect(mockStored.get('changed')).toBe('old')

  mockIsFull = false
  storage.set('another', 'value')
  expect(Object.fromEntries(mockStored)).toEqual({another: 'value', changed: 'new'})
})
