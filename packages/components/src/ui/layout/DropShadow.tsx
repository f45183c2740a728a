import {LinearGradient} from 'expo-linear-gradient'
import {useEffect, useState} from 'react'
import {Animated, Platform, StyleSheet} from 'react-native'
import {Motion} from '@/ui/look/Motion'
import {StyleConstants} from '@/ui/look/styleConstants'

type DropShadowProps = {
  /** Draws the shadow above the parent instead of inside it. */
  invert?: boolean
  visible: boolean
}

const HEIGHT = 10

/** A soft shadow along the parent's top edge. */
export function DropShadow({invert = false, visible}: DropShadowProps) {
  const [opacity] = useState(() => new Animated.Value(0))

  useEffect(() => {
    Motion.timing(opacity, {
      duration: StyleConstants.TIMING,
      toValue: visible ? 0.5 : 0,
      useNativeDriver: Platform.OS !== 'web',
    }).start()
  }, [opacity, visible])

  return (
    <Animated.View style={[styles.band, invert && styles.inverted, {opacity}]}>
      <LinearGradient
        colors={invert ? ['#0000', '#0001', '#0003'] : ['#0003', '#0001', '#0000']}
        style={StyleSheet.absoluteFill}
      />
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  band: {
    height: HEIGHT,
    left: 0,
    pointerEvents: 'none',
    position: 'absolute',
    right: 0,
    top: 0,
  },
  inverted: {top: -HEIGHT},
})
