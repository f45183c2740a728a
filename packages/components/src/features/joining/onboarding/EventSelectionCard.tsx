import {useContext, useState} from 'react'
import {useSelector} from 'react-redux'
import {NewEventCard} from '@/features/events/cards/NewEventCard'
import {RegistrationFlow} from '@/features/registration/RegistrationFlow'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {RsvpStatus} from '@/model/events/eventRecords'
import {FirebaseRemoveRsvp} from '@/model/events/EventsFirebase'
import {type EventsRootState, selectEventAttendance} from '@/model/events/eventsSelectors'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {getCancellationRefusalTextKey} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

type EventSelectionCardProps = {
  buttonTestID: string
  eventId: string
  /** Called on every press of the button. */
  onChange: () => void
  testID: string
}

/** An event with a button to register, or to cancel the registration. */
export function EventSelectionCard({
  buttonTestID,
  eventId,
  onChange,
  testID,
}: EventSelectionCardProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const dispatchSnackbar = useSnackbarDispatch()
  const showSnackbar = useShowSnackbar()
  const [{hasAlreadyPaid, showRegistrationFlow}, changeEventScreen] = useContext(ActiveEventContext)
  const userId = useSelector(selectActiveUserId)
  const response = useSelector(
    (state: EventsRootState) => selectEventAttendance(state, eventId)?.[userId],
  )
  // Canceling would delete the invitation or answer of users who haven't registered.
  const isUnregistered =
    response?.going === RsvpStatus.INVITED || response?.going === RsvpStatus.NOT_GOING
  const attendance = isUnregistered && !response.hosting ? undefined : response
  const [isCancelling, setIsCancelling] = useState(false)

  const cancel = async () => {
    setIsCancelling(true)
    // Clears the error of another event.
    dispatchSnackbar({type: 'clearFailure'})
    logger.logEvent(AnalyticsEvent.Event_CancelRegistration, {eventId})
    try {
      await FirebaseRemoveRsvp(logger, {eventId, userId})
    } catch (error) {
      logger.logError(error, 'removing RSVP for event', {eventId, userId})
      showSnackbar({
        text: t(getCancellationRefusalTextKey(error, hasAlreadyPaid)),
        variant: 'danger',
      })
    }
    setIsCancelling(false)
  }

  const labelKey = attendance ? 'shared:cancel' : 'events:rsvpRegister'
  return (
    <>
      <NewEventCard
        eventId={eventId}
        height={100}
        rightElement={
          <NewZorviButton
            busy={isCancelling}
            debounce={false}
            label={t(attendance?.hosting ? 'events:youAreHosting' : labelKey)}
            mode={attendance ? 'outlined' : 'contained'}
            onPress={() => {
              if (!attendance) changeEventScreen({showRegistrationFlow: true})
              else if (!attendance.hosting) void cancel()
              onChange()
            }}
            size="tiny"
            testID={buttonTestID}
          />
        }
        testID={testID}
      />
      <RegistrationFlow
        eventId={eventId}
        ignoresAnswer
        onDismiss={() => changeEventScreen({showRegistrationFlow: false})}
        visible={showRegistrationFlow}
      />
    </>
  )
}
