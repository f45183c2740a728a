import {useEffect, useState} from 'react'
import {useSelector, useStore} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {pathOfOpenScreen} from '@/features/shell/links/pathOfOpenScreen'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {Device} from '@/model/device/device'
import {hasSystemWindow} from '@/model/device/systemWindows'
import type {CommunitiesRootState} from '@/model/groups/communitiesSelectors'
import {SetNextRestartDeepLink} from '@/model/navigation/navigationActions'
import {
  type AppNavigationRootState,
  selectLastDeepLink,
  selectLastNotification,
  selectOpenedLinkCount,
} from '@/model/navigation/navigationSelectors'
import {selectLastSeenAppVersion} from '@/model/store/appStateSelectors'
import {UpdateLastSeenAppVersion} from '@/model/store/appStateSlice'
import {selectIsUploading, type UiRootState} from '@/model/store/uiSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {hasUnsavedForm} from '@/ui/forms/unsavedForms'
import {isTyping} from '@/ui/inputs/isTyping'
import {hasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {installInBackground} from './installInBackground'
import {type PendingUpdate, storeInstalledHash, updateProperties} from './pendingUpdate'
import {updateService} from './updateService'
import {useOtaUpdateInstall} from './useOtaUpdateInstall'
import {ZorviSplash} from './ZorviSplash'

const minimumBackgroundSeconds = 30

type UpdatingRootState = AppNavigationRootState &
  AuthRootState &
  Pick<CommunitiesRootState, 'communities'> &
  UiRootState

/** Whether a restart would interrupt something that the user has begun, such as a payment. */
const hasBegunSomething = (state: UiRootState) =>
  selectIsUploading(state) ||
  hasSystemWindow() ||
  hasOpenOverlay() ||
  hasUnsavedForm() ||
  isTyping()

/** Whether a restart would interrupt the user. Signed-out users may be waiting for their sign-in code. */
const isUserBusy = (state: AuthRootState & UiRootState) =>
  selectActiveUserId(state) === '' || hasBegunSomething(state)

/** Installs over-the-air updates: mandatory ones immediately, others while the app is in the background. */
export function UpdatingZorviScreen({saveState}: {saveState: () => Promise<void>}) {
  const {E2E_TEST_MODE} = useZorviConfig()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const lastSeenAppVersion = useSelector(selectLastSeenAppVersion)
  const store = useStore<UpdatingRootState>()
  const [isNewAppVersion] = useState(lastSeenAppVersion !== Device.appVersion)
  const lastOpened = () =>
    selectLastNotification(store.getState())?.data?.deepLink || selectLastDeepLink(store.getState())
  const {installUpdatesImmediately, pendingUpdate, state} = useOtaUpdateInstall({
    // The next restart isn't caused by the update.
    onFailure: () => dispatch(SetNextRestartDeepLink('')),
    onFetch: () => dispatch(SetNextRestartDeepLink(lastOpened())),
  })

  useEffect(() => {
    if (lastSeenAppVersion === Device.appVersion) return
    logger.logEvent(AnalyticsEvent.OtaUpdate_NewAppVersionDetected, {
      currentAppVersion: Device.appVersion,
      prevAppVersion: lastSeenAppVersion,
    })
    dispatch(UpdateLastSeenAppVersion(Device.appVersion))
  }, [dispatch, lastSeenAppVersion, logger])

  const installLater = async (update: PendingUpdate) => {
    const properties = updateProperties(update)
    logger.logEvent(AnalyticsEvent.OtaUpdate_UpdateRequired, properties)
    await updateService.download(() => undefined)
    logger.logEvent(AnalyticsEvent.OtaUpdate_UpdateDownloaded, properties)
    storeInstalledHash(update.packageHash)
    installInBackground(minimumBackgroundSeconds, {
      countOpenedLinks: () => selectOpenedLinkCount(store.getState()),
      isBusy: () => isUserBusy(store.getState()),
      prepare: async () => {
        dispatch(SetNextRestartDeepLink(pathOfOpenScreen(store.getState())))
        await saveState()
      },
    })
    logger.logEvent(AnalyticsEvent.OtaUpdate_UpdateInstalled, properties)
  }

  const handleUpdate = async (update: PendingUpdate) => {
    if (update.isPending) {
      logger.logEvent(AnalyticsEvent.OtaUpdate_UpdatePending, updateProperties(update))
    } else if (hasBegunSomething(store.getState())) {
      // On a slow connection, the check may take long enough for the user to start typing or paying.
      await installLater(update).catch(() => undefined)
    } else if (isNewAppVersion) {
      await installUpdatesImmediately({context: 'newAppVersion'})
    } else if (update.isMandatory) {
      await installUpdatesImmediately({context: 'mandatory'})
    } else {
      await installLater(update).catch(() => undefined)
    }
  }

  useEffect(() => {
    if (pendingUpdate) void handleUpdate(pendingUpdate)
    // Each update is handled once, even if other values change.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [pendingUpdate?.packageHash])

  if (E2E_TEST_MODE || (state !== 'fetching' && state !== 'restarting')) return null
  return <ZorviSplash />
}
