/*
 * Tracks which mounted components hold a condition. useHold enters the component's id while isOn
 * is true and removes it on unmount; useIsHeld follows the shared set through the listeners.
 */
import {useEffect, useId, useSyncExternalStore} from 'react'

/** Something that is so as long as any part of the screen says so. */
export const createHolds = () => {
  const holders = new Set<string>()
  const listeners = new Set<() => void>()
  const change = (apply: () => void) => {
    apply()
    for (const listener of listeners) listener()
  }
  const subscribe = (listener: () => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  return {
    useHold: (isOn: boolean) => {
      const id = useId()
      useEffect(() => {
        if (!isOn) return undefined
        change(() => holders.add(id))
        return () => change(() => holders.delete(id))
      }, [id, isOn])
    },
    // The snapshot is a boolean, so a second holder re-renders no reader.
    useIsHeld: () => useSyncExternalStore(subscribe, () => holders.size > 0),
  }
}
