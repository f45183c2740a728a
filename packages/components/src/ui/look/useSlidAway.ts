import {useEffect, useRef, useState} from 'react'
import {Animated} from 'react-native'
import {Motion} from './Motion'

/** 0 while a bar stands in its place, 1 once it has slid out of the picture. */
export const useSlidAway = (isAway: boolean) => {
  const [slid] = useState(() => new Animated.Value(0))
  const wasAway = useRef(false)
  useEffect(() => {
    // What stands still starts no animation: each costs the picture that a press waits for.
    if (wasAway.current === isAway) return
    wasAway.current = isAway
    Motion.spring(slid, {toValue: Number(isAway), useNativeDriver: false}).start()
  }, [isAway, slid])
  return slid
}
