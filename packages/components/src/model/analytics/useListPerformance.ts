import {createContext, useContext, useEffect, useRef} from 'react'

type Report = {elapsedTimeInMs: number} & ({listName: string} | {screenName: string})

export type ListProfiler = {
  onError: (error: Error) => void
  onReportPrepared: (report: Report) => void
}

export const ListProfilerContext = createContext<ListProfiler | null>(null)

/** Reports how long a list took to render, or a warning if it closed before it rendered. */
export const useListPerformance = (listName: string, hasItems: boolean) => {
  const profiler = useContext(ListProfilerContext)
  const hasDrawn = useRef(false)

  useEffect(() => {
    if (!hasItems) return undefined
    return () => {
      if (!hasDrawn.current)
        profiler?.onError(new Error(`${listName} was closed before it rendered`))
    }
  }, [hasItems, listName, profiler])

  const onLoad = ({elapsedTimeInMs}: {elapsedTimeInMs: number}) => {
    hasDrawn.current = true
    profiler?.onReportPrepared({elapsedTimeInMs, listName})
  }
  return {onLoad}
}
