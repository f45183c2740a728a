import {useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {RsvpStatus} from '@/model/events/eventRecords'
import {
  getPendingType,
  getWaitlistInfo,
  isLockedByPayment,
  limitGuests,
  listGuests,
} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import type {GandroStepComponentProps} from '@/ui/flow/GandroStep'
import {NewPalette} from '@/ui/look/palette'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PlaceLossWarning} from './PlaceLossWarning'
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

/** Lets the user choose an RSVP option. */
export function RegistrationStep({screenName, visible}: GandroStepComponentProps) {
  const logger = useLoggingService()
  const {change, state} = useRegistrationFlow()
  const {t} = useTranslation()
  // Restores removed guests when the user switches back to a type that allows them.
  const [guests, setGuests] = useState({all: state.pendingGuests, kept: state.pendingGuests})
  const select = (status: RsvpStatus, registrationTypeId: string) => {
    const event = events[status]
    if (event) logger.logEvent(event, {eventId: state.event.eventId ?? '', registrationTypeId})
    const all = state.pendingGuests === guests.kept ? guests.all : state.pendingGuests
    const kept = limitGuests({...state, pendingNewRegistrationTypeId: registrationTypeId}, all)
    setGuests({all, kept})
    change({
      pendingGuests: kept,
      pendingNewRegistrationTypeId: registrationTypeId,
      pendingNewRsvpState: status,
    })
  }
  const isGoing = state.pendingNewRsvpState === RsvpStatus.GOING
  const isForWaitlist = isGoing && getWaitlistInfo(state)?.waits === true
  const removedCount =
    isGoing && state.pendingGuests === guests.kept
      ? listGuests(guests.all).length - listGuests(guests.kept).length
      : 0
  return (
    <RegistrationNavContainer
      bottomElement={
        <>
          <PlaceLossWarning />
          {removedCount > 0 && (
            <ZorviTypography color={NewPalette.error.base} role="alert" variant="body2-medium">
              {t('events:guestsRemoved', {count: removedCount})}
            </ZorviTypography>
          )}
        </>
      }
      buttonLabel={isForWaitlist ? t('shared:joinWaitlist') : undefined}
      // The last place of the chosen type may be taken meanwhile.
      disabled={!getPendingType(state) || isLockedByPayment(state)}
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

/** Skipped if the event has only one option, which is attending, unless a payment locks the registration. */
RegistrationStep.shouldShow = async (state: RegistrationFlowState) => {
  const [only, ...others] = [...state.registrationTypes, ...(state.fullTypes ?? [])]
  return isLockedByPayment(state) || others.length > 0 || only?.goingStatus !== RsvpStatus.GOING
}
