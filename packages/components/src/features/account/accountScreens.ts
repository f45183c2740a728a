import {link, type ScreenTable} from '../navigation/screenTable'
import {ZorviRoutes as Routes} from '../navigation/ZorviRoutes'
import {placeholderFor} from '../standIns/placeholderScreens'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      AccountSettingsScreen: undefined
      ChangeLoginScreen: undefined
      ChangePasswordScreen: undefined
      EditPrivateInfoScreen: {communityId: string}
      MissingPrivateInfoScreen: undefined
      MyAccountScreen: undefined
      MyGroupProfileScreen: {communityId: string}
      MyGroupSettingsScreen: {communityId: string}
      MyProfileEditScreen: undefined
      MySettingsScreen: undefined
      PhoneNumberVerificationCodeScreen: {phoneNumber?: string; verificationId?: string} | undefined
      PhoneNumberVerificationConfirmScreen: undefined
      PhoneNumberVerificationScreen: undefined
    }
  }
}

export const accountScreens = {
  AccountSettingsScreen: {
    component: () => placeholderFor('AccountSettingsScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_Auth)],
    stacks: ['MyAccountStack'],
  },
  ChangeLoginScreen: {
    component: () => placeholderFor('ChangeLoginScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_Auth_ChangeLogin)],
    stacks: ['MyAccountStack'],
  },
  ChangePasswordScreen: {
    component: () => placeholderFor('ChangePasswordScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_Auth_ChangePassword)],
    stacks: ['MyAccountStack'],
  },
  EditPrivateInfoScreen: {
    component: () => placeholderFor('EditPrivateInfoScreen'),
    links: [
      link('MyAccountStack', Routes.MyAccount_GroupSettings_PrivateInfo),
      link('MyAccountStack', '/userProfile/:communityId/editPrivateInfo'),
    ],
    stacks: ['MyAccountStack'],
  },
  MissingPrivateInfoScreen: {
    component: () => placeholderFor('MissingPrivateInfoScreen'),
    stacks: [],
  },
  MyAccountScreen: {
    component: () => placeholderFor('MyAccountScreen'),
    links: [link('MyAccountStack', Routes.MyAccount)],
    stacks: ['MyAccountStack'],
  },
  MyGroupProfileScreen: {
    component: () => placeholderFor('MyGroupProfileScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_GroupSettings_Profile)],
    stacks: ['MyAccountStack'],
  },
  MyGroupSettingsScreen: {
    component: () => placeholderFor('MyGroupSettingsScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_GroupSettings)],
    stacks: ['MyAccountStack'],
  },
  MyProfileEditScreen: {
    component: () => placeholderFor('MyProfileEditScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_ProfileEdit)],
    stacks: ['MyAccountStack'],
  },
  MySettingsScreen: {
    component: () => placeholderFor('MySettingsScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_Settings)],
    stacks: ['MyAccountStack'],
  },
  PhoneNumberVerificationCodeScreen: {
    component: () => placeholderFor('PhoneNumberVerificationCodeScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_PhoneNumberVerificationCode)],
    stacks: ['MyAccountStack'],
  },
  PhoneNumberVerificationConfirmScreen: {
    component: () => placeholderFor('PhoneNumberVerificationConfirmScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_PhoneNumberVerificationConfirm)],
    stacks: ['MyAccountStack'],
  },
  PhoneNumberVerificationScreen: {
    component: () => placeholderFor('PhoneNumberVerificationScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_PhoneNumberVerification)],
    stacks: ['MyAccountStack'],
  },
} satisfies ScreenTable
