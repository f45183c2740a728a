import {useEffect, useEffectEvent} from 'react'
import {Platform} from 'react-native'

/** Changes the page with the arrow keys in browsers, because Tab only moves within the current page. */
export const useArrowKeys = (isActive: boolean, changePage: (pages: number) => void) => {
  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    const pages = {ArrowLeft: -1, ArrowRight: 1}[event.key]
    // In full-screen, the arrow keys seek in the video.
    if (!pages || document.fullscreenElement) return
    event.preventDefault()
    changePage(pages)
  })
  useEffect(() => {
    if (!isActive || Platform.OS !== 'web') return undefined
    const listener = (event: KeyboardEvent) => handleKey(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [isActive])
}
