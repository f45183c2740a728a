import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {Linking} from 'react-native'
import {ZorviAlert} from '../../ui/overlays/ZorviAlert'
import {ZorviDialog} from '../../ui/overlays/ZorviDialog'
import {useTranslation} from '../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../analytics/AnalyticsEvent'
import {useLoggingService} from '../analytics/LoggingContext'
import {requestAppReview} from '../data/appReview'
import {ActiveEventContext} from '../events/activeEvent/ActiveEventContext'
import {useAddToCalendar} from '../events/calendar/AddToCalendar'

type SaveEventToCalendarDialogProps = {
  onDismiss: () => void
  onSuccess?: () => void
  visible: boolean
}

const failure = [
  'Something went wrong',
  'We were unable to save this event to your calendar. Please try again or contact Zorvi Support',
]

/** Opens the device's own form each time it becomes visible; draws only what goes wrong. */
export function SaveEventToCalendarDialog(props: SaveEventToCalendarDialogProps) {
  const {onDismiss, onSuccess, visible} = props
  const logger = useLoggingService()
  const calendar = useAddToCalendar()
  const [{event}] = useContext(ActiveEventContext)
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
      void requestAppReview()
    } catch (error) {
      if (error instanceof Error && error.message === 'permissionNotGranted') {
        setIsRefused(true)
        return
      }
      logger.logError(error, 'error saving event to calendar')
      setAlert(failure)
    }
  })
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- the host asks by this value
    if (visible) void save()
  }, [visible])

  return (
    <>
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
      <ZorviDialog
        actions={[
          {label: t('shared:notNow')},
          {label: t('shared:openSettings'), onPress: () => void Linking.openSettings()},
        ]}
        body={t('events:calendarPermission')}
        onDismiss={() => setIsRefused(false)}
        title={t('events:addToCalendar')}
        visible={isRefused}
      />
    </>
  )
}
