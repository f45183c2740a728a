import X from 'lucide-react-native/icons/x'
import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {Animated, Pressable, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '../../../config/ZorviConfigContext'
import {useDemo} from '../../../ui/demo/DemoContext'
import {useContentDimensions} from '../../../ui/layout/ContentDimensions'
import {Motion} from '../../../ui/look/Motion'
import {NewPalette} from '../../../ui/look/palette'
import {useIsNeeded} from '../../../ui/overlays/useIsNeeded'
import {TestId} from '../../../ui/testIds/TestId'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {TranslationEngine} from '../../../ui/translations/TranslationEngine'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {
  IncrementCommunityInteraction,
  IncrementUserImpression,
  IncrementUserInteraction,
} from '../../analytics/counters'
import {useLoggingService} from '../../analytics/LoggingContext'
import {selectActiveUserId} from '../../auth/authSelectors'
import {ACTION_HIDE_NPS_BANNER} from '../../auth/surveysSlice'
import {NetPromoterScoreSurveyOverlay} from '../../content/survey/NetPromoterScoreSurveyOverlay'
import {WhatsNewModal} from '../../content/whatsNew/WhatsNewModal'
import {requestAppReview} from '../../data/appReview'
import {CommunityContext} from '../../groups/CommunityContext'
import {PrimaryMembershipBadge} from '../../members/badges/PrimaryMembershipBadge'
import {useOpenRecordLink} from '../../navigation/useOpenRecordLink'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {useActiveUserPaidMembershipStatus} from '../../payments/paywall/useActiveUserPaidMembershipStatus'
import {selectFreeTrialNumDaysRemaining} from '../../payments/plans/planSelectors'
import {useAppDispatch} from '../../store/useAppDispatch'
import {type InAppNotificationRecord, Notification_InApp_Action} from '../inAppNotificationRecord'
import {NotificationsFirebase} from '../NotificationsFirebase'
import {useAppStore} from '../useAppStore'
import {InAppNotificationType, IsGroupBasedInAppNotification} from './chooseBanner'
import {type Banner, useBanner} from './useBanner'

const arrivalDelay = 1000
const tallBanner = 72
const lowBanner = 64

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
  const isSurveyNeeded = useIsNeeded(isSurveyOpen)
  const isNewsNeeded = useIsNeeded(isNewsOpen)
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

const useBannerAction = () => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const openLink = useOpenRecordLink()
  const {goToAppStore} = useAppStore()
  const {communityProfile} = useContext(CommunityContext)
  const {onStartMembership} = useActiveUserPaidMembershipStatus({communityProfile})
  const sell = () => onStartMembership('inAppNotification')
  const askForReview = async () => {
    const isLaunched = await requestAppReview()
    if (isLaunched) logger.logEvent(AnalyticsEvent.InAppReview_Launched, {context: 'Banner'})
  }
  const runSent = ({action, deepLink = '', url = ''}: InAppNotificationRecord) => {
    switch (action) {
      case Notification_InApp_Action.AppReview:
        return void askForReview()
      case Notification_InApp_Action.AppStore:
        return goToAppStore()
      case Notification_InApp_Action.DeepLink:
        return void openLink(deepLink, {above: true})
      case Notification_InApp_Action.MembershipSheet:
        return sell()
      case Notification_InApp_Action.Url:
        return void openLink(url)
      default:
        return undefined
    }
  }
  return ({sent, type}: Banner) => {
    if (sent) runSent(sent)
    switch (type) {
      case InAppNotificationType.INCOMPLETE_PAYMENTS:
      case InAppNotificationType.MEMBERSHIP_PAST_DUE:
        return navigation.goToMyPayments()
      case InAppNotificationType.MEMBERSHIP_FREE_TRIAL_REMINDER:
        return sell()
      default:
        return undefined
    }
  }
}

type Look = {isAlert?: boolean; line1?: string; line2?: string; testID?: string}

