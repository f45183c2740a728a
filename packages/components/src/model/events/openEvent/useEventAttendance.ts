import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {EventsFirebase} from '../EventsFirebase'
import {type EventsRootState, selectEventAttendance} from '../eventsSelectors'

/** Everybody's answers to an event, kept up to date from now on. */
export const useEventAttendance = (eventId: string) => {
  const dispatch = useAppDispatch()
  const communityIds = useSelector(selectActiveUserCommunityIds)
  useEffect(() => {
    // Whoever joins the group meanwhile may see who comes.
    dispatch(EventsFirebase.AttachEventAttendanceListener(eventId))
  }, [communityIds, dispatch, eventId])
  return useSelector((state: EventsRootState) => selectEventAttendance(state, eventId))
}
