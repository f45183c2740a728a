import {type ReactNode, useEffect, useState} from 'react'
import {Animated, type StyleProp, type ViewStyle} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {Motion} from '@/ui/look/Motion'

type FadeInViewProps = {
  children: ReactNode
  /** Distance in points by which it moves up. */
  moveUpBy?: number
  style?: StyleProp<ViewStyle>
}

/** Fades in when it is mounted, and optionally moves up. */
export function FadeInView({children, moveUpBy = 0, style}: FadeInViewProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [visibility] = useState(() => new Animated.Value(ANIMATIONS_DISABLED ? 1 : 0))
  useEffect(() => {
    if (ANIMATIONS_DISABLED) return
    const fadeIn = Motion.timing(visibility, {duration: 300, toValue: 1, useNativeDriver: false})
    fadeIn.start()
    return () => fadeIn.stop()
  }, [ANIMATIONS_DISABLED, visibility])
  const translateY = visibility.interpolate({inputRange: [0, 1], outputRange: [moveUpBy, 0]})

  return (
    <Animated.View style={[style, {opacity: visibility, transform: [{translateY}]}]}>
      {children}
    </Animated.View>
  )
}
