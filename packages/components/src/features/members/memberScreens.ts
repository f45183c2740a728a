import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {linkedId} from '@/model/navigation/links/pathSegments'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {MembersScreen} from './directory/MembersScreen'
import {LeaderBoardScreen} from './leaderboard/LeaderBoardScreen'
import {ProfileDetail} from './profile/ProfileDetail'

type ProfileParams = {
  /** The `:communityId` of a deep link, used without a `contextCommunityId`. */
  communityId?: string
  contextCommunityId?: string
  disableChat?: boolean
  /** Other members to browse from this profile, and the title of their list. */
  moreMembersBucketName?: string
  moreMembersList?: string[]
  moreMembersTitle?: string
  userId: string
}

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      LeaderBoardScreen: undefined
      MembersScreen: undefined
      ProfileDetail: ProfileParams
    }
  }
}

export const memberScreens = {
  LeaderBoardScreen: {
    component: () => LeaderBoardScreen,
    links: [link('MembersStack', Routes.Members_CheckinLeaderboard)],
    stacks: ['MembersStack'],
  },
  MembersScreen: {
    component: () => MembersScreen,
    links: [link('MembersStack', Routes.Members), link('MembersStack', Routes.Members_EmailInvite)],
    stacks: ['MembersStack'],
  },
  ProfileDetail: {
    component: () => ProfileDetail,
    links: [link('MembersStack', Routes.Members_Profile)],
    query: {contextCommunityId: linkedId},
    stacks: ['everywhere'],
  },
} satisfies ScreenTable
