import {ZorviRoutes as Routes} from '../../model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '../../model/navigation/screenTable'
import {MemberRolesScreen} from '../roles/list/MemberRolesScreen'
import {RolePermissionsScreen} from '../roles/permissions/RolePermissionsScreen'
import {MembersScreen} from './directory/MembersScreen'
import {LeaderBoardScreen} from './leaderboard/LeaderBoardScreen'
import {ProfileDetail} from './profile/ProfileDetail'

type ProfileParams = {
  /** Comes with a link, which knows no other group. */
  communityId?: string
  contextCommunityId?: string
  disableChat?: boolean
  /** People to leaf through from there, and what they have in common. */
  moreMembersBucketName?: string
  moreMembersList?: string[]
  moreMembersTitle?: string
  userId: string
}

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      LeaderBoardScreen: undefined
      MemberRolesScreen: undefined
      MembersScreen: undefined
      ProfileDetail: ProfileParams
      RolePermissionsScreen: undefined
    }
  }
}

export const memberScreens = {
  LeaderBoardScreen: {
    component: () => LeaderBoardScreen,
    links: [link('MembersStack', Routes.Members_CheckinLeaderboard)],
    stacks: ['MembersStack'],
  },
  MemberRolesScreen: {
    component: () => MemberRolesScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_Roles)],
    stacks: ['GroupAdminStack'],
  },
  MembersScreen: {
    component: () => MembersScreen,
    links: [link('MembersStack', Routes.Members), link('MembersStack', Routes.Members_EmailInvite)],
    stacks: ['MembersStack'],
  },
  ProfileDetail: {
    component: () => ProfileDetail,
    links: [link('MembersStack', Routes.Members_Profile)],
    stacks: ['everywhere'],
  },
  RolePermissionsScreen: {
    component: () => RolePermissionsScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_Permissions)],
    stacks: ['everywhere'],
  },
} satisfies ScreenTable
