import {useQuery} from '@tanstack/react-query'
import {useSetAtom} from 'jotai'
import {useEffect, useState} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {startPerformanceSpan} from '@/model/analytics/services/errorReporting'
import {allowRestarts, forbidRestarts, restartApp} from '@/model/device/restartApp'
import {withTimeout} from '@/model/time/withTimeout'
import {OtaUpdateStatusAtom} from './otaUpdateStatusAtom'
import {
  type PendingUpdate,
  storeInstalledHash,
  updateProperties,
  ignoreFailedInstall,
} from './pendingUpdate'
import {updateService} from './updateService'

const checkLifetime = 5 * 60_000
/** Maximum time in ms to check for an update when the user has asked for one. */
const checkTimeout = 2000
/** In ms. After that, the app opens; the download continues and is used at the next start. */
const downloadTimeout = 60_000
const restartDelay = 1000

const measureSpan = async <Result>(name: string, work: () => Promise<Result>) => {
  const end = startPerformanceSpan(name)
  try {
    return await work()
  } finally {
    end()
  }
}

const checkForUpdate = async (): Promise<PendingUpdate | null> =>
  ignoreFailedInstall(await measureSpan('otaupdate.check', updateService.check))

type InstallState = 'fetching' | 'idle' | 'restarting' | 'undetermined'

/** Checks for an over-the-air update, and can install it immediately. */
export const useOtaUpdateInstall = ({
  onFailure,
  onFetch,
}: {onFailure?: () => void; onFetch?: () => void} = {}) => {
  const {E2E_TEST_MODE} = useZorviConfig()
  const logger = useLoggingService()
  const setStatus = useSetAtom(OtaUpdateStatusAtom)
  const [state, setState] = useState<InstallState>('undetermined')
  const [updateProgress, setUpdateProgress] = useState(0)

  const isEnabled = !E2E_TEST_MODE
  const {data, isLoading} = useQuery({
    enabled: isEnabled,
    gcTime: checkLifetime,
    // Only checked at start-up: a mandatory update would interrupt a user who returns to the app.
    networkMode: 'always',
    queryFn: checkForUpdate,
    queryKey: ['otaUpdate'],
    refetchOnReconnect: false,
    refetchOnWindowFocus: false,
    retry: false,
    staleTime: checkLifetime,
  })
  const pendingUpdate = data ?? null

  useEffect(() => {
    if (isEnabled && isLoading) return
    setStatus(pendingUpdate ? 'updateAvailable' : 'noUpdateAvailable')
  }, [isEnabled, isLoading, pendingUpdate, setStatus])

  /** Checks again, because the app may have been running for days. */
  const findUpdate = async () => {
    if (pendingUpdate || !isEnabled) return pendingUpdate
    return withTimeout(checkForUpdate(), checkTimeout).catch(() => null)
  }

  const installUpdatesImmediately = async ({
    context,
    update = pendingUpdate,
  }: {
    context: string
    update?: PendingUpdate | null
  }) => {
    if (!update) {
      setState('idle')
      return
    }
    const properties = {...updateProperties(update), context}
    logger.logEvent(AnalyticsEvent.OtaUpdate_UpdateRequired, properties)
    const startedAt = Date.now()
    forbidRestarts()
    setState('fetching')
    onFetch?.()
    try {
      const download = updateService.download((received, total) =>
        setUpdateProgress(progress => Math.max(progress, total ? received / total : 0)),
      )
      await measureSpan('otaupdate.download', () => withTimeout(download, downloadTimeout))
      logger.logEvent(AnalyticsEvent.OtaUpdate_UpdateDownloaded, properties)
      await measureSpan('otaupdate.install', async () => storeInstalledHash(update.packageHash))
      logger.logEvent(AnalyticsEvent.OtaUpdate_UpdateInstalled, {
        ...properties,
        durationInMillis: Date.now() - startedAt,
      })
      setState('restarting')
      allowRestarts()
      setTimeout(restartApp, restartDelay)
    } catch (error) {
      // The reset and clear-cache buttons also restart the app.
      allowRestarts()
      logger.logWarning(error, 'otaupdate unknown error', properties)
      setState('idle')
      onFailure?.()
    }
  }

  return {findUpdate, installUpdatesImmediately, pendingUpdate, state, updateProgress}
}
