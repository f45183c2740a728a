/** The first screen of each stack; it lies beneath whatever a link opens there. */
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

/** The areas that the top bar opens, wherever a person is. */
export const TopNavScreens = [
  'DirectChatStack',
  'MyAccountStack',
  'MyEventsStack',
  'NotificationCenterStack',
] as const satisfies readonly StackName[]

/** They lie above a group's screens and belong to no group. */
export const isPersonalArea = ({name}: {name: string}) => TopNavScreens.some(area => area === name)
