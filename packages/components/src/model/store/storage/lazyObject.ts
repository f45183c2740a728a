type PlainObject = Record<string, unknown>

/**
 * Creates an object whose contents are filled in on first access. It then behaves like a plain,
 * frozen object; frozen, so that Immer doesn't walk through it. `peek` may return a single value
 * without filling in the others.
 */
export const lazyObject = (
  fill: (target: PlainObject) => void,
  peek: (key: string) => {value: unknown} | undefined,
): PlainObject => {
  const handler: ProxyHandler<PlainObject> = {}
  const ensureFilled = (target: PlainObject) => {
    if (!handler.get) return target
    for (const trap of Object.keys(handler)) Reflect.deleteProperty(handler, trap)
    fill(target)
    return Object.freeze(target)
  }
  Object.assign(handler, {
    // Libraries such as Immer look for their own symbols on every object; that must not fill it.
    get: (target, key) => {
      if (typeof key === 'symbol') return undefined
      const found = key in target ? undefined : peek(key)
      return found ? found.value : Reflect.get(ensureFilled(target), key)
    },
    getOwnPropertyDescriptor: (target, key) =>
      Reflect.getOwnPropertyDescriptor(ensureFilled(target), key),
    has: (target, key) => Reflect.has(typeof key === 'symbol' ? target : ensureFilled(target), key),
    isExtensible: target => Reflect.isExtensible(ensureFilled(target)),
    ownKeys: target => Reflect.ownKeys(ensureFilled(target)),
    preventExtensions: target => Reflect.preventExtensions(ensureFilled(target)),
    set: (target, key, value) => Reflect.set(ensureFilled(target), key, value),
  } satisfies ProxyHandler<PlainObject>)
  return new Proxy({}, handler)
}
