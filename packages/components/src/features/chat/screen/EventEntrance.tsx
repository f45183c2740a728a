import {type ReactNode, useContext} from 'react'
import {TestId} from '../../../ui/testIds/TestId'
import {RsvpButton} from '../../eventPage/RsvpButton'
import {ActiveEventContext} from '../../events/activeEvent/ActiveEventContext'
import {RsvpStatus} from '../../events/eventRecords'
import {RegistrationFlow} from '../../registration/RegistrationFlow'
import {ThreadTypeUtils} from '../threadTypes'
import {ChatScreenContext} from './ChatScreenContext'

/** The chat of an event opens to those who come: the others answer first. */
export function EventEntrance({children}: {children: ReactNode}) {
  const {threadType, userId} = useContext(ChatScreenContext)
  const [{event, eventAttendance}] = useContext(ActiveEventContext)
  if (!ThreadTypeUtils.IsEvent(threadType)) return children
  const {going = RsvpStatus.NONE, hosting, registrationTypeId} = eventAttendance?.[userId] ?? {}
  const isHost = hosting || event?.hostUserIds?.[userId]
  const isAsked = going === RsvpStatus.NOT_GOING || (going === RsvpStatus.NONE && !isHost)
  if (!isAsked) return children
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
  if (!ThreadTypeUtils.IsEvent(threadType)) return null
  return (
    <RegistrationFlow
      eventId={threadId}
      onDismiss={() => change({showRegistrationFlow: false})}
      visible={showRegistrationFlow}
    />
  )
}
