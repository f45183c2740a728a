import {type ReactNode, useEffect, useState} from 'react'
import {Animated, type StyleProp, type ViewStyle} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {Motion} from '@/ui/look/Motion'

type ArrivingViewProps = {
  children: ReactNode
  /** Distance in points by which it moves up. */
  rise?: number
  style?: StyleProp<ViewStyle>
}

/** Fades in when it is mounted, and optionally moves up. */
export function FadeInView({children, rise = 0, style}: ArrivingViewProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [presence] = useState(() => new Animated.Value(ANIMATIONS_DISABLED ? 1 : 0))
  useEffect(() => {
    if (ANIMATIONS_DISABLED) return
    const arrival = Motion.timing(presence, {duration: 300, toValue: 1, useNativeDriver: false})
    arrival.start()
    return () => arrival.stop()
  }, [ANIMATIONS_DISABLED, presence])
  const translateY = presence.interpolate({inputRange: [0, 1], outputRange: [rise, 0]})

  return (
    <Animated.View style={[style, {opacity: presence, transform: [{translateY}]}]}>
      {children}
    </Animated.View>
  )
}
