import {useContext, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsErrorWasHandled} from '@/model/data/calls/FirebaseFunctionsError'
import {refusalKey} from '@/model/data/calls/refusals'
import {useMinCodeVersion} from '@/model/device/useMinCodeVersion'
import {type EventAttendanceRecord, RsvpStatus} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {HasEventEnded} from '@/model/events/rules/eventTimes'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

type CheckInOptions = {
  activeUserAttendance?: EventAttendanceRecord
  onSuccess?: () => void
  userId: string
}

/** Checks a registered user in or out. Opens the registration flow for everybody else. */
export const useUpdateCheckIn = ({activeUserAttendance, onSuccess, userId}: CheckInOptions) => {
  const logger = useLoggingService()
  const checkVersion = useMinCodeVersion()
  const showSnackbar = useShowSnackbar()
  const [{event, eventId}, change] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  const [busy, setBusy] = useState(false)

  const updateCheckIn = async () => {
    const checkedIn = !activeUserAttendance?.checkedIn
    logger.logEvent(AnalyticsEvent.EVENTS_CHECK_IN, {checkedIn, eventId})
    setBusy(true)
    try {
      await EventsFirebase.UpdateEventCheckIn({checkedIn, eventId, logger, memberId: userId})
      onSuccess?.()
    } catch (error) {
      logger.logError(error, 'failed to check in/out member', {eventId})
      if (!FirebaseFunctionsErrorWasHandled(error)) {
        showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
      }
    }
    setBusy(false)
  }
  return {
    busy,
    onCheckIn: () => {
      // Also logged if the user has to register first.
      logger.logEvent(AnalyticsEvent.EVENTS_CHECK_IN, {checkedIn: true, eventId})
      if (activeUserAttendance?.going === RsvpStatus.GOING) void updateCheckIn()
      else if (!checkVersion(event?.minCodeVersion, true)) {
        // Check-in never closes, people still open the links of old events, and then there are no refunds.
        const needsWarning = IsPaidEvent(event) && HasEventEnded(event)
        change(needsWarning ? {pastEventWarningVisible: true} : {showRegistrationFlow: true})
      }
    },
  }
}
