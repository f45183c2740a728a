import {combineReducers} from '@reduxjs/toolkit'
import {GroupSettingsReducer} from '../admin/groupSettingsSlice'
import {ExperimentsReducer} from '../analytics/experiments/experimentsSlice'
import {UserEventsReducer} from '../analytics/userEventsSlice'
import {AuthReducer} from '../auth/authSlice'
import {EmailVerificationReducer} from '../auth/emailVerification/emailVerificationSlice'
import {UserProfilesReducer} from '../auth/profiles/userProfilesSlice'
import {UserSettingsReducer} from '../auth/settings/userSettingsSlice'
import {SurveyReducer} from '../auth/surveysSlice'
import {UserDevicesReducer} from '../auth/userDevicesSlice'
import {ReactionsReducer} from '../chat/reactions/reactionsSlice'
import {ThreadsReducer} from '../chat/store/threadsSlice'
import {DocumentsReducer} from '../content/pages/documentsSlice'
import {WaiversReducer} from '../content/waivers/waiversSlice'
import {EventsReducer} from '../events/eventsSlice'
import {CommunitiesReducer} from '../groups/communitiesSlice'
import {GroupDiscoveryReducer} from '../groups/discovery/groupDiscoverySlice'
import {IcebreakerReducer} from '../groups/icebreakersSlice'
import {InvitesReducer} from '../groups/invitesSlice'
import {MarketplacesReducer} from '../groups/networks/marketplacesSlice'
import {ShopsReducer} from '../groups/networks/shopsSlice'
import {CommunityProfilesReducer} from '../groups/profile/communityProfilesSlice'
import {PhotosReducer} from '../media/photosSlice'
import {AppNavigationReducer} from '../navigation/appNavigationSlice'
import {NavigationReducer} from '../navigation/navigationSlice'
import {NotificationsReducer} from '../notifications/notificationsSlice'
import {StripeReducer} from '../payments/stripeSlice'
import {AppStateReducer} from '../store/appStateSlice'
import {UiReducer} from '../store/uiSlice'

/** A new map on every call. */
export const sharedRootReducerConfig = () => ({
  auth: AuthReducer,
  communities: CommunitiesReducer,
  communityMemberFields: IcebreakerReducer,
  communityProfiles: CommunityProfilesReducer,
  documents: DocumentsReducer,
  emailVerification: EmailVerificationReducer,
  events: EventsReducer,
  experiments: ExperimentsReducer,
  groupDiscovery: GroupDiscoveryReducer,
  groupSettings: GroupSettingsReducer,
  invites: InvitesReducer,
  marketplaces: MarketplacesReducer,
  navigation: NavigationReducer,
  notifications: NotificationsReducer,
  photos: PhotosReducer,
  reactions: ReactionsReducer,
  shops: ShopsReducer,
  stripe: StripeReducer,
  surveys: SurveyReducer,
  threads: ThreadsReducer,
  ui: UiReducer,
  userDevices: UserDevicesReducer,
  userEvents: UserEventsReducer,
  userProfiles: UserProfilesReducer,
  userSettings: UserSettingsReducer,
  waivers: WaiversReducer,
})

export const rootReducerConfig = {
  ...sharedRootReducerConfig(),
  appNavigation: AppNavigationReducer,
  appState: AppStateReducer,
}

/** Who is signed in is asked anew at every start. */
export const rootReducerPersistBlacklist = ['auth'] as const

/** Of slices that are kept: keys of other services, and a failure that a restart gets over. */
const unkeptFields = ['communities.adminSettings', 'ui.storeError'] as const

export const leftOutOfStorage = [...rootReducerPersistBlacklist, ...unkeptFields]

export const rootReducer = combineReducers(rootReducerConfig)
