import type {DatabaseEvent, DatabaseQuery, DatabaseSnapshot} from './FirebaseDatabase'
import type {FirebaseDatabaseError} from './FirebaseDatabaseError'
import type {ListenerEntries, ListenerRegistry} from './Listeners'

type Handlers = Partial<Record<DatabaseEvent, (snapshot: DatabaseSnapshot) => void>>

const events: readonly DatabaseEvent[] = ['value', 'child_added', 'child_changed', 'child_removed']

/**
 * Attaches one listener per kind and key; does nothing if it is already attached. After an error, the entry
 * is removed so that a later call can try again, and `onError` is called once.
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
    // The listener's other event types have failed too.
    target.off()
    if (entries()[key] === target) delete entries()[key]
    onError?.(error)
  }
  for (const event of events) {
    const handler = handlers[event]
    if (handler) target.on(event, handler, fail)
  }
}
