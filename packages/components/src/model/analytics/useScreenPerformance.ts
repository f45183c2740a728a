import {useContext, useEffect, useState} from 'react'
import {ListProfilerContext} from './useListPerformance'

/** Reports how long a screen took to become usable. */
export const useScreenPerformance = (screenName: string, isReady: boolean) => {
  const profiler = useContext(ListProfilerContext)
  const [openedAt] = useState(() => performance.now())
  useEffect(() => {
    if (!isReady) return
    profiler?.onReportPrepared({elapsedTimeInMs: performance.now() - openedAt, screenName})
  }, [isReady, openedAt, profiler, screenName])
}
