import {onlineManager} from '@tanstack/react-query'
import {useEffect, useState, useSyncExternalStore} from 'react'

/** Milliseconds: nobody who was inside waits until the waiting look would have to explain itself. */
const patience = 2000

const subscribe = (onChange: () => void) => onlineManager.subscribe(onChange)
const isOnline = () => onlineManager.isOnline()

/**
 * Without a line, or when its answers take too long, what the device last heard of a group has to do:
 * whoever was inside reads on.
 */
export const useIsDeviceTrusted = (communityId: string) => {
  const isConnected = useSyncExternalStore(subscribe, isOnline, isOnline)
  const [lateFor, setLateFor] = useState('')
  useEffect(() => {
    const timer = setTimeout(() => setLateFor(communityId), patience)
    return () => clearTimeout(timer)
  }, [communityId])
  return !isConnected || (communityId !== '' && lateFor === communityId)
}
