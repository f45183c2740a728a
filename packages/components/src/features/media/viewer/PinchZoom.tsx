import {type ReactNode, useState} from 'react'
import {Animated, Pressable} from 'react-native'
import {Gesture, GestureDetector} from 'react-native-gesture-handler'
import {Motion} from '@/ui/look/Motion'

type Point = {x: number; y: number}

const origin: Point = {x: 0, y: 0}

/** Zooms its content during a pinch and resets it afterwards. */
export function PinchZoom({children, onTap}: {children: ReactNode; onTap: () => void}) {
  const [scale] = useState(() => new Animated.Value(1))
  const [pan] = useState(() => new Animated.ValueXY())
  const [start, setStart] = useState(origin)

  const pinch = Gesture.Pinch()
    .runOnJS(true)
    .onStart(({focalX, focalY}) => setStart({x: focalX, y: focalY}))
    .onUpdate(({focalX, focalY, scale: pinchScale}) => {
      scale.setValue(Math.max(1, pinchScale))
      pan.setValue({x: focalX - start.x, y: focalY - start.y})
    })
    .onEnd(() => {
      Motion.timing(scale, {toValue: 1, useNativeDriver: false}).start()
      Motion.timing(pan, {toValue: origin, useNativeDriver: false}).start()
    })

  return (
    <GestureDetector gesture={pinch} touchAction="pan-x">
      {/* The gesture's coordinates are relative to this view, so the transform is on the view inside it. */}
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
