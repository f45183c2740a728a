import {ZorviRoutes as Routes} from '../../model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '../../model/navigation/screenTable'
import {PersonalInvitationScreen} from './PersonalInvitationScreen'
import {ReferZorviScreen} from './referral/ReferZorviScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      PersonalInvitationScreen: {communityId?: string; inviteId: string}
      ReferZorviScreen: undefined
    }
  }
}

export const inviteScreens = {
  PersonalInvitationScreen: {
    component: () => PersonalInvitationScreen,
    links: [link('InviteStack', Routes.PersonalInvitationScreen)],
    stacks: ['InviteStack'],
  },
  ReferZorviScreen: {
    component: () => ReferZorviScreen,
    links: [link('ReferZorviStack', Routes.ReferZorvi)],
    stacks: ['ReferZorviStack'],
  },
} satisfies ScreenTable
