import {getFocusedRouteNameFromRoute} from '@react-navigation/native'
import {rootOfStack} from './stackRoots'

export type GroupTab = 'events' | 'feed' | 'group' | 'members' | 'topics'

export const tabOfStack: Record<string, GroupTab> = {
  EventsStack: 'events',
  GroupFeedStack: 'feed',
  GroupSettingsStack: 'group',
  MembersStack: 'members',
  TopicsStack: 'topics',
}

/** Only a tab's first screen shows the tab bar; deeper screens need the space. */
export const isTabBarVisible = (
  tabRoute: Parameters<typeof getFocusedRouteNameFromRoute>[0] & {name: string},
  hasAdminStack: boolean,
) => {
  const openScreen = getFocusedRouteNameFromRoute(tabRoute)
  // A link requested the admin stack, but the user can't open it and sees the tab's first screen.
  // The navigation state reflects that only later.
  if (openScreen === 'GroupAdminStack' && !hasAdminStack) return true
  return !openScreen || openScreen === rootOfStack(tabRoute.name)
}
