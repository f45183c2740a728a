import {type RefObject, useContext, useEffect, useRef} from 'react'
import type {HostInstance} from 'react-native'
import {WindowContext} from '@/ui/overlays/layers/modalContext'

type Bar = RefObject<HostInstance | null>

const bars = {inWindows: new Set<Bar>(), onScreens: new Set<Bar>()}

/** Registers a bar at the bottom edge, so that snackbars appear above it. */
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
  /** Only bars that reach into this height above the bottom edge count. */
  height: number
  isInWindow: boolean
  windowHeight: number
}

/** Calls `answer` with the distance between the top of the highest bar and the window's bottom edge. */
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
