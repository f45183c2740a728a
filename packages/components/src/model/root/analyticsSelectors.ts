import {TranslationEngine} from '../../translations/TranslationEngine'
import type {LoggingSelectors} from '../analytics/useLoggingInputs'
import {
  selectActiveUserId,
  selectAuthPhoneNumber,
  selectAuthStateIsStable,
} from '../auth/authSelectors'
import {HasProfilePhoto} from '../auth/profiles/userProfilePhotos'
import {selectActiveUserProfile} from '../auth/profiles/userProfilesSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserExperiments,
  selectUserSettings,
} from '../auth/settings/userSettingsSelectors'
import {selectDevicePermissions} from '../auth/userDevicesSelectors'
import {
  selectActiveCommunityProfile,
  selectActiveDiscoveryGroup,
  selectActiveUserCommunityNames,
} from '../groups/communitiesSelectors'
import {
  selectActiveCommunityMember,
  selectActiveUserIsAdminInActiveCommunity,
  selectActiveUserIsAmbassadorInActiveCommunity,
} from '../members/memberSelectors'
import {selectTrackingParams} from '../navigation/navigationSelectors'
import type {RootState} from '../store/RootState'

/** What the loggers know of the areas above them. */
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
