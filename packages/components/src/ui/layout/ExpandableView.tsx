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
  /** Milliseconds; 0 opens and closes at once. */
  duration?: number
  style?: StyleProp<ViewStyle>
  visible: boolean
}

/**
 * Opens and closes its content by its height. At rest the content has its own height, so that
 * what opens inside it moves the whole along. What is open from the start stands there at once:
 * sliding open it would push away what is below while somebody reaches for that.
 */
export function ExpandableView({children, duration = 250, style, visible}: ExpandableViewProps) {
  const [height] = useState(() => new Animated.Value(0))
  const [contentHeight, setContentHeight] = useState(0)
  const [isMoving, setIsMoving] = useState(!visible)
  const [lastVisible, setLastVisible] = useState(visible)
  if (visible !== lastVisible) {
    setLastVisible(visible)
    setIsMoving(true)
  }

  const isMeasured = contentHeight > 0
  const isAtRest = isMeasured && !isMoving

  useEffect(() => {
    if (!isMeasured) return
    if (!isMoving) {
      height.setValue(visible ? contentHeight : 0)
      return
    }
    const animation = Motion.timing(height, {
      duration,
      toValue: visible ? contentHeight : 0,
      useNativeDriver: false,
    })
    animation.start(({finished}) => {
      if (finished) setIsMoving(false)
    })
    return () => animation.stop()
  }, [contentHeight, duration, height, isMeasured, isMoving, visible])

  const measure = ({nativeEvent}: LayoutChangeEvent) => {
    const measured = Math.round(nativeEvent.layout.height)
    // Hidden content measures 0 and keeps the height it will open to.
    if (measured > 0) setContentHeight(measured)
  }

  return (
    <Animated.View
      style={[
        style,
        styles.clip,
        !isMeasured && isMoving && styles.offScreen,
        isMeasured && isMoving && {height},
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
  // Out of reach of keyboards and screen readers too.
  closed: {display: 'none'},
  content: {flexShrink: 0},
  offScreen: {left: -10000, position: 'absolute', width: '100%'},
})
