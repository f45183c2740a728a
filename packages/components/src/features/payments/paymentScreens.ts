import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {MyMembershipScreen} from './myMembership/MyMembershipScreen'
import {MyPaymentsScreen} from './myPayments/MyPaymentsScreen'
import {BankAccountSettingsScreen} from './payout/BankAccountSettingsScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      BankAccountSettingsScreen: undefined
      MyMembershipScreen: {communityId: string}
      MyPaymentsScreen: undefined
    }
  }
}

export const paymentScreens = {
  BankAccountSettingsScreen: {
    component: () => BankAccountSettingsScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_BankAccountSettings)],
    stacks: ['everywhere'],
  },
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
