import {useContext, useEffect, useState} from 'react'
import {ListProfilerContext} from './useListPerformance'

/** Tells how long a screen took until it could be used. */
export const useScreenPerformance = (screenName: string, isReady: boolean) => {
  const profiler = useContext(ListProfilerContext)
  const [openedAt] = useState(() => performance.now())
  useEffect(() => {
    if (!isReady) return
    profiler?.onReportPrepared({elapsedTimeInMs: performance.now() - openedAt, screenName})
  }, [isReady, openedAt, profiler, screenName])
}
