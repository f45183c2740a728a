/*
 * Animates the height of a strip between zero and one line of text, so that content below it moves
 * along. The strip itself stays mounted; its content is rendered once `useHasOpened` allows it,
 * and is hidden from screen readers and can't be pressed while `isVisible` is false.
 */
import {type ComponentType, useEffect, useState} from 'react'
import {Animated, StyleSheet, useWindowDimensions} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Motion} from '@/ui/look/Motion'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type GrowingBannerProps = {
  Icon: ComponentType<{color?: string; size?: number}>
  backgroundColor: string
  color: string
  isVisible: boolean
  onPress?: () => void
  text: string
}

const minBannerHeight = 32

/** A strip at the top that slides in while `isVisible`, and moves the content below it down. */
export function GrowingBanner({
  Icon,
  backgroundColor,
  color,
  isVisible,
  onPress,
  text,
}: GrowingBannerProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const hasOpened = useHasOpened(isVisible)
  // Created once by the state initializer, so that re-renders continue the running animation
  // instead of starting from zero.
  const [height] = useState(() => new Animated.Value(0))
  // Grows with large system fonts but never shrinks: a font scale of 1.5 gives 48, and 0.8 still
  // gives 32.
  const bannerHeight = minBannerHeight * Math.max(1, useWindowDimensions().fontScale)

  useEffect(() => {
    const duration = ANIMATIONS_DISABLED ? 0 : 500
    const toValue = isVisible ? bannerHeight : 0
    // The native driver can't animate layout properties such as height.
    Motion.timing(height, {duration, toValue, useNativeDriver: false}).start()
  }, [ANIMATIONS_DISABLED, bannerHeight, height, isVisible])

  // The content keeps its full height while the strip around it grows, so the text is cut off
  // during the animation and not squeezed.
  return (
    <Animated.View
      aria-hidden={!isVisible}
      aria-live="polite"
      style={[styles.strip, {backgroundColor, height}]}
    >
      {hasOpened && (
        <FadingPressable
          disabled={!onPress || !isVisible}
          onPress={onPress}
          role={onPress ? 'button' : undefined}
          style={[styles.content, {height: bannerHeight}]}
        >
          <Icon color={color} size={18} />
          <ZorviTypography color={color} style={styles.text} variant="body2-semibold">
            {text}
          </ZorviTypography>
        </FadingPressable>
      )}
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  content: {...ViewStyles.Row, justifyContent: 'center'},
  strip: {overflow: 'hidden', width: '100%'},
  text: {marginLeft: StyleConstants.SPACING / 2},
})
