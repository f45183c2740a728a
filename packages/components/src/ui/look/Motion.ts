import {AccessibilityInfo, Animated} from 'react-native'

let isReduced = false

/** Tracks the device's "reduce motion" setting. */
export const startMotionSetting = () => {
  const update = (isNowReduced: boolean) => {
    isReduced = isNowReduced
  }
  AccessibilityInfo.isReduceMotionEnabled().then(update, () => undefined)
  AccessibilityInfo.addEventListener('reduceMotionChanged', update)
}

/** Replaces `Animated.timing` and `Animated.spring`. With reduced motion, animations finish immediately. */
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
