import type {ZorviConfig} from '../../config/ZorviConfig'

/** What every stack of the app shares: screens draw their own bars. */
export const StackScreenOptions = ({ANIMATIONS_DISABLED}: ZorviConfig) => ({
  animation: ANIMATIONS_DISABLED ? ('none' as const) : ('ios_from_right' as const),
  gestureEnabled: true,
  headerShown: false,
})

/** The areas that the top bar opens; each is a stack of its own. */
export const TopNavScreens = [
  'DirectChatStack',
  'MyAccountStack',
  'MyEventsStack',
  'NotificationCenterStack',
] as const

export const EventStackScreens = [
  'EventScreen',
  'EventChatScreen',
  'CollabRequestScreen',
  'AddEventScreen',
  'EditEventScreen',
] as const

/** Can be opened above any tab, so that going back returns to the tab. */
export const CommonScreens = [
  ...EventStackScreens,
  'GroupPageScreen',
  'EditCommunityPageScreen',
  'PublicEventScreen',
  'PublicEventMediaAlbumScreen',
  'PublicEventChatScreen',
  'MembershipTierEducationScreen',
  'CreateMembershipTierScreen',
  'EditMembershipTierScreen',
  'PaidMembershipSettingsScreen',
  'MembershipPlanMembersScreen',
  'BankAccountSettingsScreen',
  'ProfileDetail',
  'EmailSettingsScreen',
  'DirectChatScreen',
  'ChatDetailsScreen',
  'GroupSearchScreen',
  'IcebreakersScreen',
  'MyPaymentsScreen',
  'RolePermissionsScreen',
  'NotificationSettingsScreen',
] as const

export const NewGroupScreens = ['NewGroupFlowScreen'] as const
