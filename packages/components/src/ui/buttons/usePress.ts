import {useId, useState} from 'react'
import type {GestureResponderEvent} from 'react-native'
import {createListeners} from '@/model/store/createListeners'
import {useAfterCorrection} from '@/ui/inputs/useAfterCorrection'
import {lastSheetChange} from '@/ui/overlays/layers/openOverlays'

const presses = createListeners()

/** Subscribes to presses that trigger an action. */
export const onPresses = presses.subscribe

let pressedControl = ''
/** Id of the last button that triggered an action. */
export const lastPressedControl = () => pressedControl

/** Two taps within this time and distance are a double tap. */
const doubleTap = {distance: 24, milliseconds: 500}
/** Milliseconds after which users no longer repeat a press that seemed to have no effect. */
const retryTapTime = 2000

type Tap = {control: string; event: object; time: number; x: number; y: number}

let lastTap: Tap | undefined

/** Called by text inputs: a tap after typing is never part of a double tap. */
export const endDoubleTap = () => {
  lastTap = undefined
}

/**
 * Whether the user can't have seen the tapped control yet, because it or a sheet above it changed just before
 * the tap. The period is as short as a double tap, since a dropped press gives no feedback.
 */
const isTooEarly = (last: Tap, shownAt: number, {time, x, y}: Pick<Tap, 'time' | 'x' | 'y'>) => {
  if (Math.hypot(x - last.x, y - last.y) >= doubleTap.distance) return false
  const changedAt = lastSheetChange()
  const isNewSheet = changedAt >= last.time && time - changedAt < doubleTap.milliseconds
  const isNewControl = time - last.time < retryTapTime && time - shownAt < doubleTap.milliseconds
  return isNewSheet || isNewControl || time - last.time < doubleTap.milliseconds
}

/**
 * Drops the second tap of a double tap if another control has moved under the finger. Mouse clicks always
 * count, and so do key presses, which have no position.
 */
const isAccidentalPress = (control: string, shownAt: number, event?: GestureResponderEvent) => {
  const {nativeEvent}: {nativeEvent: object} = Object(event)
  const {pageX: x = 0, pageY: y = 0, pointerType = 'touch'} = Object(nativeEvent)
  if (pointerType !== 'touch' || (!x && !y)) return false
  // A control may wrap another one that has handled the same tap.
  if (lastTap?.event === nativeEvent) return false
  const time = performance.now()
  const isAccidental =
    lastTap !== undefined &&
    lastTap.control !== control &&
    isTooEarly(lastTap, shownAt, {time, x, y})
  if (!isAccidental) lastTap = {control, event: nativeEvent, time, x, y}
  return isAccidental
}

const runAlways = (act: () => void) => act()

/** Wraps a button's `onPress`, and drops accidental presses; `guard` may drop more. */
export const usePress = <Event extends GestureResponderEvent>(
  onPress: ((event: Event) => void) | null | undefined,
  guard: (act: () => void) => void = runAlways,
) => {
  const control = useId()
  const [shownAt] = useState(() => performance.now())
  const act = useAfterCorrection((event: Event) => {
    pressedControl = control
    presses.notify()
    onPress?.(event)
  })
  if (!onPress) return undefined
  return (event: Event) => {
    if (isAccidentalPress(control, shownAt, event)) return
    guard(() => act(event))
  }
}
