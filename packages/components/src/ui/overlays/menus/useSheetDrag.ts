import {useEffect, useState} from 'react'
import {Animated, PanResponder, type PanResponderCallbacks, Platform} from 'react-native'
import {Motion} from '@/ui/look/Motion'

const closingDistance = 80
const closingSpeed = 0.5
/** A tap may move this far. */
const tapReach = 3
/** Content that scrolls has begun to do so by then, and keeps the finger. */
const scrollReach = 16

const isPhone = Platform.OS !== 'web'

const createDrag = () => {
  const distance = new Animated.Value(0)
  let close = () => {}
  // A drag ends with a click on the handle, which must not close what was pulled only a little.
  let isDragged = false
  const moveBack = () =>
    Motion.spring(distance, {bounciness: 0, toValue: 0, useNativeDriver: false}).start()
  const drag: PanResponderCallbacks = {
    onPanResponderMove: (_event, {dy}) => {
      isDragged ||= Math.abs(dy) > tapReach
      if (isDragged) distance.setValue(Math.max(0, dy))
    },
    onPanResponderRelease: (_event, {dy, vy}) => {
      moveBack()
      const isPulledDown = dy > closingDistance || (dy > 0 && vy > closingSpeed)
      // Browsers tell of a tap by a click.
      if (isPulledDown || (isPhone && !isDragged)) close()
    },
    onPanResponderTerminate: moveBack,
  }
  return {
    content: PanResponder.create({
      ...drag,
      // In a browser the mouse selects text there.
      onMoveShouldSetPanResponder: (_event, {dx, dy}) =>
        isPhone && dy > scrollReach && dy > 2 * Math.abs(dx),
    }).panHandlers,
    distance,
    handle: PanResponder.create({
      ...drag,
      // At once: a quick mouse has left the handle before its first move is heard.
      onStartShouldSetPanResponderCapture: () => {
        isDragged = false
        return true
      },
    }).panHandlers,
    setClose: (onClose: () => void) => {
      close = onClose
    },
    wasDragged: () => isDragged,
  }
}

/** Lets a sheet follow the finger, and closes it when it is pulled down. */
export const useSheetDrag = (onClose: () => void) => {
  const [drag] = useState(createDrag)
  useEffect(() => drag.setClose(onClose))
  return drag
}
