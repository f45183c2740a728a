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
) => {
  const openScreen = getFocusedRouteNameFromRoute(tabRoute)
  return !openScreen || openScreen === rootOfStack(tabRoute.name)
}
