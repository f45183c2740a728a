import {type ReactNode, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useUserInteractions} from '@/model/analytics/userEventsSelectors'
import {
  selectActiveUserCreationTimestamp,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useAutoOpen} from '@/ui/overlays/layers/useAutoOpen'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Release time of each feature. Users who signed up later aren't told about it. */
const FEATURE_RELEASE_TIMESTAMPS: Readonly<Record<string, number>> = {
  '@announce': Date.UTC(2023, 9, 18, 21, 0, 44),
  eventDiscount: Date.UTC(2023, 9, 24, 3, 33, 6),
  newEventCard: Date.UTC(2023, 10, 13, 19, 56, 51),
}

/** In ms, so that the screen is visible first. */
const delay = 1000

type IntroductionProps = {
  bulletItems?: readonly string[]
  buttonLabel?: string
  descriptionEl?: ReactNode
  headerEl?: ReactNode
  /** Opens the feature. Without it, there is no "Not now" button. */
  onPress?: () => void
  /** Whether the user may use the feature. */
  permission: boolean
  title: string
  userInteractionId: string
}

/** Introduces a new feature once to users who signed up before its release. */
export function NewFeatureIntroduction({
  bulletItems = [],
  buttonLabel,
  descriptionEl,
  headerEl,
  onPress,
  permission,
  title,
  userInteractionId,
}: IntroductionProps) {
  const {E2E_TEST_MODE} = useZorviConfig()
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const createdAt = useSelector(selectActiveUserCreationTimestamp)
  const isAgeKnown = useSelector(selectUserSettingsFetched)
  const {loaded, userInteractions} = useUserInteractions()
  const isDue =
    !E2E_TEST_MODE &&
    permission &&
    loaded &&
    isAgeKnown &&
    !userInteractions[userInteractionId] &&
    createdAt < (FEATURE_RELEASE_TIMESTAMPS[userInteractionId] ?? 0)

  const introduction = useAutoOpen(isDue, delay)
  const isShown = introduction.isOpen

  useEffect(() => {
    if (!isShown) return
    logger.logEvent(AnalyticsEvent.NewFeatureIntroduction_Impression, {userInteractionId})
  }, [isShown, logger, userInteractionId])

  const close = () => {
    introduction.close()
    void dispatch(IncrementUserInteraction(userInteractionId))
  }
  const proceed = () => {
    logger.logEvent(AnalyticsEvent.NewFeatureIntroduction_Proceed, {userInteractionId})
    close()
    onPress?.()
  }
  const decline = () => {
    logger.logEvent(AnalyticsEvent.NewFeatureIntroduction_Dismiss, {userInteractionId})
    close()
  }

  return (
    <ZorviContextualMenu accessibilityLabel={title} onDismiss={close} visible={isShown}>
      <View style={styles.content}>
        {headerEl}
        <ZorviTypography role="heading" variant="title2-semibold">
          {title}
        </ZorviTypography>
        <View style={styles.words}>
          {descriptionEl}
          {bulletItems.map(item => (
            <ZorviTypography key={item} variant="body1-regular">
              ・{item}
            </ZorviTypography>
          ))}
        </View>
        <NewZorviButton
          label={buttonLabel ?? t('shared:tryItOut')}
          onPress={proceed}
          size="large"
        />
        {onPress && (
          <NewZorviButton
            label={t('shared:notNow')}
            mode="outlined"
            onPress={decline}
            size="large"
          />
        )}
      </View>
    </ZorviContextualMenu>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING * 1.5},
  words: {gap: 4, marginBottom: StyleConstants.SPACING / 2},
})
