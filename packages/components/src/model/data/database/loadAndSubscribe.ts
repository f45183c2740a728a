import {isEqual} from 'es-toolkit/predicate/isEqual'
import {attachListener} from './attachListener'
import type {DatabaseQuery, DatabaseSnapshot} from './FirebaseDatabase'
import {
  type ListenerEntry,
  type ListenerRegistry,
  Listeners,
  type SharedListenerKind,
  type ThreadListenerKind,
  ThreadListeners,
} from './Listeners'

type ListenerKind = SharedListenerKind | ThreadListenerKind

const registryOf = (kind: ListenerKind): ListenerRegistry<string> =>
  kind in ThreadListeners ? ThreadListeners : Listeners

const passChild =
  <Child>(listener: (key: string, child: Child) => void) =>
  (snapshot: DatabaseSnapshot) => {
    const child = snapshot.val<Child>()
    if (snapshot.key && child) listener(snapshot.key, child)
  }

/** In milliseconds. Children that were changed together arrive one by one. */
const batchWindow = 50

/** Collects children that arrive within a short time and passes them on together. */
export const batchChildren = <Child>(onBatch: (children: Record<string, Child>) => void) => {
  let pending: Record<string, Child> = {}
  return (key: string, child: Child) => {
    if (Object.keys(pending).length === 0) {
      setTimeout(() => {
        const children = pending
        pending = {}
        onBatch(children)
      }, batchWindow)
    }
    pending[key] = child
  }
}

const firstReads = new WeakMap<ListenerEntry, Promise<void>>()

/**
 * Reserves the listener's entry while `read` loads what it needs. Calls with the same kind and key wait for
 * the same read, and do nothing once the listener is attached. Never rejects; if reading fails, the next call
 * tries again.
 */
export const attachAfterFirstRead = (
  kind: ListenerKind,
  key: string,
  read: () => Promise<() => void>,
): Promise<void> => {
  const registry = registryOf(kind)
  const existing = registry[kind][key]
  if (!key || existing) return (existing && firstReads.get(existing)) ?? Promise.resolve()
  const placeholder: ListenerEntry = {}
  const release = () => {
    const isWanted = registry[kind][key] === placeholder
    if (isWanted) delete registry[kind][key]
    return isWanted
  }

  const run = async () => {
    const attach = await read()
    // Otherwise the user has signed out or left the group meanwhile.
    if (release()) attach()
  }

  registry[kind][key] = placeholder
  const firstRead = run().catch(() => void release())
  firstReads.set(placeholder, firstRead)
  return firstRead
}

type ListToLoad<Child> = {
  list: () => DatabaseQuery
  /** Limits the first read to the newest children. */
  newest?: number
  onAdded?: (key: string, child: Child) => void
  /**
   * Called with new and changed children in batches. After a night offline there may be thousands, and
   * storing each one separately would copy the whole list every time.
   */
  onChanged?: (children: Record<string, Child>) => void
  /** Called with the result of the first read, which may be empty. */
  onLoaded: (children: Record<string, Child>) => void
  /** The field with the time of the last change, in milliseconds. */
  orderedBy: keyof Child & string
  /** The time at which the first read starts. The device already has all earlier changes. */
  start: () => number | Promise<number>
}

/** Loads the latest changes of a long list and then listens for further ones. */
export const loadAndSubscribe = <Child extends object>(
  kind: ListenerKind,
  key: string,
  {list, newest, onAdded, onChanged, onLoaded, orderedBy, start}: ListToLoad<Child>,
): Promise<void> =>
  attachAfterFirstRead(kind, key, async () => {
    let next = await start()
    const changesFrom = (time: number) => list().orderByChild(orderedBy).startAt(time)
    const firstPage = newest ? changesFrom(next).limitToLast(newest) : changesFrom(next)
    const children = (await firstPage.once('value')).val<Record<string, Child>>() ?? {}
    const timeOf = (child?: Child) => Number(child?.[orderedBy]) || 0
    for (const child of Object.values(children)) next = Math.max(next, timeOf(child))
    const registry = registryOf(kind)
    const reportChanges = batchChildren<Child>(changed => {
      // The user may have signed out or left the group since.
      if (registry[kind][key]) onChanged?.(changed)
    })
    return () => {
      onLoaded(children)
      // The listener starts at the time of the newest loaded child, because others may be written in the same
      // millisecond. It therefore receives the children of that time again.
      const alreadyLoaded = new Map(
        Object.entries(children).filter(([, child]) => timeOf(child) === next),
      )
      attachListener(registry, kind, key, () => changesFrom(next), {
        child_added: passChild<Child>((id, child) => {
          if (isEqual(alreadyLoaded.get(id), child)) return
          onAdded?.(id, child)
          if (onChanged) reportChanges(id, child)
        }),
        ...(onChanged && {child_changed: passChild(reportChanges)}),
      })
    }
  })

/**
 * Loads a list, then reports each change separately. A `value` listener would receive the whole list with
 * every change.
 */
export const subscribeToList = <Child>(
  kind: ListenerKind,
  key: string,
  list: () => DatabaseQuery,
  {
    onChanged,
    onLoaded,
    onRemoved,
  }: {
    /** Called for each new or changed child. */
    onChanged: (key: string, child: Child) => void
    onLoaded: (children: Record<string, Child>) => void
    onRemoved?: (key: string, child: Child) => void
  },
) => {
  const entries = registryOf(kind)[kind]
  if (!key || entries[key]) return
  const target = list()
  let isLoaded = false
  const passOnceLoaded = (listener: typeof onChanged) =>
    passChild<Child>((id, child) => {
      if (isLoaded) listener(id, child)
    })
  attachListener(registryOf(kind), kind, key, () => target, {
    child_added: passOnceLoaded(onChanged),
    child_changed: passOnceLoaded(onChanged),
    ...(onRemoved && {child_removed: passOnceLoaded(onRemoved)}),
  })
  const load = (snapshot: DatabaseSnapshot) => {
    isLoaded = true
    onLoaded(snapshot.val<Record<string, Child>>() ?? {})
  }
  target.on('value', load, undefined, {onlyOnce: true})
}
