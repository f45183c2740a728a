import {onlineManager} from '@tanstack/react-query'
import {useEffect, useState, useSyncExternalStore} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'

/** In ms; short enough that the loading screen needs no explanation. */
const loadTimeout = 2000

const subscribe = (onChange: () => void) => onlineManager.subscribe(onChange)
const isOnline = () => onlineManager.isOnline()

/**
 * Whether a group may be shown with cached data: while offline, or when loading takes too long.
 * Only applies to groups that the user is known to belong to, so not on a new device.
 */
export const useAcceptsCachedData = (communityId: string) => {
  const isConnected = useSyncExternalStore(subscribe, isOnline, isOnline)
  const [timedOutId, setTimedOutId] = useState('')
  const isMember = useSelector(selectActiveUserCommunityIds).includes(communityId)
  useEffect(() => {
    const timer = setTimeout(() => setTimedOutId(communityId), loadTimeout)
    return () => clearTimeout(timer)
  }, [communityId])
  return isMember && (!isConnected || timedOutId === communityId)
}
