import {useId, useLayoutEffect, useSyncExternalStore} from 'react'
import {createListeners} from './createListeners'

/**
 * A flag that any number of components can set. It is set as long as at least one of them sets it.
 */
export const createSharedFlag = () => {
  const setters = new Set<string>()
  const listeners = createListeners()
  const change = (apply: () => void) => {
    apply()
    listeners.notify()
  }
  const isSet = () => setters.size > 0
  return {
    isSet,
    subscribe: listeners.subscribe,
    useSetFlag: (isOn: boolean) => {
      const id = useId()
      // A layout effect, so that a flag ends together with its component: what replaces that would still find it set.
      useLayoutEffect(() => {
        if (!isOn) return undefined
        change(() => setters.add(id))
        return () => change(() => setters.delete(id))
      }, [id, isOn])
    },
    useIsSet: () => useSyncExternalStore(listeners.subscribe, isSet),
  }
}
