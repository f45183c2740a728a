/*
 * Describes the group screens to the navigator in two matching parts. The global declaration gives
 * each route its parameter types, and the table below gives each route its component, links and
 * stacks. Both are keyed by route name, so a route that is renamed in one part has to be renamed
 * in the other.
 */
import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {GroupFeedScreen} from './feed/GroupFeedScreen'
import {CommunityPageScreen} from './groupPage/CommunityPageScreen'
import {EditCommunityPageScreen} from './appearance/EditCommunityPageScreen'
import {GroupPaywallScreen} from './groupPage/GroupPaywallScreen'
import {GroupSettingsScreen} from './groupTab/GroupSettingsScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      EditCommunityPageScreen: {communityId: string}
      GroupFeedScreen: undefined
      GroupPageScreen: {
        discoveryCommunityId: string
        /** Whether the page was opened from an invite link. */
        invite?: boolean
      }
      GroupPaywallScreen: undefined
      GroupSettingsScreen: {referrer?: string} | undefined
    }
  }
}

/**
 * `satisfies` checks the table against ScreenTable but keeps the exact types of its keys and
 * values.
 */
export const groupScreens = {
  EditCommunityPageScreen: {
    // The arrow function delays reading the imported component until it is called, not while this
    // table is built.
    component: () => EditCommunityPageScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_Appearance)],
    stacks: ['everywhere'],
  },
  GroupFeedScreen: {
    component: () => GroupFeedScreen,
    links: [link('GroupFeedStack', Routes.GroupFeed)],
    stacks: ['GroupFeedStack'],
  },
  GroupPageScreen: {
    // Route and component names differ here. The link's placeholder has the same name as the route
    // parameter.
    component: () => CommunityPageScreen,
    links: [link('DiscoveryStack', '/g/:discoveryCommunityId')],
    stacks: ['everywhere'],
  },
  GroupPaywallScreen: {component: () => GroupPaywallScreen, stacks: []},
  GroupSettingsScreen: {
    // The referrer parser below accepts one exact text, the one that GroupSettings compares with.
    // Any other value becomes undefined.
    component: () => GroupSettingsScreen,
    links: [
      link('GroupSettingsStack', Routes.GroupSettings),
      link('GroupSettingsStack', Routes.Benefits),
      link('GroupSettingsStack', '/groupSettings/:communityId/pages'),
    ],
    query: {referrer: text => (text === 'CheckInMilestone' ? text : undefined)},
    stacks: ['GroupSettingsStack'],
  },
} satisfies ScreenTable
