import {onlineManager} from '@tanstack/react-query'
import {useEffect, useState, useSyncExternalStore} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'

/** Milliseconds: nobody who was inside waits until the waiting look would have to explain itself. */
const patience = 2000

const subscribe = (onChange: () => void) => onlineManager.subscribe(onChange)
const isOnline = () => onlineManager.isOnline()

/**
 * Without a line, or when its answers take too long, what the device last heard of a group has to do:
 * whoever was inside reads on. A new phone has heard of no group yet.
 */
export const useIsDeviceTrusted = (communityId: string) => {
  const isConnected = useSyncExternalStore(subscribe, isOnline, isOnline)
  const [lateFor, setLateFor] = useState('')
  const isMember = useSelector(selectActiveUserCommunityIds).includes(communityId)
  useEffect(() => {
    const timer = setTimeout(() => setLateFor(communityId), patience)
    return () => clearTimeout(timer)
  }, [communityId])
  return isMember && (!isConnected || lateFor === communityId)
}
