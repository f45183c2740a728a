import {useEffect, useRef, useState} from 'react'
import {Animated} from 'react-native'
import {Motion} from './Motion'

/** An animated value: 0 while a bar is visible, 1 when it has slid off the screen. */
export const useSlideOut = (isHidden: boolean) => {
  const [slideOut] = useState(() => new Animated.Value(0))
  const wasHidden = useRef(false)
  useEffect(() => {
    // No animation on mount: each one delays the first frame.
    if (wasHidden.current === isHidden) return
    wasHidden.current = isHidden
    Motion.spring(slideOut, {toValue: Number(isHidden), useNativeDriver: false}).start()
  }, [isHidden, slideOut])
  return slideOut
}
