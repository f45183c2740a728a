import {createContext, runInContext, type Context} from 'node:vm'
import {removeUnsupportedGlobals} from './hermes.ts'

/**
 * A separate JavaScript context without Node's APIs. All values passed to it are converted to its own
 * objects.
 */
export type Realm = ReturnType<typeof openRealm>

const makers = `({
  error: (message, fields) => Object.assign(new Error(message), fields),
  list: items => Array.from(items),
  object: () => ({}),
  promise: run => new Promise(run),
})`

export const openRealm = () => {
  const context: Context = createContext({})
  const run = <T>(code: string, filename = 'native'): T => runInContext(code, context, {filename})
  const global = run<Record<string, any>>('globalThis')
  removeUnsupportedGlobals(global)
  global.Error.stackTraceLimit = 20
  const make = run<{
    error: (message: string, fields?: object) => Error
    list: (items: Iterable<unknown>) => unknown[]
    object: () => Record<string, any>
    promise: (
      run: (resolve: (value: unknown) => void, reject: (error: Error) => void) => void,
    ) => unknown
  }>(makers)

  const plain = run<object>('Object.prototype')

  /** Converts Node's values to objects of the context. */
  const toRealm = (value: any): any => {
    if (value === null || typeof value !== 'object' || ArrayBuffer.isView(value)) return value
    if (value instanceof Promise) {
      return make.promise((resolve, reject) => {
        value.then(
          answer => resolve(toRealm(answer)),
          error => reject(toRealm(error)),
        )
      })
    }
    if (value instanceof Error) return make.error(value.message, {...value, stack: value.stack})
    if (Array.isArray(value)) return make.list(value.map(toRealm))
    if (Object.getPrototypeOf(value) !== Object.prototype) return value
    const copy = make.object()
    for (const [key, item] of Object.entries(value)) copy[key] = toRealm(item)
    return copy
  }

  /** Converts values like React Native's bridge: undefined becomes null, and functions are dropped. */
  const fromRealm = (value: any): any => {
    if (value === undefined) return null
    if (value === null || typeof value !== 'object' || ArrayBuffer.isView(value)) return value
    if (Array.isArray(value)) return value.map(fromRealm)
    if (Object.getPrototypeOf(value) !== plain) return value
    const entries = Object.entries(value).filter(([, item]) => item !== undefined)
    return Object.fromEntries(
      entries.map(([key, item]) => [key, typeof item === 'function' ? null : fromRealm(item)]),
    )
  }

  /** Converts errors thrown by native code to the context's own Error. */
  const guard =
    <Args extends unknown[], Answer>(work: (...args: Args) => Answer) =>
    (...args: Args): Answer => {
      try {
        return work(...args)
      } catch (error) {
        throw error instanceof Error ? toRealm(Object.assign(error, {stack: error.stack})) : error
      }
    }
  const guardAll = (methods: Record<string, any>) =>
    Object.fromEntries(
      Object.entries(methods).map(([name, method]) => [
        name,
        typeof method === 'function' ? guard(method) : method,
      ]),
    )
  const {list, object} = make
  return {toRealm, global, guardAll, fromRealm, list, object, run}
}
