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

/** The chat of an event opens to those who come: the others answer first. */
export function EventEntrance({children}: {children: ReactNode}) {
  const {threadId, threadType, userId} = useContext(ChatScreenContext)
  const [{event, eventAttendance}] = useContext(ActiveEventContext)
  const areAnswersKnown = useSelector(
    (state: EventsRootState) => selectAttendanceStatus(state, threadId) !== undefined,
  )
  if (!ThreadTypeUtils.IsEvent(threadType)) return children
  const answer = eventAttendance?.[userId]
  // Somebody may have answered on another device.
  if (!answer && !areAnswersKnown) return null
  const {going = RsvpStatus.NONE, hosting, registrationTypeId} = answer ?? {}
  const isHost = hosting || event?.hostUserIds?.[userId]
  const isAsked = going === RsvpStatus.NOT_GOING || (going === RsvpStatus.NONE && !isHost)
  if (!isAsked) return children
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

/** Goes on when the answer has opened the chat: its last steps come after that. */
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
