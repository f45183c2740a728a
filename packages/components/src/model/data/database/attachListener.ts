import type {DatabaseEvent, DatabaseQuery, DatabaseSnapshot} from './FirebaseDatabase'
import type {FirebaseDatabaseError} from './FirebaseDatabaseError'
import type {ListenerEntries, ListenerRegistry} from './Listeners'

type Handlers = Partial<Record<DatabaseEvent, (snapshot: DatabaseSnapshot) => void>>

const events: readonly DatabaseEvent[] = ['value', 'child_added', 'child_changed', 'child_removed']

/**
 * Attaches one listener a kind and key; asked again while it lives, it changes nothing. A refused
 * one leaves no entry, so that a later call starts afresh, and `onError` hears of it once.
 */
export const attachListener = <Kind extends string>(
  registry: ListenerRegistry<Kind>,
  kind: Kind,
  key: string,
  buildQuery: () => DatabaseQuery,
  handlers: Handlers,
  onError?: (error: FirebaseDatabaseError) => void,
) => {
  const entries = (): ListenerEntries => registry[kind]
  if (!key || entries()[key]) return
  const target = buildQuery()
  entries()[key] = target
  const fail = (error: FirebaseDatabaseError) => {
    // The other events of this listener were refused with it.
    target.off()
    if (entries()[key] === target) delete entries()[key]
    onError?.(error)
  }
  for (const event of events) {
    const handler = handlers[event]
    if (handler) target.on(event, handler, fail)
  }
}
