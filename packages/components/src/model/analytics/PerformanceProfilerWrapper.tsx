import {type ReactNode, useMemo} from 'react'
import {AnalyticsEvent} from './AnalyticsEvent'
import {useLoggingService} from './LoggingContext'
import {type ListProfiler, ListProfilerContext} from './useListPerformance'

type PerformanceProfilerWrapperProps = {
  children?: ReactNode
  /** The fraction of errors that is logged, from 0 to 1. */
  errorSampleRate: number
  /** The fraction of render times that is logged, from 0 to 1. */
  sampleRate: number
}

/** Logs render times and errors of the lists among its children, for a random sample. */
export function PerformanceProfilerWrapper({
  children,
  errorSampleRate,
  sampleRate,
}: PerformanceProfilerWrapperProps) {
  const logger = useLoggingService()
  const profiler = useMemo<ListProfiler>(
    () => ({
      onError: error => {
        if (Math.random() >= errorSampleRate) return
        logger.logWarning(error, `Performance profiler error: ${error.message}`)
      },
      onReportPrepared: report => {
        if (Math.random() >= sampleRate) return
        logger.logEvent(AnalyticsEvent.Performance_ReportPrepared, report)
      },
    }),
    [errorSampleRate, logger, sampleRate],
  )
  return <ListProfilerContext.Provider value={profiler}>{children}</ListProfilerContext.Provider>
}
