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

/** Time in which children that change at once arrive, one by one. */
const batchWindow = 50

/** Passes on in one go what is told child by child within a moment. */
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
 * Keeps the place of a listener while something is read that it needs for its start. One run a kind
 * and key: whoever asks meanwhile waits for it, and later nothing is left to do. It never fails;
 * without the right to read, the next call tries again.
 */
export const attachAfterFirstRead = (
  kind: ListenerKind,
  key: string,
  read: () => Promise<() => void>,
): Promise<void> => {
  const registry = registryOf(kind)
  const known = registry[kind][key]
  if (!key || known) return (known && firstReads.get(known)) ?? Promise.resolve()
  const placeholder: ListenerEntry = {}
  const release = () => {
    const isWanted = registry[kind][key] === placeholder
    if (isWanted) delete registry[kind][key]
    return isWanted
  }

  const run = async () => {
    const attach = await read()
    // Otherwise the person has signed out or left meanwhile.
    if (release()) attach()
  }

  registry[kind][key] = placeholder
  const firstRead = run().catch(() => void release())
  firstReads.set(placeholder, firstRead)
  return firstRead
}

type ListToLoad<Child> = {
  list: () => DatabaseQuery
  /** The first read brings so many of the newest children; absent: all of them. */
  newest?: number
  onAdded?: (key: string, child: Child) => void
  /**
   * Hears of what is new or has changed later, a moment's children at once: after a night without a
   * connection thousands come, and to store each by itself would copy the whole list as often.
   */
  onChanged?: (children: Record<string, Child>) => void
  /** What the first read found, maybe nothing. */
  onLoaded: (children: Record<string, Child>) => void
  /** The field that tells when a child was last written, in milliseconds. */
  orderedBy: keyof Child & string
  /** From when on the device misses changes. */
  start: () => number | Promise<number>
}

/** Reads what changed in a long list since the last time and follows it from there. */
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
      // The person may have signed out or left since.
      if (registry[kind][key]) onChanged?.(changed)
    })
    return () => {
      onLoaded(children)
      // Others may be written in the same millisecond as the last one.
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
 * Follows a list: first all of it at once, then each change by itself. Following its value would
 * bring the whole list again with every change.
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
    /** A child that is new or has changed. */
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
