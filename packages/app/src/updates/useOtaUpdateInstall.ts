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
  rememberInstall,
  updateProperties,
  withoutFailedInstall,
} from './pendingUpdate'
import {updateService} from './updateService'

const checkLifetime = 5 * 60_000
/** Milliseconds that somebody waits who asked for the update. */
const patience = 2000
/** Milliseconds that a download may keep people from the app. It goes on, and serves the next start. */
const longestDownload = 60_000
const restartDelay = 1000

const measured = async <Result>(name: string, work: () => Promise<Result>) => {
  const end = startPerformanceSpan(name)
  try {
    return await work()
  } finally {
    end()
  }
}

const checkForUpdate = async (): Promise<PendingUpdate | null> =>
  withoutFailedInstall(await measured('otaupdate.check', updateService.check))

type InstallState = 'fetching' | 'idle' | 'restarting' | 'undetermined'

/** The newer script, if there is one, and the way to run it at once. */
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
    // At the start alone: a mandatory one would take the screen from whoever comes back to the app.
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

  /** The app may have been open for days since it looked for one at its start. */
  const findUpdate = async () => {
    if (pendingUpdate || !isEnabled) return pendingUpdate
    return withTimeout(checkForUpdate(), patience).catch(() => null)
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
      await measured('otaupdate.download', () => withTimeout(download, longestDownload))
      logger.logEvent(AnalyticsEvent.OtaUpdate_UpdateDownloaded, properties)
      await measured('otaupdate.install', async () => rememberInstall(update.packageHash))
      logger.logEvent(AnalyticsEvent.OtaUpdate_UpdateInstalled, {
        ...properties,
        durationInMillis: Date.now() - startedAt,
      })
      setState('restarting')
      allowRestarts()
      setTimeout(restartApp, restartDelay)
    } catch (error) {
      // Reset and clear-cache restart the app too, and must not find it forbidden.
      allowRestarts()
      logger.logWarning(error, 'otaupdate unknown error', properties)
      setState('idle')
      onFailure?.()
    }
  }

  return {findUpdate, installUpdatesImmediately, pendingUpdate, state, updateProgress}
}
