import {ZorviRoutes as Routes} from '../../model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '../../model/navigation/screenTable'
import {MyMembershipScreen} from './myMembership/MyMembershipScreen'
import {MyPaymentsScreen} from './myPayments/MyPaymentsScreen'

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
    component: () => MyMembershipScreen,
    links: [link('MyAccountStack', Routes.MyAccount_GroupSettings_Membership)],
    stacks: ['MyAccountStack'],
  },
  MyPaymentsScreen: {
    component: () => MyPaymentsScreen,
    links: [link('MyAccountStack', Routes.MyAccount_Payments)],
    stacks: ['everywhere', 'MyAccountStack'],
  },
} satisfies ScreenTable
