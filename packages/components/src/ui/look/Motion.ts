import {AccessibilityInfo, Animated} from 'react-native'

let isReduced = false

/** Follows the device's setting for people whom movement makes ill. */
export const startMotionSetting = () => {
  const follow = (isNowReduced: boolean) => {
    isReduced = isNowReduced
  }
  AccessibilityInfo.isReduceMotionEnabled().then(follow, () => undefined)
  AccessibilityInfo.addEventListener('reduceMotionChanged', follow)
}

/** What moves in the app moves by these: for whoever asked for less movement, it is there at once. */
export const Motion = {
  isReduced: () => isReduced,
  spring: (value: Animated.Value, config: Animated.SpringAnimationConfig) => {
    if (!isReduced) return Animated.spring(value, config)
    const {delay, toValue, useNativeDriver} = config
    return Animated.timing(value, {delay, duration: 0, toValue, useNativeDriver})
  },
  timing: (
    value: Animated.Value | Animated.ValueXY,
    config: Animated.TimingAnimationConfig,
  ): Animated.CompositeAnimation =>
    Animated.timing(value, isReduced ? {...config, duration: 0} : config),
}
