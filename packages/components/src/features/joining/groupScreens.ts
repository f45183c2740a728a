import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {GroupDiscoveryScreen} from './discovery/GroupDiscoveryScreen'
import {GroupFeedScreen} from './feed/GroupFeedScreen'
import {CommunityPageScreen} from './groupPage/CommunityPageScreen'
import {EditCommunityPageScreen} from './groupPage/EditCommunityPageScreen'
import {GroupPaywallScreen} from './groupPage/GroupPaywallScreen'
import {GroupSettingsScreen} from './groupTab/GroupSettingsScreen'
import {PersonalInvitationScreen} from './invitation/PersonalInvitationScreen'
import {NewMemberOnboardingScreen} from './onboarding/NewMemberOnboardingScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      EditCommunityPageScreen: {communityId: string}
      GroupDiscoveryScreen: undefined
      GroupFeedScreen: undefined
      GroupPageScreen: {
        discoveryCommunityId: string
        /** The page is opened for an invitation. */
        invite?: boolean
      }
      GroupPaywallScreen: undefined
      GroupSettingsScreen: {referrer?: string} | undefined
      NewMemberOnboardingScreen: undefined
      PersonalInvitationScreen: {communityId?: string; inviteId: string}
    }
  }
}

export const groupScreens = {
  EditCommunityPageScreen: {
    component: () => EditCommunityPageScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_Appearance)],
    stacks: ['everywhere'],
  },
  GroupDiscoveryScreen: {
    component: () => GroupDiscoveryScreen,
    links: [link('DiscoveryStack', Routes.FindGroups)],
    stacks: ['DiscoveryStack'],
  },
  GroupFeedScreen: {
    component: () => GroupFeedScreen,
    links: [link('GroupFeedStack', Routes.GroupFeed)],
    stacks: ['GroupFeedStack'],
  },
  GroupPageScreen: {
    component: () => CommunityPageScreen,
    links: [link('DiscoveryStack', '/g/:discoveryCommunityId')],
    stacks: ['everywhere'],
  },
  GroupPaywallScreen: {component: () => GroupPaywallScreen, stacks: []},
  GroupSettingsScreen: {
    component: () => GroupSettingsScreen,
    links: [
      link('GroupSettingsStack', Routes.GroupSettings),
      link('GroupSettingsStack', Routes.Benefits),
      link('GroupSettingsStack', '/groupSettings/:communityId/pages'),
    ],
    stacks: ['GroupSettingsStack'],
  },
  NewMemberOnboardingScreen: {component: () => NewMemberOnboardingScreen, stacks: []},
  PersonalInvitationScreen: {
    component: () => PersonalInvitationScreen,
    links: [link('InviteStack', Routes.PersonalInvitationScreen)],
    stacks: ['InviteStack'],
  },
} satisfies ScreenTable
