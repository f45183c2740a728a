import {type RefObject, useEffect, useRef} from 'react'
import type {HostInstance} from 'react-native'

const bars = new Set<RefObject<HostInstance | null>>()

/** For a bar at the window's bottom edge: message cards stand above it instead of over its buttons. */
export const useBottomBar = () => {
  const bar = useRef<HostInstance>(null)
  useEffect(() => {
    bars.add(bar)
    return () => void bars.delete(bar)
  }, [])
  return bar
}

/** Answers how far the highest of the bars reaches up from the window's bottom edge. */
export const measureBottomBars = (windowHeight: number, answer: (height: number) => void) => {
  const drawn = [...bars].flatMap(({current}) => current ?? [])
  let waiting = drawn.length
  let highest = 0
  if (!waiting) answer(0)
  for (const bar of drawn) {
    bar.measureInWindow((_x, y, _width, height) => {
      if (height > 0 && y + height >= windowHeight) highest = Math.max(highest, windowHeight - y)
      waiting -= 1
      if (!waiting) answer(highest)
    })
  }
}
