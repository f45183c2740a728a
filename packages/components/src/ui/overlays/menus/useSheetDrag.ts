import {useEffect, useState} from 'react'
import {Animated, PanResponder, type PanResponderCallbacks, Platform} from 'react-native'
import {Motion} from '@/ui/look/Motion'

const closingDistance = 80
const closingSpeed = 0.5
/** Movement in points that still counts as a tap. */
const maxTapDistance = 3
/** In points. Scrollable content handles shorter drags first. */
const minDragDistance = 16

const isNative = Platform.OS !== 'web'

const createDrag = () => {
  const distance = new Animated.Value(0)
  let close = () => {}
  // In browsers, a drag ends with a click on the handle, which must not close the sheet.
  let isDragged = false
  const moveBack = () =>
    Motion.spring(distance, {bounciness: 0, toValue: 0, useNativeDriver: false}).start()
  const drag: PanResponderCallbacks = {
    onPanResponderMove: (_event, {dy}) => {
      isDragged ||= Math.abs(dy) > maxTapDistance
      if (isDragged) distance.setValue(Math.max(0, dy))
    },
    onPanResponderRelease: (_event, {dy, vy}) => {
      moveBack()
      const isPulledDown = dy > closingDistance || (dy > 0 && vy > closingSpeed)
      // Browsers also send a click for a tap, which the handle's `onPress` handles.
      if (isPulledDown || (isNative && !isDragged)) close()
    },
    onPanResponderTerminate: moveBack,
  }
  return {
    content: PanResponder.create({
      ...drag,
      // In browsers, dragging the content with a mouse selects text.
      onMoveShouldSetPanResponder: (_event, {dx, dy}) =>
        isNative && dy > minDragDistance && dy > 2 * Math.abs(dx),
    }).panHandlers,
    distance,
    handle: PanResponder.create({
      ...drag,
      // On start rather than on move: a fast mouse leaves the handle before the first move event.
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

/** Lets the user drag a sheet down to close it. */
export const useSheetDrag = (onClose: () => void) => {
  const [drag] = useState(createDrag)
  useEffect(() => drag.setClose(onClose))
  return drag
}
