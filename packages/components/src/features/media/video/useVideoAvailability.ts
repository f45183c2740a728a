import {useEffect, useState} from 'react'
import {ImageCdn} from '@/config/settings'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {isLocalAddress} from '@/model/media/mediaRecords'

type VideoAvailabilityOptions = {retryIntervalMs?: number; videoType?: string}

const unknown = -1
const unreachable = 400

/** What lies in the storage is whole, and a file of this device answers no such question. */
const isSurelyThere = (uri: string) =>
  uri.startsWith(ImageCdn.storageDownload) || isLocalAddress(uri)

const isSuccess = (status: number) => status >= 200 && status < 300

/** Asks until a video's address answers: it can be known before the file behind it is ready. */
export const useVideoAvailability = (
  uri: string,
  {retryIntervalMs = 1000, videoType}: VideoAvailabilityOptions = {},
) => {
  const logger = useLoggingService()
  const [answer, setAnswer] = useState({status: unknown, uri})
  const isKnown = isSurelyThere(uri)

  useEffect(() => {
    const properties = {uri: getLoggableUri(uri), videoType}
    const logFirst = (available: boolean) =>
      logger.logEvent(AnalyticsEvent.Video_InitialAvailabilityCheckResult, {
        available,
        ...properties,
      })
    if (isKnown) {
      logFirst(true)
      return undefined
    }
    const control = new AbortController()
    let checks = 0
    let isBusy = false
    let isThere = false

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
      isThere = isSuccess(status) || status === 304
      setAnswer({status, uri})
      if (isThere) clearInterval(timer)
      if (isFirst) logFirst(isSuccess(status))
      else if (isThere) {
        logger.logEvent(AnalyticsEvent.Video_BecameAvailableWhileViewing, properties)
      }
    }
    const timer = setInterval(check, retryIntervalMs)
    void check()

    return () => {
      control.abort()
      clearInterval(timer)
      if (isThere) return
      logger.logEvent(AnalyticsEvent.Video_AbandonedBeforeBecomingAvailable, properties)
    }
  }, [isKnown, logger, retryIntervalMs, uri, videoType])

  const asked = answer.uri === uri ? answer.status : unknown
  const httpStatus = isKnown ? 200 : asked
  return {httpStatus, isStreamable: isSuccess(httpStatus) || httpStatus === 304}
}
