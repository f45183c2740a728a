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
  const {threadId, threadType, userId} = useContext(ChatScreenContext)
  const [{event, eventAttendance, showRegistrationFlow}, change] = useContext(ActiveEventContext)
  if (!ThreadTypeUtils.IsEvent(threadType)) return children
  const {going = RsvpStatus.NONE, hosting, registrationTypeId} = eventAttendance?.[userId] ?? {}
  const isHost = hosting || event?.hostUserIds?.[userId]
  const isAsked = going === RsvpStatus.NOT_GOING || (going === RsvpStatus.NONE && !isHost)
  return (
    <>
      {isAsked ? (
        <RsvpButton
          context="chat"
          event={event}
          going={going}
          registrationTypeId={registrationTypeId}
          testID={TestId.Event_RsvpButton}
        />
      ) : (
        children
      )}
      <RegistrationFlow
        eventId={threadId}
        onDismiss={() => change({showRegistrationFlow: false})}
        visible={showRegistrationFlow}
      />
    </>
  )
}
