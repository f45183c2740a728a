import {link, type ScreenTable} from '../navigation/screenTable'
import {ZorviRoutes as Routes} from '../navigation/ZorviRoutes'
import {placeholderFor} from '../standIns/placeholderScreens'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      MyMembershipScreen: {communityId: string}
      MyPaymentsScreen: undefined
    }
  }
}

export const paymentScreens = {
  MyMembershipScreen: {
    component: () => placeholderFor('MyMembershipScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_GroupSettings_Membership)],
    stacks: ['MyAccountStack'],
  },
  MyPaymentsScreen: {
    component: () => placeholderFor('MyPaymentsScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_Payments)],
    stacks: ['everywhere', 'MyAccountStack'],
  },
} satisfies ScreenTable
