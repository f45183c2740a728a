import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {MembershipTierEducationScreen} from './introduction/MembershipTierEducationScreen'
import {CreateMembershipTierScreen, EditMembershipTierScreen} from './planEditor/planEditorScreens'
import {MembershipPlanMembersScreen} from './planMembers/MembershipPlanMembersScreen'
import {PaidMembershipSettingsScreen} from './settings/PaidMembershipSettingsScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      CreateMembershipTierScreen: undefined
      EditMembershipTierScreen: {tierId: string}
      MembershipPlanMembersScreen: {planId: string}
      MembershipTierEducationScreen: undefined
      PaidMembershipSettingsScreen: undefined
    }
  }
}

export const paidMembershipScreens = {
  CreateMembershipTierScreen: {
    component: () => CreateMembershipTierScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_CreateMembershipTier)],
    stacks: ['everywhere'],
  },
  EditMembershipTierScreen: {
    component: () => EditMembershipTierScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_EditMembershipTier)],
    stacks: ['everywhere'],
  },
  MembershipPlanMembersScreen: {
    component: () => MembershipPlanMembersScreen,
    links: [link('GroupAdminStack', '/groupSettings/:communityId/membership/list/:planId')],
    stacks: ['everywhere'],
  },
  MembershipTierEducationScreen: {
    component: () => MembershipTierEducationScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_MembershipTierEducation)],
    stacks: ['everywhere'],
  },
  PaidMembershipSettingsScreen: {
    component: () => PaidMembershipSettingsScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_PaidMemberships)],
    stacks: ['everywhere'],
  },
} satisfies ScreenTable
