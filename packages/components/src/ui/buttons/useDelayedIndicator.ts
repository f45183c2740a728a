import {useEffect, useState} from 'react'

/** Whether to show a loading indicator: not for short work, and for a minimum time once it is visible. */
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
