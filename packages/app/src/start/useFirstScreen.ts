import {releaseListeners} from '@zorvi/components/src/features/data/listenerHold'
import {useState} from 'react'
import {hideSplash} from './splash'

/** Whether there is a screen to look at. What nobody sees at once waits for it. */
export const useFirstScreen = () => {
  const [isShown, setIsShown] = useState(false)
  const noteShown = () => {
    setIsShown(true)
    releaseListeners()
  }
  const noteReady = () => {
    hideSplash()
    // Ready is not yet drawn.
    if (!isShown) requestAnimationFrame(() => setTimeout(noteShown))
  }
  return {isShown, noteReady}
}
