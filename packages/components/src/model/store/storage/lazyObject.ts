type PlainObject = Record<string, unknown>

/**
 * A plain object to everyone who reads it, whose contents are made when somebody first does. It is
 * frozen, so that nobody walks through it to freeze it. `peek` may answer for a single key without
 * the others.
 */
export const lazyObject = (
  fill: (target: PlainObject) => void,
  peek: (key: string) => {value: unknown} | undefined,
): PlainObject => {
  const handler: ProxyHandler<PlainObject> = {}
  const filled = (target: PlainObject) => {
    if (!handler.get) return target
    for (const trap of Object.keys(handler)) Reflect.deleteProperty(handler, trap)
    fill(target)
    return Object.freeze(target)
  }
  Object.assign(handler, {
    // Libraries mark their own objects with symbols, and ask everything they meet for them.
    get: (target, key) => {
      if (typeof key === 'symbol') return undefined
      const found = key in target ? undefined : peek(key)
      return found ? found.value : Reflect.get(filled(target), key)
    },
    getOwnPropertyDescriptor: (target, key) =>
      Reflect.getOwnPropertyDescriptor(filled(target), key),
    has: (target, key) => Reflect.has(typeof key === 'symbol' ? target : filled(target), key),
    isExtensible: target => Reflect.isExtensible(filled(target)),
    ownKeys: target => Reflect.ownKeys(filled(target)),
    preventExtensions: target => Reflect.preventExtensions(filled(target)),
    set: (target, key, value) => Reflect.set(filled(target), key, value),
  } satisfies ProxyHandler<PlainObject>)
  return new Proxy({}, handler)
}
