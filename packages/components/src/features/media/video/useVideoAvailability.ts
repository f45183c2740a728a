import {useEffect, useState} from 'react'
import {ImageCdn} from '@/config/settings'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {isLocalAddress} from '@/model/media/mediaRecords'

type VideoAvailabilityOptions = {retryIntervalMs?: number; videoType?: string}

const unknown = -1
const unreachable = 400

/** Files in Firebase Storage are complete, and local files don't support HEAD requests. */
const isAlwaysAvailable = (uri: string) =>
  uri.startsWith(ImageCdn.storageDownload) || isLocalAddress(uri)

const isSuccess = (status: number) => status >= 200 && status < 300

/**
 * Polls a video's URL until the file exists: the back end may publish the URL before the video is
 * processed.
 */
export const useVideoAvailability = (
  uri: string,
  {retryIntervalMs = 1000, videoType}: VideoAvailabilityOptions = {},
) => {
  const logger = useLoggingService()
  const [response, setResponse] = useState({status: unknown, uri})
  const isAvailableNow = isAlwaysAvailable(uri)

  useEffect(() => {
    const properties = {uri: getLoggableUri(uri), videoType}
    const logInitialResult = (available: boolean) =>
      logger.logEvent(AnalyticsEvent.Video_InitialAvailabilityCheckResult, {
        available,
        ...properties,
      })
    if (isAvailableNow) {
      logInitialResult(true)
      return undefined
    }
    const control = new AbortController()
    let checks = 0
    let isBusy = false
    let isAvailable = false

    const check = async () => {
      if (isBusy) return
      isBusy = true
      checks += 1
      const isFirst = checks === 1
      const status = await fetch(uri, {method: 'HEAD', signal: control.signal}).then(
        response => response.status,
        () => unreachable,
      )
      isBusy = false
      if (control.signal.aborted) return
      isAvailable = isSuccess(status) || status === 304
      setResponse({status, uri})
      if (isAvailable) clearInterval(timer)
      if (isFirst) logInitialResult(isSuccess(status))
      else if (isAvailable) {
        logger.logEvent(AnalyticsEvent.Video_BecameAvailableWhileViewing, properties)
      }
    }
    const timer = setInterval(check, retryIntervalMs)
    void check()

    return () => {
      control.abort()
      clearInterval(timer)
      if (isAvailable) return
      logger.logEvent(AnalyticsEvent.Video_AbandonedBeforeBecomingAvailable, properties)
    }
  }, [isAvailableNow, logger, retryIntervalMs, uri, videoType])

  const requestedStatus = response.uri === uri ? response.status : unknown
  const httpStatus = isAvailableNow ? 200 : requestedStatus
  return {httpStatus, isStreamable: isSuccess(httpStatus) || httpStatus === 304}
}
