import type {Answers} from './turboModules.ts'
import {openRealm, type Realm} from './realm.ts'
import type {Renderer} from './renderer.ts'

/** Recreates a serialized value in another JavaScript context. */
type Deserialize = (realm: Realm) => any

const uiRuntimeId = 2

/**
 * Fake of react-native-worklets, which runs functions in a second JavaScript context on the UI thread. It
 * transfers them as source code with the values they use.
 */
const installWorklets = (
  main: Realm,
  updateView: (view: any, props: object) => void,
  dispatchCommand: (view: any, name: string, args: any[]) => void,
) => {
  const ui = openRealm()
  const serialized = new WeakMap<object, Deserialize>()
  const cells = new WeakMap<object, {isFixed: boolean; value: any}>()

  const unpack = (reference: any): Deserialize => {
    if (reference === undefined) return () => undefined
    const deserialize = serialized.get(reference)
    if (!deserialize) throw new Error('Only serialized values can be passed to another context')
    return deserialize
  }
  const unpackAll = (list: any[]) => Array.from(list, unpack)

  const openProxy = (realm: Realm) => {
    const refer = (deserialize: Deserialize) => {
      const reference = realm.object()
      serialized.set(reference, deserialize)
      return reference
    }
    const plain = (value: unknown) => refer(() => value)
    const object = (source: any, state?: object): Deserialize => {
      const entries = Object.entries(source).map(([key, item]) => [key, unpack(item)] as const)
      const own = serialized.get(state ?? source)
      return target => {
        const made = target.object()
        for (const [key, deserialize] of entries) made[key] = deserialize(target)
        if (own) serialized.set(made, own)
        return made
      }
    }
    const array = (list: any[]): Deserialize => {
      const items = unpackAll(list)
      return target => target.list(items.map(item => item(target)))
    }
    const make =
      (type: string, ...parts: Deserialize[]): Deserialize =>
      target =>
        target.run<any>(`(...parts) => new ${type}(...parts)`)(...parts.map(part => part(target)))
    const run = (worklet: object, args: any[] = []) => unpack(worklet)(ui)(...args)
    const later = (work: () => void) => void setTimeout(work)

    return {
      createSerializableArray: (list: any[]) => refer(array(list)),
      createSerializableArrayBuffer: plain,
      createSerializableBigInt: plain,
      createSerializableBoolean: plain,
      createSerializableError: (name: string, message: string) =>
        refer(target => Object.assign(target.run<any>('text => new Error(text)')(message), {name})),
      createSerializableHostObject: plain,
      createSerializableMap: (keys: any[], values: any[]) => {
        const [names, items] = [unpackAll(keys), unpackAll(values)]
        return refer(target =>
          make('Map', () => names.map((name, i) => [name(target), items[i]?.(target)]))(target),
        )
      },
      createSerializableNonWorkletFunction: (work: Function, name?: string) => {
        const deserialize: Deserialize = target => {
          if (target === realm) return work
          const holder = target.global.__remoteFunctionUnpacker(name)
          serialized.set(holder, deserialize)
          return holder
        }
        return refer(deserialize)
      },
      createSerializableNull: () => plain(null),
      createSerializableNumber: plain,
      createSerializableObject: (source: object, _keep: boolean, state?: object) =>
        refer(object(source, state)),
      createSerializableRegExp: (text: string, flags: string) =>
        refer(
          make(
            'RegExp',
            () => text,
            () => flags,
          ),
        ),
      createSerializableSet: (values: any[]) => refer(make('Set', array(values))),
      createSerializableString: plain,
      createSerializableTurboModuleLike: (source: object) => refer(object(source)),
      createSerializableUndefined: () => plain(undefined),
      createSerializableWorklet: (worklet: object) => {
        const deserialize = object(worklet)
        return refer(target => target.global.__valueUnpacker(deserialize(target), 'Worklet'))
      },
      createShareable: (
        _host: number,
        initial: object,
        isSync: boolean,
        host: object,
        guest: object,
      ) => {
        let value: any
        const start = () =>
          (value ??= ui.global.__shareableHostUnpacker(unpack(initial)(ui), unpack(host)(ui)))
        if (isSync) start()
        const deserialize: Deserialize = target => {
          if (target === ui) return start()
          const reference = target.object()
          serialized.set(reference, deserialize)
          return target.global.__shareableGuestUnpacker(
            uiRuntimeId,
            reference,
            unpack(guest)(target),
          )
        }
        return refer(deserialize)
      },
      createSynchronizable: (value: any, isFixed: boolean) => {
        const cell = {isFixed, value: isFixed ? value : unpack(value)}
        const deserialize: Deserialize = target => {
          const reference = target.object()
          serialized.set(reference, deserialize)
          cells.set(reference, cell)
          return target.global.__synchronizableUnpacker(reference, isFixed)
        }
        const reference = refer(deserialize)
        cells.set(reference, cell)
        return reference
      },
      getStaticFeatureFlag: () => false,
      getUIRuntimeHolder: () => realm.object(),
      getUISchedulerHolder: () => realm.object(),
      handlePromise: (settle: object, value: object) =>
        later(() => unpack(settle)(main)(unpack(value)(main))),
      loadUnpackersWithCode: (...parts: string[]) => {
        for (let index = 0; index < parts.length; index += 3) ui.run<() => void>(parts[index]!)()
      },
      registerCustomSerializable: () => undefined,
      reportFatalErrorOnJS: (message: string, stack: string) =>
        main.global.ErrorUtils.reportFatalError(
          main.toRealm(Object.assign(new Error(message), {stack})),
        ),
      runOnRuntimeSyncWithId: (_id: number, worklet: object) => unpack(run(worklet))(realm),
      runOnUISync: (worklet: object) => unpack(run(worklet))(realm),
      scheduleOnRN: (work: object, args?: object) =>
        later(() => {
          const found = serialized.get(work)?.(main) ?? work
          found(...(args ? unpack(args)(main) : []))
        }),
      scheduleOnRuntimeWithId: (_id: number, worklet: object) => later(() => run(worklet)),
      scheduleOnUI: (worklets: object, args: object) =>
        later(() => {
          const argumentLists = unpack(args)(ui)
          unpack(worklets)(ui).forEach((worklet: Function, index: number) =>
            worklet(...argumentLists[index]),
          )
        }),
      setDynamicFeatureFlag: () => undefined,
      synchronizableGetBlocking: (cell: object) => readCell(cells.get(cell)!, realm),
      synchronizableGetDirty: (cell: object) => readCell(cells.get(cell)!, realm),
      synchronizableLock: () => undefined,
      synchronizableSetBlocking: (reference: object, value: any) => {
        const cell = cells.get(reference)!
        cell.value = cell.isFixed ? value : unpack(value)
      },
      synchronizableSetDirty: (reference: object, value: any) =>
        void (cells.get(reference)!.value = value),
      synchronizableUnlock: () => undefined,
    }
  }
  const readCell = ({isFixed, value}: {isFixed: boolean; value: any}, realm: Realm) =>
    isFixed ? value : value(realm)

  const [mainProxy, uiProxy] = [main, ui].map(openProxy) as [any, any]
  const shortNames = Object.entries(uiProxy).flatMap(([name, method]) =>
    name.startsWith('createSerializable') ? [[`_${name}`, method]] : [],
  )
  Object.assign(ui.global, Object.fromEntries(shortNames), {
    HermesInternal: {enqueueJob: queueMicrotask},
    __DEV__: false,
    __RUNTIME_KIND: 2,
    __RUNTIME_NAME: 'UI',
    __drainMicrotasks: () => undefined,
    __workletsModuleProxy: uiProxy,
    _WORKLET: true,
    _createSerializableSynchronizable: (value: object) => value,
    _getAnimationTimestamp: () => performance.now(),
    _log: console.log,
    _dispatchCommand: (view: any, name: string, args: any[]) => dispatchCommand(view, name, args),
    _measure: () => null,
    _maybeFlushUIUpdatesQueue: () => undefined,
    _scheduleTimeoutCallback: (wait: number, id: number) =>
      setTimeout(() => ui.global.__runTimeoutCallback(id), wait),
    _setGestureState: () => undefined,
    _toString: String,
    _updateProps: (operations: {shadowNodeWrapper: object; updates: object}[]) => {
      for (const {shadowNodeWrapper, updates} of operations)
        updateView(shadowNodeWrapper, {...updates})
    },
    global: ui.global,
    performance: {now: () => performance.now()},
    __nativeRequestAnimationFrame: (run: (time: number) => void) =>
      setTimeout(() => run(performance.now()), 4),
  })
  Object.assign(main.global, {
    __RUNTIME_KIND: 1,
    __RUNTIME_NAME: 'RN',
    _WORKLET: false,
  })
  return {
    install: () => {
      main.global.__workletsModuleProxy = mainProxy
      return true
    },
    unpack: (reference: object) => unpack(reference)(ui),
  }
}

