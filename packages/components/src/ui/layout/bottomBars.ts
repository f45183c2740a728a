import {type RefObject, useContext, useEffect, useRef} from 'react'
import type {HostInstance} from 'react-native'
import {WindowContext} from '@/ui/overlays/layers/windowContext'

type Bar = RefObject<HostInstance | null>

const bars = {inWindows: new Set<Bar>(), onScreens: new Set<Bar>()}

/** For a bar at the bottom edge: message cards stand above it instead of over its buttons. */
export const useBottomBar = () => {
  const bar = useRef<HostInstance>(null)
  const isInWindow = useContext(WindowContext) !== null
  useEffect(() => {
    const siblings = isInWindow ? bars.inWindows : bars.onScreens
    siblings.add(bar)
    return () => void siblings.delete(bar)
  }, [isInWindow])
  return bar
}

type Edge = {
  /** How far up from the window's bottom edge a bar can be in the way. */
  height: number
  isInWindow: boolean
  windowHeight: number
}

/** Answers how far the highest of the bars reaches up from the window's bottom edge. */
export const measureBottomBars = (
  {height: edgeHeight, isInWindow, windowHeight}: Edge,
  answer: (height: number) => void,
) => {
  const drawn = [...(isInWindow ? bars.inWindows : bars.onScreens)].flatMap(
    ({current}) => current ?? [],
  )
  let waiting = drawn.length
  let highest = 0
  if (!waiting) answer(0)
  for (const bar of drawn) {
    bar.measureInWindow((_x, y, _width, height) => {
      const isInTheWay = height > 0 && y + height > windowHeight - edgeHeight
      if (isInTheWay) highest = Math.max(highest, windowHeight - y)
      waiting -= 1
      if (!waiting) answer(highest)
    })
  }
}
