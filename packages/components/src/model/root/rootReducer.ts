import {combineReducers} from '@reduxjs/toolkit'
import {GroupSettingsReducer} from '@/model/admin/groupSettingsSlice'
import {ExperimentsReducer} from '@/model/analytics/experiments/experimentsSlice'
import {UserEventsReducer} from '@/model/analytics/userEventsSlice'
import {AuthReducer} from '@/model/auth/authSlice'
import {EmailVerificationReducer} from '@/model/auth/emailVerification/emailVerificationSlice'
import {UserProfilesReducer} from '@/model/auth/profiles/userProfilesSlice'
import {UserSettingsReducer} from '@/model/auth/settings/userSettingsSlice'
import {SurveyReducer} from '@/model/auth/surveysSlice'
import {UserDevicesReducer} from '@/model/auth/userDevicesSlice'
import {ReactionsReducer} from '@/model/chat/reactions/reactionsSlice'
import {ThreadsReducer} from '@/model/chat/store/threadsSlice'
import {DocumentsReducer} from '@/model/content/pages/documentsSlice'
import {WaiversReducer} from '@/model/content/waivers/waiversSlice'
import {EventsReducer} from '@/model/events/eventsSlice'
import {CommunitiesReducer} from '@/model/groups/communitiesSlice'
import {GroupDiscoveryReducer} from '@/model/groups/discovery/groupDiscoverySlice'
import {IcebreakerReducer} from '@/model/groups/icebreakersSlice'
import {InvitesReducer} from '@/model/groups/invitesSlice'
import {MarketplacesReducer} from '@/model/groups/networks/marketplacesSlice'
import {ShopsReducer} from '@/model/groups/networks/shopsSlice'
import {CommunityProfilesReducer} from '@/model/groups/profile/communityProfilesSlice'
import {PhotosReducer} from '@/model/media/photosSlice'
import {AppNavigationReducer} from '@/model/navigation/appNavigationSlice'
import {NavigationReducer} from '@/model/navigation/navigationSlice'
import {NotificationsReducer} from '@/model/notifications/notificationsSlice'
import {StripeReducer} from '@/model/payments/stripeSlice'
import {AppStateReducer} from '@/model/store/appStateSlice'
import {UiReducer} from '@/model/store/uiSlice'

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
