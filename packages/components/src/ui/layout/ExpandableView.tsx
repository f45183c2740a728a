import {type ReactNode, useEffect, useState} from 'react'
import {
  Animated,
  type LayoutChangeEvent,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import {Motion} from '@/ui/look/Motion'

type ExpandableViewProps = {
  children?: ReactNode
  /** In milliseconds. 0: no animation. */
  duration?: number
  style?: StyleProp<ViewStyle>
  visible: boolean
}

/**
 * Animates its height to show or hide its content. When no animation runs, the height is automatic, so that
 * it adapts to its content. Content that is visible from the start appears without an animation, which would
 * move the content below while the user reaches for it.
 */
export function ExpandableView({children, duration = 250, style, visible}: ExpandableViewProps) {
  const [height] = useState(() => new Animated.Value(0))
  const [contentHeight, setContentHeight] = useState(0)
  const [isAnimating, setIsAnimating] = useState(!visible)
  const [lastVisible, setLastVisible] = useState(visible)
  if (visible !== lastVisible) {
    setLastVisible(visible)
    setIsAnimating(true)
  }

  const isMeasured = contentHeight > 0
  const isAtRest = isMeasured && !isAnimating

  useEffect(() => {
    if (!isMeasured) return
    if (!isAnimating) {
      height.setValue(visible ? contentHeight : 0)
      return
    }
    const animation = Motion.timing(height, {
      duration,
      toValue: visible ? contentHeight : 0,
      useNativeDriver: false,
    })
    animation.start(({finished}) => {
      if (finished) setIsAnimating(false)
    })
    return () => animation.stop()
  }, [contentHeight, duration, height, isMeasured, isAnimating, visible])

  const measure = ({nativeEvent}: LayoutChangeEvent) => {
    const measured = Math.round(nativeEvent.layout.height)
    // Hidden content measures 0: keep the last height.
    if (measured > 0) setContentHeight(measured)
  }

  return (
    <Animated.View
      style={[
        style,
        styles.clip,
        !isMeasured && isAnimating && styles.offScreen,
        isMeasured && isAnimating && {height},
        isAtRest && !visible && styles.closed,
      ]}
    >
      <View onLayout={measure} style={styles.content}>
        {children}
      </View>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  clip: {overflow: 'hidden'},
  // Also hides the content from keyboards and screen readers.
  closed: {display: 'none'},
  content: {flexShrink: 0},
  offScreen: {left: -10000, position: 'absolute', width: '100%'},
})
