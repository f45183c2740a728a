import {useEffect} from 'react'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {AllMembers} from './AllMembers'

/** Opening the member list asks for the permission to send notifications. */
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
