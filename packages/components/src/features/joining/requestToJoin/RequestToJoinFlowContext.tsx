import {createContext, type ReactNode, useState} from 'react'
import {useSelector} from 'react-redux'
import {usePrivateInfo} from '@/features/account/privateInfo/usePrivateInfo'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserFirstName,
  selectActiveUserProfilePhotoUri,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {selectHasZorviMobileApp} from '@/model/auth/userDevicesSelectors'
import {canOfferApp} from '@/model/invites/canOfferApp'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'

/** The screen names of the steps, in the order of the flow. */
export const RequestToJoinFlowSteps = {
  PRIVATE_INFO: 'privateInfo',
  PROFILE: 'profile',
  DOWNLOAD_APP: 'downloadApp',
} as const
export type RequestToJoinFlowSteps =
  (typeof RequestToJoinFlowSteps)[keyof typeof RequestToJoinFlowSteps]

export type RequestToJoinConditions = {
  /** Whether all data that determines the steps has loaded. */
  flowIsReady: boolean
  requiresPrivateInfo: boolean
  showDownloadApp: boolean
  showProfileStep: boolean
}

const noConditions: RequestToJoinConditions = {
  flowIsReady: false,
  requiresPrivateInfo: false,
  showDownloadApp: false,
  showProfileStep: false,
}

export const RequestToJoinFlowContext = createContext(noConditions)

const useCurrentConditions = (): RequestToJoinConditions => {
  const {matchXs} = useContentDimensions()
  const {isLoading, userHasCompletedPrivateInfo} = usePrivateInfo()
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const hasSettings = useSelector(selectUserSettingsFetched)
  const hasApp = useSelector(selectHasZorviMobileApp)
  const firstName = useSelector(selectActiveUserFirstName)
  const photoUri = useSelector(selectActiveUserProfilePhotoUri)
  // Until the settings have loaded, a signed-in user seems to have no name.
  const isProfileKnown = hasSettings || !isSignedIn
  return {
    flowIsReady: hasSettings && !isLoading,
    requiresPrivateInfo: !isLoading && !userHasCompletedPrivateInfo,
    showDownloadApp: canOfferApp && !hasApp && matchXs,
    showProfileStep: isProfileKnown && (!firstName || !photoUri),
  }
}

/** A condition that was true once stays true: a step must not disappear while the user fills it in. */
export function RequestToJoinFlowContextProvider({children}: {children: ReactNode}) {
  const current = useCurrentConditions()
  const [previous, setPrevious] = useState(noConditions)
  const conditions = {
    flowIsReady: previous.flowIsReady || current.flowIsReady,
    requiresPrivateInfo: previous.requiresPrivateInfo || current.requiresPrivateInfo,
    showDownloadApp: previous.showDownloadApp || current.showDownloadApp,
    showProfileStep: previous.showProfileStep || current.showProfileStep,
  }
  const hasChanged = Object.values(conditions).join() !== Object.values(previous).join()
  if (hasChanged) setPrevious(conditions)
  return <RequestToJoinFlowContext value={conditions}>{children}</RequestToJoinFlowContext>
}
