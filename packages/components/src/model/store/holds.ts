import {useEffect, useId, useSyncExternalStore} from 'react'
import {createListeners} from './createListeners'

/** Something that is so as long as any part of the screen says so. */
export const createHolds = () => {
  const holders = new Set<string>()
  const listeners = createListeners()
  const change = (apply: () => void) => {
    apply()
    listeners.tell()
  }
  const isHeld = () => holders.size > 0
  return {
    isHeld,
    subscribe: listeners.subscribe,
    useHold: (isOn: boolean) => {
      const id = useId()
      useEffect(() => {
        if (!isOn) return undefined
        change(() => holders.add(id))
        return () => change(() => holders.delete(id))
      }, [id, isOn])
    },
    useIsHeld: () => useSyncExternalStore(listeners.subscribe, isHeld),
  }
}
