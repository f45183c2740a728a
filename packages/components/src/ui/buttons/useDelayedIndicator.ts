import {useEffect, useState} from 'react'

/** Whether to show that something is busy: not for short work, and never just for a blink. */
export const useDelayedIndicator = (
  isBusy: boolean,
  {
    initialLoadingState,
    minimumDelayMs = 200,
    minimumDurationMs = 500,
  }: {initialLoadingState?: boolean; minimumDelayMs?: number; minimumDurationMs?: number} = {},
) => {
  const [isShown, setIsShown] = useState(initialLoadingState ?? isBusy)
  useEffect(() => {
    if (isBusy === isShown) return undefined
    const delay = isBusy ? minimumDelayMs : minimumDurationMs
    const timer = setTimeout(() => setIsShown(isBusy), delay)
    return () => clearTimeout(timer)
  }, [isBusy, isShown, minimumDelayMs, minimumDurationMs])
  return isShown
}
