import {useEffect, useRef} from 'react'

/** A double tap's second half comes within this time. */
const openingTime = 300

/** What a tap beside an open overlay does, unless it still belongs to the taps that opened it. */
export const useTapBeside = (isOpen: boolean, onTap: (() => void) | undefined) => {
  const openedAt = useRef(Infinity)
  useEffect(() => {
    openedAt.current = isOpen ? performance.now() : Infinity
  }, [isOpen])
  return () => {
    if (performance.now() - openedAt.current > openingTime) onTap?.()
  }
}
