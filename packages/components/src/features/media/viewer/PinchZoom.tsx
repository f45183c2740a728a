import {type ReactNode, useState} from 'react'
import {Animated, Pressable} from 'react-native'
import {Gesture, GestureDetector} from 'react-native-gesture-handler'
import {Motion} from '@/ui/look/Motion'

type Point = {x: number; y: number}

const nowhere: Point = {x: 0, y: 0}

/** Enlarges its content while two fingers hold it; it shrinks back when they lift. */
export function PinchZoom({children, onTap}: {children: ReactNode; onTap: () => void}) {
  const [scale] = useState(() => new Animated.Value(1))
  const [pan] = useState(() => new Animated.ValueXY())
  const [start, setStart] = useState(nowhere)

  const pinch = Gesture.Pinch()
    .runOnJS(true)
    .onStart(({focalX, focalY}) => setStart({x: focalX, y: focalY}))
    .onUpdate(({focalX, focalY, scale: reached}) => {
      scale.setValue(Math.max(1, reached))
      pan.setValue({x: focalX - start.x, y: focalY - start.y})
    })
    .onEnd(() => {
      Motion.timing(scale, {toValue: 1, useNativeDriver: false}).start()
      Motion.timing(pan, {toValue: nowhere, useNativeDriver: false}).start()
    })

  return (
    <GestureDetector gesture={pinch} touchAction="pan-x">
      {/* The fingers are measured against this view, which therefore stays as it is. */}
      <Pressable onPress={onTap} tabIndex={-1}>
        <Animated.View
          style={{
            transform: [...pan.getTranslateTransform(), {scale}],
            transformOrigin: `${start.x}px ${start.y}px`,
          }}
        >
          {children}
        </Animated.View>
      </Pressable>
    </GestureDetector>
  )
}
