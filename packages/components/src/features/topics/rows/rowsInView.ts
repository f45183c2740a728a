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

/**
 * Tells rows whether the person can see them. A list draws far more rows than that, and each would
 * load what it holds.
 */
export const RowsInViewContext = createContext(createRowsInView())

/** For a list: its keys are the rows' ids, and `update` hears which of them are viewable. */
export const useRowsInView = (isListShown: boolean) => {
  const [rows] = useState(createRowsInView)
  // The press that opens or covers the list is answered before its rows load or let go.
  const isShown = useDeferredValue(isListShown)
  useEffect(() => rows.show(isShown), [isShown, rows])
  return rows
}

export const useIsRowInView = (key: string) => {
  const rows = useContext(RowsInViewContext)
  return useSyncExternalStore(rows.subscribe, () => rows.has(key))
}
