import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {type EventsRootState, selectEventNotes} from '@/model/events/eventsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'

type NotesReader = {
  eventId: string
  /** whether the user is a host or an admin */
  isManager: boolean
  userId: string
}

/**
 * Subscribes hosts and admins to the attendees' notes. Former ones still have notes on their device: the
 * database refuses them the listener, which then removes these.
 */
export const useNotesListener = ({eventId, isManager, userId}: NotesReader) => {
  const dispatch = useAppDispatch()
  const hasNotesOfOthers = useSelector((state: EventsRootState) =>
    Object.keys(selectEventNotes(state, eventId)).some(id => id !== userId),
  )
  useEffect(() => {
    if (isManager || hasNotesOfOthers)
      dispatch(EventsFirebase.EventNotesListener_ForEvent({eventId, userId}))
  }, [dispatch, eventId, hasNotesOfOthers, isManager, userId])
}
