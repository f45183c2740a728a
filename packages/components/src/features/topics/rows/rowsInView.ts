import {
  createContext,
  useContext,
  useDeferredValue,
  useEffect,
  useState,
  useSyncExternalStore,
} from 'react'
import {createListeners} from '@/model/store/createListeners'

const createRowsInView = () => {
  const listeners = createListeners()
  let isListShown = false
  let keys: ReadonlySet<string> = new Set()
  return {
    has: (key: string) => isListShown && keys.has(key),
    show: (isShown: boolean) => {
      isListShown = isShown
      listeners.notify()
    },
    subscribe: listeners.subscribe,
    update: ({viewableItems}: {viewableItems: readonly {key: string}[]}) => {
      keys = new Set(viewableItems.map(({key}) => key))
      listeners.notify()
    },
  }
}

/** Tells rows whether they are visible. A list renders many more rows, and each would load its data. */
export const RowsInViewContext = createContext(createRowsInView())

/** For lists: pass `update` to `onViewableItemsChanged`, and use the rows' ids as keys. */
export const useRowsInView = (isListShown: boolean) => {
  const [rows] = useState(createRowsInView)
  // Deferred, so that opening or covering the list isn't delayed by all rows loading or unsubscribing.
  const isShown = useDeferredValue(isListShown)
  useEffect(() => rows.show(isShown), [isShown, rows])
  return rows
}

export const useIsRowInView = (key: string) => {
  const rows = useContext(RowsInViewContext)
  return useSyncExternalStore(rows.subscribe, () => rows.has(key))
}
