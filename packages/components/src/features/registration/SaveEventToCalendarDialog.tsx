import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {Linking} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {requestAppReview} from '@/model/device/appReview'
import {useAddToCalendar} from '@/model/events/calendar/AddToCalendar'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'

type SaveEventToCalendarDialogProps = {
  onDismiss: () => void
  onSuccess?: () => void
  visible: boolean
}

/** The form closes first. */
const reviewDelay = 500

const useReviewModalTrigger = () => {
  const logger = useLoggingService()
  return async () => {
    const isLaunched = await requestAppReview()
    if (isLaunched) logger.logEvent(AnalyticsEvent.InAppReview_Launched, {context: 'AddToCalendar'})
  }
}

/** Opens the device's own form each time it becomes visible; draws only what goes wrong. */
export function SaveEventToCalendarDialog(props: SaveEventToCalendarDialogProps) {
  const {onDismiss, onSuccess, visible} = props
  const logger = useLoggingService()
  const calendar = useAddToCalendar()
  const [{event}] = useContext(ActiveEventContext)
  const askForReview = useReviewModalTrigger()
  const {t} = useTranslation()
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [isRefused, setIsRefused] = useState(false)

  const save = useEffectEvent(async () => {
    // One press saves once.
    onDismiss()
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
      setAlert([t('shared:genericErrorShort'), t('events:calendarFailed')])
    }
  })
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- the host asks by this value
    if (visible) void save()
  }, [visible])

  const openSettings = () => {
    logger.logEvent(AnalyticsEvent.App_SystemSettings, {permission: 'calendar'})
    void Linking.openSettings()
  }
  return (
    <>
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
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
