import {useEffect, useRef} from 'react'
import {minimumViewTime} from './minimumViewTime'

/**
 * For toggles: returns a function that says whether `state` has been unchanged long enough for the user to
 * have seen it. It may have just changed by an earlier press or on another device.
 */
export const useHasSeenState = (state: unknown) => {
  const lastChange = useRef({at: -Infinity, state})
  useEffect(() => {
    if (lastChange.current.state !== state) lastChange.current = {at: performance.now(), state}
  }, [state])
  return () => performance.now() - lastChange.current.at > minimumViewTime
}
