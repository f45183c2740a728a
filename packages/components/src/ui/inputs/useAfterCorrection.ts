import {useEffect, useEffectEvent, useState} from 'react'
import {Platform} from 'react-native'

/** Milliseconds in which iOS reports a correction. */
const correctionDelay = 50

/**
 * When the user presses "Send", iOS corrects the last word, but reports that only after the press. Delays the
 * action until then. Otherwise, the typing error is sent, and the corrected text stays in the input.
 */
export const useAfterCorrection = (act: () => void) => {
  const [isWaiting, setIsWaiting] = useState(false)
  const finish = useEffectEvent(() => {
    setIsWaiting(false)
    act()
  })
  useEffect(() => {
    if (isWaiting) setTimeout(() => finish(), correctionDelay)
  }, [isWaiting])
  return Platform.OS === 'ios' ? () => setIsWaiting(true) : act
}
