/** The first screen of each stack. Links open other screens on top of it. */
export const StackRoots = {
  DirectChatStack: 'DirectChatSummaryScreen',
  DiscoveryStack: 'GroupDiscoveryScreen',
  EventsStack: 'EventSummaryScreen',
  GroupAdminStack: 'GroupAdminScreen',
  GroupFeedStack: 'GroupFeedScreen',
  GroupSettingsStack: 'GroupSettingsScreen',
  InviteStack: 'PersonalInvitationScreen',
  MembersStack: 'MembersScreen',
  MyAccountStack: 'MyAccountScreen',
  MyEventsStack: 'MyEventsScreen',
  NewGroupStack: 'NewGroupFlowScreen',
  NotificationCenterStack: 'NotificationCenterScreen',
  ReferZorviStack: 'ReferZorviScreen',
  SignedOutStack: 'LoginScreen',
  TopicsStack: 'TopicsScreen',
} as const

export type StackName = keyof typeof StackRoots

export const rootOfStack = (name: string): string | undefined =>
  Object.hasOwn(StackRoots, name) ? StackRoots[name as StackName] : undefined

/** The stacks that the top bar opens from anywhere. */
export const TopNavScreens = [
  'DirectChatStack',
  'MyAccountStack',
  'MyEventsStack',
  'NotificationCenterStack',
] as const satisfies readonly StackName[]

/** Personal stacks open on top of a group's screens but belong to no group. */
export const isPersonalArea = ({name}: {name: string}) => TopNavScreens.some(area => area === name)
