import X from 'lucide-react-native/icons/x'
import {useContext, useEffect, useState} from 'react'
import {Animated, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {PrimaryMembershipBadge} from '@/features/members/badges/PrimaryMembershipBadge'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useSurroundingGroupId} from '@/model/groups/useSurroundingGroupId'
import {formatDay} from '@/model/payments/dayTexts'
import {selectGroupFreeTrialEnd} from '@/model/payments/plans/planSelectors'
import type {PaymentsRootState} from '@/model/payments/stripeSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {InAppNotificationType} from './chooseBanner'
import type {Banner} from './useBanner'

const openingDelay = 1000

const narrowScreenBannerHeight = 72

const wideScreenBannerHeight = 64

type BannerContent = {isAlert?: boolean; line1?: string; line2?: string; testID?: string}

const useBannerContent = ({sent, type}: Banner): BannerContent => {
  const {communityProfile} = useContext(CommunityContext)
  const {t} = useTranslation()
  const communityId = useSurroundingGroupId()
  const trialEnd = useSelector((state: PaymentsRootState) =>
    selectGroupFreeTrialEnd(state, communityId),
  )
  if (sent) return {line1: sent.textLine1, line2: sent.textLine2, testID: TestId.InAppNotification}
  switch (type) {
    case InAppNotificationType.INCOMPLETE_PAYMENTS:
      return {
        isAlert: true,
        line1: t('banner:missedPayment'),
        line2: t('banner:missedPaymentAction'),
        testID: TestId.InAppNotification_IncompletePayments,
      }
    case InAppNotificationType.MEMBERSHIP_FREE_TRIAL_REMINDER:
      return {
        line1: t('banner:trialEnds', {
          date: formatDay(trialEnd),
          name: communityProfile?.communityName || t('banner:yourGroup'),
        }),
        line2: t('banner:trialAction'),
        testID: TestId.InAppNotification_FreeTrial,
      }
    case InAppNotificationType.MEMBERSHIP_PAST_DUE:
      return {
        isAlert: true,
        line1: t('banner:pastDue'),
        line2: t('banner:pastDueAction'),
        testID: TestId.InAppNotification_MembershipPastDue,
      }
    case InAppNotificationType.NPS_SURVEY:
      return {line1: t('banner:survey'), line2: t('banner:surveyAction')}
    case InAppNotificationType.WHATS_NEW:
      return {line1: t('banner:whatsNew'), line2: t('banner:whatsNewAction')}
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

/** Animates its height when it appears and disappears. */
export function PureInAppNotification({
  banner,
  isShown,
  onDismiss,
  onPress,
}: PureInAppNotificationProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {communityId} = useContext(CommunityContext)
  const {matchXs} = useContentDimensions()
  const current = useBannerContent(banner)
  const [displayed, setDisplayed] = useState({banner, content: current})
  const {t} = useTranslation()
  const [openProgress] = useState(() => new Animated.Value(0))
  const [isMounted, setIsMounted] = useState(false)
  if (isShown && !isMounted) setIsMounted(true)
  // Keeps the last text while the banner closes.
  if (
    isShown &&
    (displayed.content.line1 !== current.line1 || displayed.banner.sent !== banner.sent)
  ) {
    setDisplayed({banner, content: current})
  }

  useEffect(() => {
    const animation = Motion.timing(openProgress, {
      delay: isShown ? openingDelay : 0,
      duration: ANIMATIONS_DISABLED ? 10 : 500,
      toValue: isShown ? 1 : 0,
      useNativeDriver: false,
    })
    animation.start(({finished}) => {
      if (finished && !isShown) setIsMounted(false)
    })
    return () => animation.stop()
  }, [ANIMATIONS_DISABLED, isShown, openProgress])

  if (!isMounted) return null
  const {isAlert = false, line1, line2, testID} = displayed.content
  const height = matchXs ? narrowScreenBannerHeight : wideScreenBannerHeight
  const color = isAlert ? NewPalette.bg : NewPalette.fg
  return (
    <Animated.View
      style={[
        styles.strip,
        {
          backgroundColor: isAlert ? NewPalette.error.base : NewPalette.secondary.lightest,
          height: openProgress.interpolate({inputRange: [0, 1], outputRange: [0, height]}),
        },
      ]}
    >
      <View style={[styles.row, {height}]}>
        {displayed.banner.isAboutMembership ? (
          <PrimaryMembershipBadge
            communityId={communityId}
            context="inAppNotification"
            size={height - 24}
            style={styles.badge}
          />
        ) : (
          <View style={styles.space} />
        )}
        <FadingPressable onPress={onPress} role="button" style={styles.texts} testID={testID}>
          <ZorviTypography
            allowFontScaling={false}
            color={color}
            numberOfLines={2}
            style={styles.line}
            variant="body2-semibold"
          >
            {line1}
          </ZorviTypography>
          {line2 ? (
            <ZorviTypography
              allowFontScaling={false}
              color={color}
              numberOfLines={1}
              style={[styles.line, styles.actionText]}
              variant="body2-regular"
            >
              {line2}
            </ZorviTypography>
          ) : null}
        </FadingPressable>
        <FadingPressable
          accessibilityLabel={t('shared:close')}
          hitSlop={10}
          onPress={onDismiss}
          role="button"
          testID={TestId.InAppNotification_Dismiss}
        >
          <X color={color} size={24} />
        </FadingPressable>
      </View>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  badge: {marginLeft: 4, marginRight: 13},
  actionText: {textDecorationLine: 'underline'},
  line: {lineHeight: 18},
  row: {alignItems: 'center', flexDirection: 'row', paddingHorizontal: 8},
  space: {width: 8},
  strip: {overflow: 'hidden', width: '100%'},
  texts: {flex: 1, paddingRight: 8},
})
