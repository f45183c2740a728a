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

/** A tab's first screen shows the bar; deeper ones need the room. */
export const isTabBarVisible = (
  tabRoute: Parameters<typeof getFocusedRouteNameFromRoute>[0] & {name: string},
  hasLeadersStack: boolean,
) => {
  const openScreen = getFocusedRouteNameFromRoute(tabRoute)
  // A link named it; what opened is the first screen, and the state tells that only later.
  if (openScreen === 'GroupAdminStack' && !hasLeadersStack) return true
  return !openScreen || openScreen === rootOfStack(tabRoute.name)
}
