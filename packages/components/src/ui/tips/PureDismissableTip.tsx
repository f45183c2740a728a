import {LinearGradient} from 'expo-linear-gradient'
import Lightbulb from 'lucide-react-native/icons/lightbulb'
import X from 'lucide-react-native/icons/x'
import {useEffect} from 'react'
import {
  Pressable,
  type StyleProp,
  StyleSheet,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {usePress} from '@/ui/buttons/usePress'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {TipLimits} from './isTipDue'
import {useDismissableTipEligibility} from './useDismissableTipEligibility'

export type PureDismissableTipProps = TipLimits & {
  /** null: no icon. */
  Icon?: ButtonIcon | null
  closed: boolean
  /** Whether to show a close button. */
  dismissable?: boolean
  header?: string
  iconSize?: 'medium' | 'small'
  onLayout?: ViewProps['onLayout']
  /** Called when the card is pressed. */
  onPress?: () => void
  setClosed: (isClosed: boolean) => void
  size?: 'medium' | 'small'
  style?: StyleProp<ViewStyle>
  testID?: string
  text?: string
  tipStyle?: StyleProp<ViewStyle>
  /** Id of the user's counter, which increases when the tip is closed. */
  userInteractionId?: string
  variant?: 'danger' | 'dark' | 'vibrant'
}

const darkColors = [NewPalette.grey[990], NewPalette.grey[990]] as const
const colorsByVariant = {
  danger: [NewPalette.error.base, NewPalette.error.base],
  dark: darkColors,
  vibrant: [NewPalette.secondary.base, NewPalette.primary.base],
} as const

const textPadding = {medium: 24, small: 16}

// A gradient at 155 degrees in CSS terms.
const gradientStart = {x: 0.29, y: 0.05}
const gradientEnd = {x: 0.71, y: 0.95}

export function PureDismissableTip({
  Icon = Lightbulb,
  closed,
  dismissable = true,
  enabled = true,
  header,
  iconSize = 'small',
  maxImpressions = 1,
  minMsBetweenImpressions = 0,
  onLayout,
  onPress,
  setClosed,
  size = 'small',
  style,
  testID,
  text,
  tipStyle,
  userInteractionId,
  variant = 'dark',
}: PureDismissableTipProps) {
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const logging = useLoggingService()
  const limits = {enabled, maxImpressions, minMsBetweenImpressions}
  const isShown = useDismissableTipEligibility({...limits, userInteractionId}) && !closed

  useEffect(() => {
    if (isShown) logging.logEvent(AnalyticsEvent.DismissableTip_Impression, {userInteractionId})
  }, [isShown, logging, userInteractionId])

  const handlePress = () => {
    logging.logEvent(AnalyticsEvent.DismissableTip_Pressed, {userInteractionId})
    onPress?.()
  }
  const close = usePress(() => {
    setClosed(true)
    logging.logEvent(AnalyticsEvent.DismissableTip_Dismiss, {userInteractionId})
    if (userInteractionId) void dispatch(IncrementUserInteraction(userInteractionId))
  })

  if (!isShown) return null

  const glyphSize = iconSize === 'medium' ? 24 : 16
  const message = (
    <>
      {Icon && (
        <View style={styles.icon}>
          <Icon color={NewPalette.bg} size={glyphSize} />
        </View>
      )}
      <View style={[styles.texts, {paddingVertical: textPadding[size] ?? 0}]}>
        {header ? (
          <ZorviTypography color={NewPalette.bg} variant="body1-medium">
            {header}
          </ZorviTypography>
        ) : null}
        <ZorviTypography color={NewPalette.bg} variant="body2-regular">
          {text}
        </ZorviTypography>
      </View>
    </>
  )

  return (
    <View nativeID="tooltip" onLayout={onLayout} style={style} testID={testID}>
      <LinearGradient
        colors={colorsByVariant[variant] ?? darkColors}
        end={gradientEnd}
        start={gradientStart}
        style={[styles.card, tipStyle]}
      >
        {onPress ? (
          <Pressable onPress={handlePress} role="button" style={styles.message}>
            {message}
          </Pressable>
        ) : (
          <View style={styles.message}>{message}</View>
        )}
        {dismissable && (
          <Pressable
            accessibilityLabel={t('shared:close')}
            hitSlop={8}
            onPress={close}
            role="button"
            style={styles.cross}
          >
            <X color={NewPalette.bg} size={glyphSize} />
          </Pressable>
        )}
      </LinearGradient>
    </View>
  )
}

const styles = StyleSheet.create({
  card: {...ViewStyles.Row, borderRadius: StyleConstants.ROUNDNESS, overflow: 'hidden'},
  cross: {padding: StyleConstants.SPACING, paddingLeft: 0},
  icon: {padding: StyleConstants.SPACING, paddingRight: 0},
  message: {...ViewStyles.Row, flex: 1},
  texts: {flex: 1, paddingHorizontal: StyleConstants.SPACING},
})
