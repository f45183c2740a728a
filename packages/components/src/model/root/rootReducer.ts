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

/** Returns a new object on every call. */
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

/** The sign-in state isn't persisted; Firebase provides it at every start. */
export const rootReducerPersistBlacklist = ['auth'] as const

/**
 * Fields left out of persisted slices: API keys of other services, and an error that a restart
 * fixes.
 */
const nonPersistedFields = ['communities.adminSettings', 'ui.storeError'] as const

export const persistBlacklist = [...rootReducerPersistBlacklist, ...nonPersistedFields]

/**
 * The times up to which the device has stored whole lists. Without them, the lists are loaded again. Other lists
 * resume at the newest entry that they contain.
 */
export const resumePoints = [
  'communities.communityHiddenMembersMaxUpdateTimestamp',
  'communities.communityMembersMaxUpdateTimestamp',
  'photos.FIELD_MOST_RECENT_COMMUNITY_PHOTO_TIMESTAMP',
  'photos.FIELD_MOST_RECENT_PRIVATE_CHAT_PHOTO_TIMESTAMP',
  'threads.threadLoadedMessagesLatestTimestamp',
]

export const rootReducer = combineReducers(rootReducerConfig)
