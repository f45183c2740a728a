import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {NetPromoterScoreSurveyOverlay} from '@/features/content/survey/NetPromoterScoreSurveyOverlay'
import {WhatsNewModal} from '@/features/content/whatsNew/WhatsNewModal'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {
  IncrementCommunityInteraction,
  IncrementUserImpression,
  IncrementUserInteraction,
} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {ACTION_HIDE_NPS_BANNER} from '@/model/auth/surveysSlice'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {NotificationsFirebase} from '@/model/notifications/NotificationsFirebase'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useDemo} from '@/ui/demo/DemoContext'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {InAppNotificationType, IsGroupBasedInAppNotification} from './chooseBanner'
import {PureInAppNotification} from './PureInAppNotification'
import {type Banner, useBanner} from './useBanner'
import {useBannerAction} from './useBannerAction'

/** A banner above the group's tab bar, for messages that are too urgent for the inbox. */
export function InAppNotification() {
  return useDemo().isDemo ? null : <CurrentBanner />
}

const getEventProperties = ({sent, type}: Banner) =>
  sent ? {notificationId: sent.id, type: sent.type ?? 'Unknown'} : {type}

function CurrentBanner() {
  const {E2E_TEST_MODE} = useZorviConfig()
  const logger = useLoggingService()
  const banner = useBanner()
  const {sent, type} = banner
  const [isClosed, setIsClosed] = useState(false)
  const [isSurveyOpen, setIsSurveyOpen] = useState(false)
  const [isWhatsNewOpen, setIsWhatsNewOpen] = useState(false)
  const hasSurveyOpened = useHasOpened(isSurveyOpen)
  const hasWhatsNewOpened = useHasOpened(isWhatsNewOpen)
  const isHiddenInTests =
    type === InAppNotificationType.NPS_SURVEY || type === InAppNotificationType.WHATS_NEW
  const isShown =
    !isClosed &&
    (sent !== null || type !== InAppNotificationType.NONE) &&
    !(E2E_TEST_MODE && isHiddenInTests)

  const logImpression = useEffectEvent(() =>
    logger.logEvent(AnalyticsEvent.InAppNotification_Impression, getEventProperties(banner)),
  )
  useEffect(() => {
    if (isShown) logImpression()
  }, [isShown, sent?.id, type])

  const recordInteraction = useRecordInteraction(banner, () => setIsClosed(true))
  const runAction = useBannerAction()
  const press = () => {
    logger.logEvent(AnalyticsEvent.InAppNotification_Pressed, getEventProperties(banner))
    if (type === InAppNotificationType.NPS_SURVEY) setIsSurveyOpen(true)
    if (type === InAppNotificationType.WHATS_NEW) setIsWhatsNewOpen(true)
    runAction(banner)
    if (sent || type === InAppNotificationType.WHATS_NEW) recordInteraction()
  }
  const dismiss = useDismissal(banner, recordInteraction)

  return (
    <>
      <PureInAppNotification
        banner={banner}
        isShown={isShown}
        onDismiss={dismiss}
        onPress={press}
      />
      {/* Both stay open until the user closes them, even if a more urgent banner arrives. */}
      {hasSurveyOpened && (
        <NetPromoterScoreSurveyOverlay
          onClose={() => setIsSurveyOpen(false)}
          visible={isSurveyOpen}
        />
      )}
      {hasWhatsNewOpened && (
        <WhatsNewModal onDismiss={() => setIsWhatsNewOpen(false)} visible={isWhatsNewOpen} />
      )}
    </>
  )
}

/** Records the user's interaction and hides the banner until the component remounts. */
const useRecordInteraction = ({sent, type}: Banner, onRecorded: () => void) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {communityId} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  return () => {
    // Hides the banner before the write: offline it stays pending, and the next banner would appear.
    onRecorded()
    if (!sent) {
      void dispatch(
        IsGroupBasedInAppNotification(type)
          ? IncrementCommunityInteraction(communityId, type)
          : IncrementUserInteraction(type),
      )
      return
    }
    NotificationsFirebase.UpdateLastInteraction({notificationId: sent.id ?? '', userId}).catch(
      (error: unknown) => logger.logError(error, 'failed to record a banner’s press'),
    )
  }
}

const useDismissal = (banner: Banner, recordInteraction: () => void) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  return () => {
    logger.logEvent(AnalyticsEvent.InAppNotification_Dismissed, getEventProperties(banner))
    if (banner.type === InAppNotificationType.NPS_SURVEY) {
      dispatch(ACTION_HIDE_NPS_BANNER())
      logger.logEvent(AnalyticsEvent.SURVEY_NPS_DISMISS)
    }
    if (banner.type === InAppNotificationType.WHATS_NEW) {
      void dispatch(IncrementUserImpression('WhatsNewModal'))
      // Counted twice, here and in `recordInteraction`: that distinguishes dismissals from presses.
      void dispatch(IncrementUserInteraction(banner.type))
    }
    recordInteraction()
  }
}
