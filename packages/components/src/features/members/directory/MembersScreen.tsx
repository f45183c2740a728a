import {useEffect} from 'react'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {AllMembers} from './AllMembers'

/** Whoever has seen who is here wants to hear from them. */
export function MembersScreen() {
  const dispatch = useAppDispatch()
  useEffect(() => {
    const timer = setTimeout(
      () => void dispatch(NotificationsService.requestPermissionsWithPrompt('JOINED_FIRST_GROUP')),
      2000,
    )
    return () => clearTimeout(timer)
  }, [dispatch])
  return <AllMembers />
}
