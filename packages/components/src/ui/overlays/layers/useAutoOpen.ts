import {useEffect, useState} from 'react'
import {useHasOpenOverlay} from './openOverlays'

/**
 * For an overlay that the user didn't ask for: opens once, `delay` ms after it is due and no other overlay is
 * open.
 */
export const useAutoOpen = (isDue: boolean, delay: number) => {
  const isBusy = useHasOpenOverlay()
  const [stage, setStage] = useState<'closed' | 'open' | 'waiting'>('waiting')
  const isNext = isDue && !isBusy && stage === 'waiting'
  useEffect(() => {
    if (!isNext) return undefined
    const timer = setTimeout(() => setStage('open'), delay)
    return () => clearTimeout(timer)
  }, [delay, isNext])
  return {close: () => setStage('closed'), isOpen: stage === 'open'}
}
