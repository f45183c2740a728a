import {type RefObject, useContext, useEffect, useRef} from 'react'
import type {HostInstance} from 'react-native'
import {ModalContext} from '@/ui/overlays/layers/modalContext'

type Bar = RefObject<HostInstance | null>

const bars = {inModals: new Set<Bar>(), onScreens: new Set<Bar>()}

/** Registers a bar at the bottom edge, so that snackbars appear above it. */
export const useBottomBar = () => {
  const bar = useRef<HostInstance>(null)
  const isInModal = useContext(ModalContext) !== null
  useEffect(() => {
    const siblings = isInModal ? bars.inModals : bars.onScreens
    siblings.add(bar)
    return () => void siblings.delete(bar)
  }, [isInModal])
  return bar
}

type Edge = {
  /** Only bars that reach into this height above the bottom edge count. */
  height: number
  isInModal: boolean
  windowHeight: number
}

/** Calls `callback` with the distance between the top of the highest bar and the window's bottom edge. */
export const measureBottomBars = (
  {height: edgeHeight, isInModal, windowHeight}: Edge,
  callback: (height: number) => void,
) => {
  const barElements = [...(isInModal ? bars.inModals : bars.onScreens)].flatMap(
    ({current}) => current ?? [],
  )
  let pending = barElements.length
  let highest = 0
  if (!pending) callback(0)
  for (const bar of barElements) {
    bar.measureInWindow((_x, y, _width, height) => {
      const isInTheWay = height > 0 && y + height > windowHeight - edgeHeight
      if (isInTheWay) highest = Math.max(highest, windowHeight - y)
      pending -= 1
      if (!pending) callback(highest)
    })
  }
}
