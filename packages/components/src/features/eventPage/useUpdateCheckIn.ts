import {useContext, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsErrorWasHandled} from '@/model/data/calls/FirebaseFunctionsError'
import {refusalKey} from '@/model/data/calls/refusals'
import {useMinCodeVersion} from '@/model/device/useMinCodeVersion'
import {type EventAttendanceRecord, RsvpStatus} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

type CheckInOptions = {
  activeUserAttendance?: EventAttendanceRecord
  onSuccess?: () => void
  userId: string
}

/** Checks somebody in who comes, or out again; anybody else registers first. */
export const useUpdateCheckIn = ({activeUserAttendance, onSuccess, userId}: CheckInOptions) => {
  const logger = useLoggingService()
  const checkVersion = useMinCodeVersion()
  const showSnackbar = useShowSnackbar()
  const [{event, eventId}, change] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  const [busy, setBusy] = useState(false)

  const write = async () => {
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
      // The wish counts by itself, also of those who have yet to register.
      logger.logEvent(AnalyticsEvent.EVENTS_CHECK_IN, {checkedIn: true, eventId})
      if (activeUserAttendance?.going === RsvpStatus.GOING) void write()
      else if (!checkVersion(event?.minCodeVersion, true)) change({showRegistrationFlow: true})
    },
  }
}
