import type {ExpoModule, ExpoObject} from './declarations/expo.ts'
import {fakeFetch} from './fetch.ts'
import type {Answers, Native} from './turboModules.ts'

const classes = `(() => {
  class EventEmitter {
    #listeners = new Map()
    addListener(name, listener) {
      const all = this.#listeners.get(name) ?? new Set()
      this.#listeners.set(name, all.add(listener))
      return {remove: () => void all.delete(listener)}
    }
    emit(name, ...args) {
      for (const listener of [...(this.#listeners.get(name) ?? [])]) listener(...args)
    }
    listenerCount(name) { return this.#listeners.get(name)?.size ?? 0 }
    removeAllListeners(name) { this.#listeners.delete(name) }
    removeListener(name, listener) { this.#listeners.get(name)?.delete(listener) }
  }
  class SharedObject extends EventEmitter { release() {} }
  class SharedRef extends SharedObject {}
  class NativeModule extends EventEmitter {}
  return {EventEmitter, NativeModule, SharedObject, SharedRef}
})()`

const granted = {canAskAgain: true, expires: 'never', granted: true, status: 'granted'}

const fill = (
  target: Record<string, unknown>,
  {functions, values}: ExpoObject,
  answers: Record<string, unknown> = {},
  {realm}: Native,
) => {
  for (const [name, kind] of functions) {
    const answer = answers[name] ?? (/Permissions?(Async)?$/.test(name) ? granted : undefined)
    target[name] = function (this: unknown, ...args: unknown[]) {
      const result = typeof answer === 'function' ? answer.apply(this, args) : answer
      return realm.toRealm(kind === 'async' ? Promise.resolve(result) : result)
    }
  }
  for (const name of new Set([...values, ...Object.keys(answers)])) {
    if (!functions.has(name)) target[name] = realm.toRealm(answers[name] ?? null)
  }
}

/** Creates `globalThis.expo` with the functions, classes and views that Expo's native modules declare. */
export const fakeExpo = (modules: Map<string, ExpoModule>, answers: Answers, native: Native) => {
  const {realm} = native
  const expo = realm.run<Record<string, any>>(classes)
  const built = new Map<string, unknown>()

  const build = (name: string, module: ExpoModule) => {
    const target = new expo.NativeModule()
    fill(target, module, answers[name], native)
    for (const [title, declared] of module.classes) {
      const extend = realm.run<(base: unknown) => any>(`Base => class ${title} extends Base {
        constructor(uri) {
          super()
          // Files store their URI.
          if (typeof uri === 'string') this.uri = uri
        }
      }`)
      target[title] = extend(expo.SharedObject)
      const methods = {functions: declared.functions, values: []}
      fill(target[title].prototype, methods, answers[`${name}.${title}`], native)
      // The native code declares static and instance methods in the same list.
      fill(target[title], methods, answers[`${name}.${title}`], native)
    }
    if (name === 'ExpoFetchModule') {
      const {functionsPort, isOnline = () => true} = native
      Object.assign(target, fakeFetch(realm, expo.SharedObject, isOnline, functionsPort))
    }
    return target
  }

  expo.modules = new Proxy(
    {},
    {
      get: (_, key) => {
        const name = String(key)
        const module = modules.get(name)
        if (module && !built.has(name)) built.set(name, build(name, module))
        return built.get(name)
      },
    },
  )
  expo.getViewConfig = (moduleName: string, viewName?: string) => {
    const views = modules.get(moduleName)?.views
    const view = viewName ? views?.get(viewName) : views?.values().next().value
    if (!view) return null
    const {events, props} = view
    return realm.toRealm({
      directEventTypes: Object.fromEntries(
        events.map(name => [name.replace(/^on/, 'top'), {registrationName: name}]),
      ),
      validAttributes: Object.fromEntries([...props, ...events].map(name => [name, true])),
    })
  }
  return expo
}
