import {type ReactNode, useContext} from 'react'
import {useSelector} from 'react-redux'
import {RsvpButton} from '@/features/eventPage/RsvpButton'
import {RegistrationFlow} from '@/features/registration/RegistrationFlow'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ThreadTypeUtils} from '@/model/chat/threadTypes'
import {RsvpStatus} from '@/model/events/eventRecords'
import {type EventsRootState, selectAttendanceStatus} from '@/model/events/eventsSelectors'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {TestId} from '@/ui/testIds/TestId'

/** In an event's chat, shows the RSVP button instead of the children until the user attends. */
export function EventRsvpGate({children}: {children: ReactNode}) {
  const {threadId, threadType, userId} = useContext(ChatScreenContext)
  const [{event, eventAttendance}] = useContext(ActiveEventContext)
  const isAttendanceLoaded = useSelector(
    (state: EventsRootState) => selectAttendanceStatus(state, threadId) !== undefined,
  )
  if (!ThreadTypeUtils.IsEvent(threadType)) return children
  const attendance = eventAttendance?.[userId]
  // Attendance hasn't loaded: the user may have answered on another device.
  if (!attendance && !isAttendanceLoaded) return null
  const {going = RsvpStatus.NONE, hosting, registrationTypeId} = attendance ?? {}
  const isHost = hosting || event?.hostUserIds?.[userId]
  const needsRsvp = going === RsvpStatus.NOT_GOING || (going === RsvpStatus.NONE && !isHost)
  if (!needsRsvp) return children
  if (event?.canceled) return null
  return (
    <RsvpButton
      context="chat"
      event={event}
      going={going}
      registrationTypeId={registrationTypeId}
      testID={TestId.Event_RsvpButton}
    />
  )
}

/**
 * The registration flow of the event. Rendered outside of `EventRsvpGate`, because its last steps follow
 * after the RSVP has opened the chat.
 */
export function ChatRegistrationFlow() {
  const {threadId, threadType} = useContext(ChatScreenContext)
  const [{showRegistrationFlow}, change] = useContext(ActiveEventContext)
  const isNeeded = useHasOpened(showRegistrationFlow)
  if (!isNeeded || !ThreadTypeUtils.IsEvent(threadType)) return null
  return (
    <RegistrationFlow
      eventId={threadId}
      onDismiss={() => change({showRegistrationFlow: false})}
      visible={showRegistrationFlow}
    />
  )
}