const useLook = ({sent, type}: Banner): Look => {
  const {communityProfile} = useContext(CommunityContext)
  const daysLeft = useSelector(selectFreeTrialNumDaysRemaining)
  const [today] = useState(() => Date.now())
  if (sent) return {line1: sent.textLine1, line2: sent.textLine2, testID: TestId.InAppNotification}
  switch (type) {
    case InAppNotificationType.INCOMPLETE_PAYMENTS:
      return {
        isAlert: true,
        line1: 'Oh no! You have a missed payment',
        line2: 'Tap here to resolve',
        testID: TestId.InAppNotification_IncompletePayments,
      }
    case InAppNotificationType.MEMBERSHIP_FREE_TRIAL_REMINDER: {
      const end = new Date(today)
      end.setDate(end.getDate() + daysLeft)
      const date = end.toLocaleDateString(TranslationEngine.language, {dateStyle: 'medium'})
      return {
        line1: `Free trial of ${communityProfile?.communityName || 'your group'} ends on ${date}.`,
        line2: 'Start your membership now!',
        testID: TestId.InAppNotification_FreeTrial,
      }
    }
    case InAppNotificationType.MEMBERSHIP_PAST_DUE:
      return {
        isAlert: true,
        line1: 'Oh no 😟! Your membership is past due.',
        line2: 'Update your payment info',
        testID: TestId.InAppNotification_MembershipPastDue,
      }
    case InAppNotificationType.NPS_SURVEY:
      return {line1: 'Feedback is a 🎁.', line2: 'Take our 1-click survey.'}
    case InAppNotificationType.WHATS_NEW:
      return {line1: 'Zorvi just got better! 🥳🙌', line2: 'Tap here to see how.'}
    default:
      return {}
  }
}

type PureInAppNotificationProps = {
  banner: Banner
  isShown: boolean
  onDismiss: () => void
  onPress: () => void
}

export function PureInAppNotification({
  banner,
  isShown,
  onDismiss,
  onPress,
}: PureInAppNotificationProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {communityId} = useContext(CommunityContext)
  const {matchXs} = useContentDimensions()
  const current = useLook(banner)
  const [shown, setShown] = useState({banner, look: current})
  const {t} = useTranslation()
  const [openness] = useState(() => new Animated.Value(0))
  const [isPresent, setIsPresent] = useState(false)
  if (isShown && !isPresent) setIsPresent(true)
  // While it closes it still says what it said.
  if (isShown && (shown.look.line1 !== current.line1 || shown.banner.sent !== banner.sent)) {
    setShown({banner, look: current})
  }

  useEffect(() => {
    const animation = Motion.timing(openness, {
      delay: isShown ? arrivalDelay : 0,
      duration: ANIMATIONS_DISABLED ? 10 : 500,
      toValue: isShown ? 1 : 0,
      useNativeDriver: false,
    })
    animation.start(({finished}) => {
      if (finished && !isShown) setIsPresent(false)
    })
    return () => animation.stop()
  }, [ANIMATIONS_DISABLED, isShown, openness])

  if (!isPresent) return null
  const {isAlert = false, line1, line2, testID} = shown.look
  const height = matchXs ? tallBanner : lowBanner
  const color = isAlert ? NewPalette.bg : NewPalette.fg
  return (
    <Animated.View
      style={[
        styles.strip,
        {
          backgroundColor: isAlert ? NewPalette.error.base : NewPalette.secondary.lightest,
          height: openness.interpolate({inputRange: [0, 1], outputRange: [0, height]}),
        },
      ]}
    >
      <View style={[styles.row, {height}]}>
        {shown.banner.isAboutMembership ? (
          <PrimaryMembershipBadge
            communityId={communityId}
            context="inAppNotification"
            size={height - 24}
            style={styles.badge}
          />
        ) : (
          <View style={styles.space} />
        )}
        <Pressable onPress={onPress} role="button" style={styles.texts} testID={testID}>
          <ZorviTypography
            allowFontScaling={false}
            color={color}
            numberOfLines={2}
            variant="body2-semibold"
          >
            {line1}
          </ZorviTypography>
          {line2 ? (
            <ZorviTypography
              allowFontScaling={false}
              color={color}
              numberOfLines={1}
              style={styles.invitation}
              variant="body2-regular"
            >
              {line2}
            </ZorviTypography>
          ) : null}
        </Pressable>
        <Pressable
          accessibilityLabel={t('shared:close')}
          hitSlop={10}
          onPress={onDismiss}
          role="button"
          testID={TestId.InAppNotification_Dismiss}
        >
          <X color={color} size={24} />
        </Pressable>
      </View>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  badge: {marginLeft: 4, marginRight: 13},
  invitation: {textDecorationLine: 'underline'},
  row: {alignItems: 'center', flexDirection: 'row', paddingHorizontal: 8},
  space: {width: 8},
  strip: {overflow: 'hidden', width: '100%'},
  texts: {flex: 1, paddingRight: 8},
})
