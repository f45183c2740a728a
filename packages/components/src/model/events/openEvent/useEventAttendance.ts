import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {EventsFirebase} from '../EventsFirebase'
import {type EventsRootState, selectEventAttendance} from '../eventsSelectors'

/** Everybody's answers to an event, or the person's own alone, kept up to date from now on. */
export const useEventAttendance = (eventId: string) => {
  const dispatch = useAppDispatch()
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const userId = useSelector(selectActiveUserId)
  const attendance = useSelector((state: EventsRootState) => selectEventAttendance(state, eventId))
  const ownAnswer = attendance?.[userId]?.going
  useEffect(() => {
    // Whoever joins the group or registers meanwhile may see who comes.
    dispatch(EventsFirebase.AttachEventAttendanceListener(eventId))
  }, [communityIds, dispatch, eventId, ownAnswer, userId])
  useEffect(() => {
    // Guests from outside lose the list with their place, of which the list then tells nothing.
    dispatch(EventsFirebase.AttachOwnRsvpListener(eventId))
  }, [dispatch, eventId, userId])
  return attendance
}
