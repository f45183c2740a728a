import {useEffect, useEffectEvent} from 'react'
import {Platform} from 'react-native'

/** In a browser the arrows turn the pages, since Tab stays on the one that is looked at. */
export const useArrowKeys = (isActive: boolean, turn: (pages: number) => void) => {
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    const pages = {ArrowLeft: -1, ArrowRight: 1}[event.key]
    // There they move through the video.
    if (!pages || document.fullscreenElement) return
    event.preventDefault()
    turn(pages)
  })
  useEffect(() => {
    if (!isActive || Platform.OS !== 'web') return undefined
    const listener = (event: KeyboardEvent) => handleKey(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [isActive])
}
