import {useContext, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {requestAppReview} from '@/model/device/appReview'
import {openAppSettings} from '@/model/device/openAppSettings'
import {useAddToCalendar} from '@/model/events/calendar/AddToCalendar'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'

/** Waits for the registration to close, in ms. */
const reviewDelay = 500

const useReviewModalTrigger = () => {
  const logger = useLoggingService()
  return async () => {
    const isLaunched = await requestAppReview()
    if (isLaunched) logger.logEvent(AnalyticsEvent.InAppReview_Launched, {context: 'AddToCalendar'})
  }
}

/**
 * `save` opens the device's calendar form. Call it directly in the press handler: in a browser the form is a
 * window, and Firefox crashes the app if a window opens during rendering.
 */
export const useSaveEventToCalendar = (onSuccess?: () => void) => {
  const logger = useLoggingService()
  const calendar = useAddToCalendar()
  const [{event}] = useContext(ActiveEventContext)
  const askForReview = useReviewModalTrigger()
  const [hasFailed, setHasFailed] = useState(false)
  const [isRefused, setIsRefused] = useState(false)

  const save = async () => {
    if (!event || !calendar) return
    logger.logEvent(AnalyticsEvent.EVENTS_COPY_TO_CALENDAR_YES)
    try {
      const {action} = await calendar.presentDialog(event, logger)
      if (action === 'CANCELED') return
      onSuccess?.()
      setTimeout(() => void askForReview(), reviewDelay)
    } catch (error) {
      if (error instanceof Error && error.message === 'permissionNotGranted') {
        setIsRefused(true)
        return
      }
      logger.logError(error, 'error saving event to calendar')
      setHasFailed(true)
    }
  }
  return {hasFailed, isRefused, save: () => void save(), setHasFailed, setIsRefused}
}

/** Shows the errors of `useSaveEventToCalendar`. */
export function SaveEventToCalendarDialog({
  saving: {hasFailed, isRefused, setHasFailed, setIsRefused},
}: {
  saving: ReturnType<typeof useSaveEventToCalendar>
}) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const openSettings = () => {
    logger.logEvent(AnalyticsEvent.App_SystemSettings, {permission: 'calendar'})
    void openAppSettings()
  }
  return (
    <>
      <ZorviAlert
        onDismiss={() => setHasFailed(false)}
        text={hasFailed ? [t('shared:genericErrorShort'), t('events:calendarFailed')] : null}
      />
      <ZorviDialog
        actions={[
          {label: t('shared:notNow')},
          {label: t('shared:settings'), onPress: openSettings},
        ]}
        body={t('events:calendarPermission')}
        onDismiss={() => setIsRefused(false)}
        title={t('events:calendarPermissionTitle')}
        visible={isRefused}
      />
    </>
  )
}
