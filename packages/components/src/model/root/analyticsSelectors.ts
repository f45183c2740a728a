import type {LoggingSelectors} from '@/model/analytics/useLoggingInputs'
import {
  selectActiveUserId,
  selectAuthPhoneNumber,
  selectAuthStateIsStable,
} from '@/model/auth/authSelectors'
import {HasProfilePhoto} from '@/model/auth/profiles/userProfilePhotos'
import {selectActiveUserProfile} from '@/model/auth/profiles/userProfilesSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserExperiments,
  selectUserSettings,
} from '@/model/auth/settings/userSettingsSelectors'
import {selectDevicePermissions} from '@/model/auth/userDevicesSelectors'
import {
  selectActiveCommunityProfile,
  selectActiveDiscoveryGroup,
  selectActiveUserCommunityNames,
} from '@/model/groups/communitiesSelectors'
import {
  selectActiveCommunityMember,
  selectActiveUserIsAdminInActiveCommunity,
  selectActiveUserIsAmbassadorInActiveCommunity,
} from '@/model/members/memberSelectors'
import {selectTrackingParams} from '@/model/navigation/navigationSelectors'
import type {RootState} from '@/model/store/RootState'
import {TranslationEngine} from '@/translations/TranslationEngine'

/** Selectors that the loggers use, passed in because analytics is a lower layer. */
export const analyticsSelectors: LoggingSelectors<RootState> = {
  selectActiveCommunityMember,
  selectActiveCommunityProfile,
  selectActiveDiscoveryGroup,
  selectActiveUserCommunityIds,
  selectActiveUserCommunityNames,
  selectActiveUserExperiments,
  selectActiveUserHasProfilePhoto: state => HasProfilePhoto(selectActiveUserProfile(state)),
  selectActiveUserId,
  selectActiveUserIsAdminInActiveCommunity,
  selectActiveUserIsAmbassadorInActiveCommunity,
  selectActiveUserProfile,
  selectAuthPhoneNumber,
  selectAuthStateIsStable,
  selectDevicePermissions,
  selectLanguage: () => TranslationEngine.language ?? '',
  selectTrackingParams,
  selectUserSettings,
}
