import Pencil from 'lucide-react-native/icons/pencil'
import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {Animated, StyleSheet, View} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export type ZorviBannerProps = {
  Icon?: ButtonIcon
  displayLinkBelow?: boolean
  /** In milliseconds; 0 to keep the banner. */
  duration?: number
  link?: string
  loading?: boolean
  /** The user's note to the hosts. Undefined hides the note link. */
  note?: string
  onPress?: () => void
  testID?: string
  text: string
}

const minHeight = 56

/** A banner above the action bar. Set a `key` per message, so that each one has its own timer. */
export function ZorviBanner({
  Icon,
  displayLinkBelow = false,
  duration = 0,
  link = '',
  loading = false,
  note,
  onPress,
  testID,
  text,
}: ZorviBannerProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [isDismissed, setIsDismissed] = useState(false)
  const [expansion] = useState(() => new Animated.Value(0))
  // Large fonts need more than the minimum.
  const [height, setHeight] = useState(minHeight)

  useEffect(() => {
    const time = ANIMATIONS_DISABLED ? 0 : StyleConstants.TIMING
    const animation = Motion.timing(expansion, {
      delay: time,
      duration: time,
      toValue: isDismissed ? 0 : 1,
      useNativeDriver: false,
    })
    animation.start()
    return () => animation.stop()
  }, [ANIMATIONS_DISABLED, isDismissed, expansion])

  const press = () => {
    if (duration === 0) return onPress?.()
    setIsDismissed(true)
    setTimeout(() => onPress?.(), 1000)
    return undefined
  }
  const dismissAfterDuration = useEffectEvent(press)
  useEffect(() => {
    if (duration === 0 || isDismissed) return undefined
    const timer = setTimeout(() => dismissAfterDuration(), duration)
    return () => clearTimeout(timer)
  }, [duration, isDismissed])

  // Buttons can't be nested: with a note link inside, screen readers and keyboards use the links.
  const isButton = note === undefined
  const hasSecondLine = !isButton || displayLinkBelow
  const linkText = (
    <ZorviTypography color={NewPalette.secondary.base} style={styles.link} variant="body2-medium">
      {link}
    </ZorviTypography>
  )
  const callToAction =
    link !== '' &&
    (isButton ? (
      linkText
    ) : (
      <FadingPressable hitSlop={16} onPress={press} role="button">
        {linkText}
      </FadingPressable>
    ))
  return (
    <Animated.View
      style={[
        styles.banner,
        {height: expansion.interpolate({inputRange: [0, 1], outputRange: [0, height]})},
      ]}
    >
      <FadingPressable
        {...(isButton ? {role: onPress && 'button'} : {accessible: false, tabIndex: -1})}
        onLayout={({nativeEvent}) => setHeight(nativeEvent.layout.height)}
        onPress={press}
        style={styles.row}
        testID={testID}
      >
        {Icon && <Icon color={NewPalette.fg} size={16} />}
        <View style={styles.texts}>
          <ZorviTypography numberOfLines={hasSecondLine ? 1 : 2} variant="body2-medium">
            {text}
          </ZorviTypography>
          {hasSecondLine && (
            <View style={styles.below}>
              {note !== undefined && <Note note={note} />}
              {displayLinkBelow && callToAction}
            </View>
          )}
        </View>
        {!displayLinkBelow && !loading && callToAction}
        {loading && <Spinner size={16} />}
      </FadingPressable>
    </Animated.View>
  )
}

function Note({note}: {note: string}) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [, change] = useContext(ActiveEventContext)
  return (
    <FadingPressable
      hitSlop={8}
      onPress={() => {
        logger.logEvent(AnalyticsEvent.Event_EditNote, {context: 'eventDetails'})
        change({noteDialogVisible: true})
      }}
      role="button"
      style={styles.note}
      testID={TestId.Event_AddNote}
    >
      <ZorviTypography
        color={NewPalette.secondary.base}
        numberOfLines={1}
        style={styles.noteText}
        variant="body2-regular"
      >
        {note || t('events:addNote')}
      </ZorviTypography>
      <Pencil color={NewPalette.secondary.base} size={16} />
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  banner: {
    alignItems: 'center',
    backgroundColor: NewPalette.grey[100],
    overflow: 'hidden',
    width: '100%',
  },
  below: {alignItems: 'center', flexDirection: 'row', gap: 12},
  link: {textDecorationLine: 'underline'},
  note: {alignItems: 'center', flexDirection: 'row', flexShrink: 1, gap: 8},
  noteText: {flexShrink: 1},
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    gap: 8,
    maxWidth: 500,
    minHeight,
    paddingHorizontal: 16,
    paddingVertical: 4,
    width: '100%',
  },
  texts: {flex: 1},
})
