import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '../../store/useAppDispatch'
import {EventsFirebase} from '../EventsFirebase'
import {type EventsRootState, selectEventAttendance} from '../eventsSelectors'

/** Everybody's answers to an event, kept up to date from now on. */
export const useEventAttendance = (eventId: string) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    dispatch(EventsFirebase.AttachEventAttendanceListener(eventId))
  }, [dispatch, eventId])
  return useSelector((state: EventsRootState) => selectEventAttendance(state, eventId))
}
