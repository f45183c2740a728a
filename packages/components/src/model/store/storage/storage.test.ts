import {storage} from './storage'

afterEach(() => void Reflect.deleteProperty(globalThis, 'localStorage'))

const useBrowserStorage = (descriptor: PropertyDescriptor) =>
  Object.defineProperty(globalThis, 'localStorage', {configurable: true, ...descriptor})

const refuse = () => {
  throw new Error('refused')
}

it.each<[string, PropertyDescriptor]>([
  ['is full', {value: {getItem: () => 'old', removeItem: () => undefined, setItem: refuse}}],
  ['is blocked', {get: refuse}],
])('a value lasts until the page closes if the browser’s storage %s', (_, descriptor) => {
  useBrowserStorage(descriptor)
  storage.set('key', 'new')
  expect(storage.getString('key')).toBe('new')
})

it('stores a value in the browser again once there is space', () => {
  const stored = new Map([['key', 'old']])
  const getItem = (key: string) => stored.get(key) ?? null
  const removeItem = (key: string) => stored.delete(key)
  useBrowserStorage({value: {getItem, removeItem, setItem: refuse}})
  storage.set('key', 'new')
  useBrowserStorage({
    value: {getItem, removeItem, setItem: (key: string, text: string) => stored.set(key, text)},
  })
  storage.set('key', 'newest')
  expect(stored.get('key')).toBe('newest')
  stored.set('key', 'of another tab')
  expect(storage.getString('key')).toBe('of another tab')
})
