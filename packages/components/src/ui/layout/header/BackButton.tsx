/*
 * Draws the round or bare back arrow of a header and handles its press. A press logs the event,
 * schedules closing the keyboard, and then either calls `onPress` or goes back in the navigation.
 * The looks depend on `HeaderBackgroundContext`, which `MobileHeader` provides: once the header
 * has its own background, the button gives up its own colours.
 */
import ChevronLeft from 'lucide-react-native/icons/chevron-left'
import {use} from 'react'
import {Keyboard, Pressable, type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {touchPadding} from '@/ui/buttons/touchPadding'
import {usePress} from '@/ui/buttons/usePress'
import {NewPalette} from '@/ui/look/palette'
import {coverButtonSize, HeaderBackgroundContext} from './CoverFrame'

export type BackButtonProps = {
  backgroundColor?: string
  color?: string
  disabled?: boolean
  /** Replaces going back. */
  onPress?: () => void
  size?: number
  style?: StyleProp<ViewStyle>
  testID?: string
}

export function BackButton({
  backgroundColor = '',
  color = NewPalette.grey[990],
  disabled = false,
  onPress,
  size = 24,
  style,
  testID = 'back-button',
}: BackButtonProps) {
  const logging = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  // False over a cover image and also outside a transparent header, where the context is null;
  // `backgroundColor` and `color` then apply.
  const hasBackground = use(HeaderBackgroundContext) === 'own'

  const press = usePress(() => {
    logging.logEvent(AnalyticsEvent.BACK)
    setTimeout(() => Keyboard.dismiss(), 100)
    if (onPress) onPress()
    else navigation.goBack()
  })

  // With a `backgroundColor` the box measures 36 and `hitSlop` adds 10 on each side, so 56 in each
  // direction reacts to touch. Without one, `touchPadding` is used instead.
  return (
    <Pressable
      accessibilityLabel={t('shared:back').toLowerCase()}
      aria-disabled={disabled}
      disabled={disabled}
      hitSlop={backgroundColor ? 10 : undefined}
      onPress={press}
      role="button"
      style={[
        backgroundColor ? [styles.box, !hasBackground && {backgroundColor}] : touchPadding(10),
        style,
      ]}
      testID={testID}
    >
      <ChevronLeft color={hasBackground ? NewPalette.grey[990] : color} size={size} />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  box: {
    alignItems: 'center',
    borderRadius: 80,
    height: coverButtonSize,
    justifyContent: 'center',
    width: coverButtonSize,
  },
})
