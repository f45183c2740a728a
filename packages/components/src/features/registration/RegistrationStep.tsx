import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {RsvpStatus} from '@/model/events/eventRecords'
import {
  findPendingType,
  findQueue,
  isBilled,
  listGuests,
  type PendingGuests,
} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import type {GandroStepComponentProps} from '@/ui/flow/GandroStep'
import {TestId} from '@/ui/testIds/TestId'
import {type RegistrationFlowState, useRegistrationFlow} from './RegistrationFlowContext'
import {RegistrationNavContainer} from './RegistrationNavContainer'
import {RsvpOptionsMenu} from './RsvpOptionsMenu'

const events = {
  [RsvpStatus.GOING]: AnalyticsEvent.EVENTS_RSVP_JOINING,
  [RsvpStatus.INTERESTED]: AnalyticsEvent.EVENTS_RSVP_INTERESTED,
  [RsvpStatus.INVITED]: undefined,
  [RsvpStatus.NONE]: undefined,
  [RsvpStatus.NOT_GOING]: AnalyticsEvent.EVENTS_RSVP_NOT_JOINING,
}

/** A type that takes no guests, or fewer, leaves out those who came last. */
const keepGuests = (guests: PendingGuests, limit: number): PendingGuests => {
  const dropped = listGuests(guests).slice(limit)
  return {...guests, ...Object.fromEntries(dropped.map(({id}) => [id, null]))}
}

/** Asks for the answer to the event. */
export function RegistrationStep({screenName, visible}: GandroStepComponentProps) {
  const logger = useLoggingService()
  const {change, state} = useRegistrationFlow()
  const {t} = useTranslation()
  const select = (status: RsvpStatus, registrationTypeId: string) => {
    const event = events[status]
    if (event) logger.logEvent(event, {eventId: state.event.eventId ?? '', registrationTypeId})
    const type = findPendingType({...state, pendingNewRegistrationTypeId: registrationTypeId})
    const limit = type?.guestSettings ? type.guestSettings.max || Infinity : 0
    change({
      pendingGuests: keepGuests(state.pendingGuests, limit),
      pendingNewRegistrationTypeId: registrationTypeId,
      pendingNewRsvpState: status,
    })
  }
  const isForWaitlist =
    state.pendingNewRsvpState === RsvpStatus.GOING && findQueue(state)?.waits === true
  return (
    <RegistrationNavContainer
      buttonLabel={isForWaitlist ? t('shared:joinWaitlist') : undefined}
      disabled={state.pendingNewRsvpState === RsvpStatus.NONE || isBilled(state)}
      screen={screenName}
      testIdNext={TestId.EventRegistration_Registration_Next}
    >
      <RsvpOptionsMenu
        activeUserRegistrationTypeId={state.pendingNewRegistrationTypeId}
        context="eventRegistrationFlow"
        onSelect={select}
        visible={visible}
      />
    </RegistrationNavContainer>
  )
}

/** With one way to come there is nothing to choose, but what was paid for is shown. */
RegistrationStep.shouldShow = async (state: RegistrationFlowState) => {
  const [only, ...others] = state.registrationTypes
  return isBilled(state) || others.length > 0 || only?.goingStatus !== RsvpStatus.GOING
}
