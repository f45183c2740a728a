import {useEffect, useRef} from 'react'

/** The second tap of a double tap comes within this many ms. */
const doubleTapTime = 300

/** Handles taps outside an open overlay, but ignores the second tap of the double tap that opened it. */
export const useBackdropPress = (isOpen: boolean, onTap: (() => void) | undefined) => {
  const openedAt = useRef(Infinity)
  useEffect(() => {
    openedAt.current = isOpen ? performance.now() : Infinity
  }, [isOpen])
  return () => {
    if (performance.now() - openedAt.current > doubleTapTime) onTap?.()
  }
}