/** Fake of Reanimated's native module, which updates views and handles their events on the UI thread. */
export const installAnimations = (realm: Realm, {manager, watch}: Renderer): Answers => {
  const {install, unpack} = installWorklets(realm, manager.setNativeProps, manager.dispatchCommand)
  type Handler = {handle: (time: number, event: object) => void; name: string; tag: number}
  const handlers = new Map<number, Handler>()
  let lastHandler = 0
  watch((viewTag, eventName, event) => {
    for (const {handle, name, tag} of handlers.values()) {
      if (name === eventName && (tag === viewTag || tag === -1)) {
        handle(performance.now(), {...event, eventName})
      }
    }
  })
  const proxy: Record<string | symbol, unknown> = {
    getStaticFeatureFlag: () => false,
    registerEventHandler: (handler: object, name: string, tag: number) => {
      handlers.set(++lastHandler, {handle: unpack(handler), name, tag})
      return lastHandler
    },
    unregisterEventHandler: (id: number) => void handlers.delete(id),
  }
  return {
    ReanimatedModule: {
      installTurboModule: () => {
        realm.global.__reanimatedModuleProxy = new Proxy(proxy, {
          get: (known, name) => known[name] ?? (() => undefined),
        })
        return true
      },
    },
    WorkletsModule: {installTurboModule: install, start: true},
  }
}
