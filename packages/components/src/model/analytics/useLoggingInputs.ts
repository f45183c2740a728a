import {useSelector} from 'react-redux'
import type {EventProperties} from './eventProperties'

type GroupName = {communityId?: string; communityName?: string}

export type TrackingParams = {
  demoSessionId?: string
  optimizeFirstSeen?: string
  utmCampaignFirstSeen?: string
  utmContentFirstSeen?: string
  utmMediumFirstSeen?: string
  utmSourceFirstSeen?: string
  utmTermFirstSeen?: string
}

/**
 * Selectors for the state that loggers need. The app passes them in, because they belong to higher
 * layers.
 */
export type LoggingSelectors<State> = {
  selectActiveCommunityMember: (state: State) => {memberOrder?: number} | null | undefined
  selectActiveCommunityProfile: (state: State) => GroupName | null | undefined
  /** The group whose discovery page is on top, if any. */
  selectActiveDiscoveryGroup: (state: State) => GroupName | null | undefined
  selectActiveUserCommunityIds: (state: State) => readonly string[] | undefined
  selectActiveUserCommunityNames: (state: State) => readonly string[] | undefined
  selectActiveUserExperiments: (state: State) => EventProperties | undefined
  selectActiveUserHasProfilePhoto: (state: State) => boolean
  selectActiveUserId: (state: State) => string
  selectActiveUserIsAdminInActiveCommunity: (state: State) => boolean
  selectActiveUserIsAmbassadorInActiveCommunity: (state: State) => boolean
  selectActiveUserProfile: (
    state: State,
  ) => {bio?: string; fullName?: string; goals?: string} | null | undefined
  selectAuthPhoneNumber: (state: State) => string
  selectAuthStateIsStable: (state: State) => boolean
  selectDevicePermissions: (state: State) => {notifications?: string} | null | undefined
  selectLanguage: (state: State) => string
  selectTrackingParams: (state: State) => TrackingParams
  selectUserSettings: (state: State) => {contactsEnabled?: unknown} | null | undefined
}

export const useLoggingInputs = <State>(selectors: LoggingSelectors<State>) => {
  const openGroup = useSelector(selectors.selectActiveDiscoveryGroup)
  const activeGroup = useSelector(selectors.selectActiveCommunityProfile)
  const group = openGroup ?? activeGroup
  const profile = useSelector(selectors.selectActiveUserProfile)
  return {
    authStateIsStable: useSelector(selectors.selectAuthStateIsStable),
    communityId: group?.communityId ?? '',
    communityIds: useSelector(selectors.selectActiveUserCommunityIds),
    communityName: group?.communityName ?? '',
    communityNames: useSelector(selectors.selectActiveUserCommunityNames),
    contactsEnabled: Boolean(useSelector(selectors.selectUserSettings)?.contactsEnabled),
    experiments: useSelector(selectors.selectActiveUserExperiments),
    fullName: profile?.fullName ?? '',
    hasAboutMe: Boolean(profile?.bio),
    hasInterests: Boolean(profile?.goals),
    hasProfilePhoto: useSelector(selectors.selectActiveUserHasProfilePhoto),
    isAdmin: useSelector(selectors.selectActiveUserIsAdminInActiveCommunity),
    isAmbassador: useSelector(selectors.selectActiveUserIsAmbassadorInActiveCommunity),
    locale: useSelector(selectors.selectLanguage),
    memberOrder: useSelector(selectors.selectActiveCommunityMember)?.memberOrder || null,
    notificationPermissions: useSelector(selectors.selectDevicePermissions)?.notifications ?? '',
    phoneNumberVerified: useSelector(selectors.selectAuthPhoneNumber) !== '',
    trackingParams: useSelector(selectors.selectTrackingParams),
    userId: useSelector(selectors.selectActiveUserId),
  }
}

export type LoggingInputs = ReturnType<typeof useLoggingInputs>
