import {useEffect, useState} from 'react'
import {useHasOpenWindow} from './openWindows'

/**
 * For what nobody has asked for: opens once, so many milliseconds after it is due. Under a window that
 * was opened meanwhile it would take the keys from there, unseen; so it comes when that is closed.
 */
export const useOpensByItself = (isDue: boolean, delay: number) => {
  const isBusy = useHasOpenWindow()
  const [stage, setStage] = useState<'closed' | 'open' | 'waiting'>('waiting')
  const isNext = isDue && !isBusy && stage === 'waiting'
  useEffect(() => {
    if (!isNext) return undefined
    const timer = setTimeout(() => setStage('open'), delay)
    return () => clearTimeout(timer)
  }, [delay, isNext])
  return {close: () => setStage('closed'), isOpen: stage === 'open'}
}
