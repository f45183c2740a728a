import {createContext, useContext, useEffect, useRef} from 'react'

export type ListReport = {elapsedTimeInMs: number; listName: string}

export type ListProfiler = {
  onError: (error: Error) => void
  onReportPrepared: (report: ListReport) => void
}

export const ListProfilerContext = createContext<ListProfiler | null>(null)

/** For a long list: `<FlashList {...useListPerformance('Members')} />` reports how fast it drew. */
export const useListPerformance = (listName: string) => {
  const profiler = useContext(ListProfilerContext)
  const hasDrawn = useRef(false)

  useEffect(
    () => () => {
      if (!hasDrawn.current) profiler?.onError(new Error(`${listName} was left before it drew`))
    },
    [listName, profiler],
  )

  const onLoad = ({elapsedTimeInMs}: {elapsedTimeInMs: number}) => {
    hasDrawn.current = true
    profiler?.onReportPrepared({elapsedTimeInMs, listName})
  }
  return {onLoad}
}
