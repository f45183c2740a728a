import {useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {RsvpStatus} from '@/model/events/eventRecords'
import {
  getPendingType,
  getWaitlistInfo,
  isLockedByPayment,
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
  // Whoever only looks at another type finds their guests again at the first.
  const [guests, setGuests] = useState({all: state.pendingGuests, kept: state.pendingGuests})
  const select = (status: RsvpStatus, registrationTypeId: string) => {
    const event = events[status]
    if (event) logger.logEvent(event, {eventId: state.event.eventId ?? '', registrationTypeId})
    const type = getPendingType({...state, pendingNewRegistrationTypeId: registrationTypeId})
    const limit = type?.guestSettings ? type.guestSettings.max || Infinity : 0
    const all = state.pendingGuests === guests.kept ? guests.all : state.pendingGuests
    const kept = keepGuests(all, limit)
    setGuests({all, kept})
    change({
      pendingGuests: kept,
      pendingNewRegistrationTypeId: registrationTypeId,
      pendingNewRsvpState: status,
    })
  }
  const isForWaitlist =
    state.pendingNewRsvpState === RsvpStatus.GOING && getWaitlistInfo(state)?.waits === true
  return (
    <RegistrationNavContainer
      buttonLabel={isForWaitlist ? t('shared:joinWaitlist') : undefined}
      disabled={state.pendingNewRsvpState === RsvpStatus.NONE || isLockedByPayment(state)}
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
  return isLockedByPayment(state) || others.length > 0 || only?.goingStatus !== RsvpStatus.GOING
}
