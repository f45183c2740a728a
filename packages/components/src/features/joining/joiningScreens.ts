import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {GroupDiscoveryScreen} from './discovery/GroupDiscoveryScreen'
import {PersonalInvitationScreen} from './invitation/PersonalInvitationScreen'
import {NewMemberOnboardingScreen} from './onboarding/NewMemberOnboardingScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      GroupDiscoveryScreen: undefined
      NewMemberOnboardingScreen: undefined
      PersonalInvitationScreen: {communityId?: string; inviteId: string}
    }
  }
}

export const joiningScreens = {
  GroupDiscoveryScreen: {
    component: () => GroupDiscoveryScreen,
    links: [link('DiscoveryStack', Routes.FindGroups)],
    stacks: ['DiscoveryStack'],
  },
  NewMemberOnboardingScreen: {component: () => NewMemberOnboardingScreen, stacks: []},
  PersonalInvitationScreen: {
    component: () => PersonalInvitationScreen,
    links: [link('InviteStack', Routes.PersonalInvitationScreen)],
    stacks: ['InviteStack'],
  },
} satisfies ScreenTable
