import {useLayoutEffect, useRef} from 'react'
import {Platform} from 'react-native'
import {isTyping} from './isTyping'

/** Milliseconds in which iOS reports a correction. */
const correctionDelay = 50

/**
 * When the user presses a button or the return key, iOS corrects the last word, but reports that only after the
 * press. While a text field has focus, delays the action until then. Otherwise, it would use the typing error,
 * and the correction would undo its changes to the text.
 */
export const useAfterCorrection = <Event>(act: (event: Event) => void) => {
  const latest = useRef(act)
  useLayoutEffect(() => {
    latest.current = act
  })
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  return (event: Event) => {
    if (Platform.OS !== 'ios' || !isTyping()) return act(event)
    // On a busy phone, both presses of a double tap may arrive within this time.
    timer.current ??= setTimeout(() => {
      timer.current = undefined
      latest.current(event)
    }, correctionDelay)
  }
}
