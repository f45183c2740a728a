import {useEffect, useRef} from 'react'
import {lookTime} from './lookTime'

/**
 * For a button that undoes what it did: whether whoever presses now has seen how things stand. They
 * may have changed just before, by an earlier press or on another phone.
 */
export const useSeenState = (state: unknown) => {
  const lastChange = useRef({at: -Infinity, state})
  useEffect(() => {
    if (lastChange.current.state !== state) lastChange.current = {at: performance.now(), state}
  }, [state])
  return () => performance.now() - lastChange.current.at > lookTime
}
