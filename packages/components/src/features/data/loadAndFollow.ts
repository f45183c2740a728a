import {attachListener} from './attachListener'
import type {DatabaseQuery, DatabaseSnapshot} from './FirebaseDatabase'
import {untilReleased} from './listenerHold'
import {type ListenerEntry, Listeners, type SharedListenerKind} from './Listeners'

type ListToFollow<Child> = {
  list: () => DatabaseQuery
  onAdded: (key: string, child: Child) => void
  onChanged?: (key: string, child: Child) => void
  /** What the first read found, maybe nothing. */
  onLoaded: (children: Record<string, Child>) => void
  /** The field that tells when a child was last written, in milliseconds. */
  orderedBy: keyof Child & string
  /** From when on the device misses changes. */
  start: () => number | Promise<number>
}

const firstReads = new WeakMap<ListenerEntry, Promise<void>>()

/**
 * Reads what changed in a long list since the last time and follows it from there. One run a kind
 * and key: whoever asks during the first read waits for it, and later nothing is left to do. It
 * never fails; without the right to read, the next call tries again.
 */
export const loadAndFollow = <Child extends object>(
  kind: SharedListenerKind,
  key: string,
  {list, onAdded, onChanged, onLoaded, orderedBy, start}: ListToFollow<Child>,
): Promise<void> => {
  const known = Listeners[kind][key]
  if (!key || known) return (known && firstReads.get(known)) ?? Promise.resolve()
  const claim: ListenerEntry = {}
  const isWanted = () => Listeners[kind][key] === claim
  const changesFrom = (time: number) => list().orderByChild(orderedBy).startAt(time)

  const run = async () => {
    await untilReleased()
    let next = await start()
    const children = (await changesFrom(next).once('value')).val<Record<string, Child>>() ?? {}
    // The person has signed out or left meanwhile.
    if (!isWanted()) return
    onLoaded(children)
    for (const child of Object.values(children))
      next = Math.max(next, Number(child[orderedBy]) || 0)
    delete Listeners[kind][key]
    const tell = (listener: typeof onAdded) => (snapshot: DatabaseSnapshot) => {
      const child = snapshot.val<Child>()
      if (snapshot.key && child) listener(snapshot.key, child)
    }
    attachListener(Listeners, kind, key, () => changesFrom(next + 1), {
      child_added: tell(onAdded),
      ...(onChanged && {child_changed: tell(onChanged)}),
    })
  }

  Listeners[kind][key] = claim
  const firstRead = run().catch(() => {
    if (isWanted()) delete Listeners[kind][key]
  })
  firstReads.set(claim, firstRead)
  return firstRead
}
