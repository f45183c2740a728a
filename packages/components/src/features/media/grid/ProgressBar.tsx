import {useEffect, useState} from 'react'
import {Animated, type StyleProp, type ViewStyle} from 'react-native'
import Svg, {Circle, type CircleProps} from 'react-native-svg'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {Motion} from '@/ui/look/Motion'

type ProgressBarProps = {
  color: string
  /** From 0 to 1. */
  progress: number
  size: number
  style?: StyleProp<ViewStyle>
}

/** Animated adds `collapsable`, an Android prop that the browser's circle element doesn't support. */
const Arc = ({collapsable: _, ...circle}: CircleProps & {collapsable?: boolean}) => (
  <Circle {...circle} />
)
const AnimatedArc = Animated.createAnimatedComponent(Arc)
const thickness = 3

/** A circular progress bar that always shows at least 1%. */
export function ProgressBar({color, progress, size, style}: ProgressBarProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const clampedProgress = Math.max(0.01, Math.min(1, progress))
  const [animatedProgress] = useState(() => new Animated.Value(clampedProgress))
  useEffect(() => {
    const duration = ANIMATIONS_DISABLED ? 0 : 200
    Motion.timing(animatedProgress, {
      duration,
      toValue: clampedProgress,
      useNativeDriver: false,
    }).start()
  }, [ANIMATIONS_DISABLED, animatedProgress, clampedProgress])

  const radius = (size - thickness) / 2
  const length = 2 * Math.PI * radius
  return (
    <Svg
      aria-valuemax={100}
      aria-valuemin={0}
      aria-valuenow={Math.round(100 * progress)}
      height={size}
      role="progressbar"
      style={style}
      width={size}
    >
      <AnimatedArc
        cx={size / 2}
        cy={size / 2}
        fill="none"
        r={radius}
        stroke={color}
        strokeDasharray={`${length}`}
        strokeDashoffset={animatedProgress.interpolate({
          inputRange: [0, 1],
          outputRange: [length, 0],
        })}
        strokeWidth={thickness}
        transform={`rotate(-90 ${size / 2} ${size / 2})`}
      />
    </Svg>
  )
}
