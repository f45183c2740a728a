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

/** The steps by the names of their screens, in the order of the flow. */
export const RequestToJoinFlowSteps = {
  PRIVATE_INFO: 'privateInfo',
  PROFILE: 'profile',
  DOWNLOAD_APP: 'downloadApp',
} as const
export type RequestToJoinFlowSteps =
  (typeof RequestToJoinFlowSteps)[keyof typeof RequestToJoinFlowSteps]

export type RequestToJoinConditions = {
  /** All that decides on the steps has arrived. */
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

const useObservedConditions = (): RequestToJoinConditions => {
  const {matchXs} = useContentDimensions()
  const {isLoading, userHasCompletedPrivateInfo} = usePrivateInfo()
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const hasSettings = useSelector(selectUserSettingsFetched)
  const hasApp = useSelector(selectHasZorviMobileApp)
  const firstName = useSelector(selectActiveUserFirstName)
  const photoUri = useSelector(selectActiveUserProfilePhotoUri)
  // Until their record is here, a signed-in person only seems to have no name.
  const isProfileKnown = hasSettings || !isSignedIn
  return {
    flowIsReady: hasSettings && !isLoading,
    requiresPrivateInfo: !isLoading && !userHasCompletedPrivateInfo,
    showDownloadApp: canOfferApp && !hasApp && matchXs,
    showProfileStep: isProfileKnown && (!firstName || !photoUri),
  }
}

/** A condition that has once been seen holds on: a step must not vanish while it is filled in. */
export function RequestToJoinFlowContextProvider({children}: {children: ReactNode}) {
  const observed = useObservedConditions()
  const [held, setHeld] = useState(noConditions)
  const conditions = {
    flowIsReady: held.flowIsReady || observed.flowIsReady,
    requiresPrivateInfo: held.requiresPrivateInfo || observed.requiresPrivateInfo,
    showDownloadApp: held.showDownloadApp || observed.showDownloadApp,
    showProfileStep: held.showProfileStep || observed.showProfileStep,
  }
  const isNew = Object.values(conditions).join() !== Object.values(held).join()
  if (isNew) setHeld(conditions)
  return <RequestToJoinFlowContext value={conditions}>{children}</RequestToJoinFlowContext>
}
