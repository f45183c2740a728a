import {useState} from 'react'
import {hideSplash} from './splash'

/** Whether there is a screen to look at. What nobody sees at once waits for it. */
export const useFirstScreen = () => {
  const [isShown, setIsShown] = useState(false)
  const noteReady = () => {
    hideSplash()
    // Ready is not yet drawn.
    if (!isShown) requestAnimationFrame(() => setTimeout(() => setIsShown(true)))
  }
  return {isShown, noteReady}
}
