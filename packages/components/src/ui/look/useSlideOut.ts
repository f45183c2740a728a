import {useEffect, useRef, useState} from 'react'
import {Animated} from 'react-native'
import {Motion} from './Motion'

/** An animated value: 0 while a bar is visible, 1 when it has slid off the screen. */
export const useSlideOut = (isAway: boolean) => {
  const [slid] = useState(() => new Animated.Value(0))
  const wasAway = useRef(false)
  useEffect(() => {
    // No animation on mount: each one delays the first frame.
    if (wasAway.current === isAway) return
    wasAway.current = isAway
    Motion.spring(slid, {toValue: Number(isAway), useNativeDriver: false}).start()
  }, [isAway, slid])
  return slid
}
