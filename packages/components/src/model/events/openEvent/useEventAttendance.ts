import {useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {EventsFirebase} from '../EventsFirebase'
import {type EventsRootState, selectEventAttendance} from '../eventsSelectors'

/** All RSVPs to an event, or only the user's own if they may not see the others. Updates live. */
export const useEventAttendance = (eventId: string) => {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const userId = useSelector(selectActiveUserId)
  const attendance = useSelector((state: EventsRootState) => selectEventAttendance(state, eventId))
  const ownAnswer = attendance?.[userId]?.going
  useEffect(() => {
    // Joining the group or registering can give the user access to the attendance.
    dispatch(EventsFirebase.AttachEventAttendanceListener(eventId))
  }, [communityIds, dispatch, eventId, ownAnswer, userId])
  useEffect(() => {
    // Non-members lose access to the attendance when they lose their place, so their own RSVP needs its own
    // listener.
    dispatch(EventsFirebase.AttachOwnRsvpListener(eventId, queryClient))
  }, [dispatch, eventId, queryClient, userId])
  return attendance
}
