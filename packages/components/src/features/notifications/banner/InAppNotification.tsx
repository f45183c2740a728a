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

/** One line above the buttons of a group's tabs, for what can't wait for the inbox. */
export function InAppNotification() {
  return useDemo().isDemo ? null : <CurrentBanner />
}

const describe = ({sent, type}: Banner) =>
  sent ? {notificationId: sent.id, type: sent.type ?? 'Unknown'} : {type}

function CurrentBanner() {
  const {E2E_TEST_MODE} = useZorviConfig()
  const logger = useLoggingService()
  const banner = useBanner()
  const {sent, type} = banner
  const [isClosed, setIsClosed] = useState(false)
  const [isSurveyOpen, setIsSurveyOpen] = useState(false)
  const [isNewsOpen, setIsNewsOpen] = useState(false)
  const isSurveyNeeded = useHasOpened(isSurveyOpen)
  const isNewsNeeded = useHasOpened(isNewsOpen)
  const isForTests =
    type === InAppNotificationType.NPS_SURVEY || type === InAppNotificationType.WHATS_NEW
  const isShown =
    !isClosed &&
    (sent !== null || type !== InAppNotificationType.NONE) &&
    !(E2E_TEST_MODE && isForTests)

  const noteImpression = useEffectEvent(() =>
    logger.logEvent(AnalyticsEvent.InAppNotification_Impression, describe(banner)),
  )
  useEffect(() => {
    if (isShown) noteImpression()
  }, [isShown, sent?.id, type])

  const recordInteraction = useRecordInteraction(banner, () => setIsClosed(true))
  const runAction = useBannerAction()
  const press = () => {
    logger.logEvent(AnalyticsEvent.InAppNotification_Pressed, describe(banner))
    if (type === InAppNotificationType.NPS_SURVEY) setIsSurveyOpen(true)
    if (type === InAppNotificationType.WHATS_NEW) setIsNewsOpen(true)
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
      {/* Both stay until they are closed, whatever more urgent comes meanwhile. */}
      {isSurveyNeeded && (
        <NetPromoterScoreSurveyOverlay
          onClose={() => setIsSurveyOpen(false)}
          visible={isSurveyOpen}
        />
      )}
      {isNewsNeeded && (
        <WhatsNewModal onDismiss={() => setIsNewsOpen(false)} visible={isNewsOpen} />
      )}
    </>
  )
}

/** Counts that the banner had its effect; then it is gone for as long as this bar stands. */
const useRecordInteraction = ({sent, type}: Banner, onRecorded: () => void) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {communityId} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  return () => {
    // At once: without a network the record waits, and another banner would take the place.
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
    logger.logEvent(AnalyticsEvent.InAppNotification_Dismissed, describe(banner))
    if (banner.type === InAppNotificationType.NPS_SURVEY) {
      dispatch(ACTION_HIDE_NPS_BANNER())
      logger.logEvent(AnalyticsEvent.SURVEY_NPS_DISMISS)
    }
    if (banner.type === InAppNotificationType.WHATS_NEW) {
      void dispatch(IncrementUserImpression('WhatsNewModal'))
      // Counted here and below: the counter tells those who closed the news from those who read them.
      void dispatch(IncrementUserInteraction(banner.type))
    }
    recordInteraction()
  }
}
