import {useId, useState} from 'react'
import type {GestureResponderEvent} from 'react-native'
import {createListeners} from '@/model/store/createListeners'
import {lastSheetChange} from '@/ui/overlays/layers/openWindows'

const presses = createListeners()

/** Hears of each press that acts. */
export const onPresses = presses.subscribe

let pressedControl = ''
/** The button that acted last. */
export const lastPressedControl = () => pressedControl

/** So quickly and so near, two taps are one double tap. */
const doubleTap = {distance: 24, milliseconds: 500}
/** Milliseconds after which nobody presses once more because nothing has come of it. */
const patience = 2000

type Tap = {control: string; event: object; time: number; x: number; y: number}

let lastTap: Tap | undefined

/** For fields: whoever has typed since the last tap means the next one, wherever it falls. */
export const endDoubleTap = () => {
  lastTap = undefined
}

/**
 * Whether what stands there can't have been seen yet: on a slow phone it comes late, or a sheet above it
 * goes late. Nobody is kept waiting longer than a double tap takes: a dropped press is never told.
 */
const isSecondHalf = (last: Tap, shownAt: number, {time, x, y}: Pick<Tap, 'time' | 'x' | 'y'>) => {
  if (Math.hypot(x - last.x, y - last.y) >= doubleTap.distance) return false
  const changedAt = lastSheetChange()
  const isNewSheet = changedAt >= last.time && time - changedAt < doubleTap.milliseconds
  const isNewControl = time - last.time < patience && time - shownAt < doubleTap.milliseconds
  return isNewSheet || isNewControl || time - last.time < doubleTap.milliseconds
}

/**
 * The second half of a double tap belongs to what was tapped first: by then something else may stand
 * there. A mouse hides nothing, and keys are pressed at no place.
 */
const isMeantForAnother = (control: string, shownAt: number, event?: GestureResponderEvent) => {
  const {nativeEvent}: {nativeEvent: object} = Object(event)
  const {pageX: x = 0, pageY: y = 0, pointerType = 'touch'} = Object(nativeEvent)
  if (pointerType !== 'touch' || (!x && !y)) return false
  // A control may be built of another one, which hears of the same tap.
  if (lastTap?.event === nativeEvent) return false
  const time = performance.now()
  const isForAnother =
    lastTap !== undefined &&
    lastTap.control !== control &&
    isSecondHalf(lastTap, shownAt, {time, x, y})
  if (!isForAnother) lastTap = {control, event: nativeEvent, time, x, y}
  return isForAnother
}

const letThrough = (act: () => void) => act()

/** What a button does with its presses; a guard may drop some of them. */
export const usePress = <Event extends GestureResponderEvent>(
  onPress: ((event: Event) => void) | null | undefined,
  guard: (act: () => void) => void = letThrough,
) => {
  const control = useId()
  const [shownAt] = useState(() => performance.now())
  if (!onPress) return undefined
  return (event: Event) => {
    if (isMeantForAnother(control, shownAt, event)) return
    guard(() => {
      pressedControl = control
      presses.tell()
      onPress(event)
    })
  }
}
