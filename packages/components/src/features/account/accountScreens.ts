import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {MyGroupProfileScreen} from './group/MyGroupProfileScreen'
import {MyGroupSettingsScreen} from './group/MyGroupSettingsScreen'
import {AccountSettingsScreen} from './login/AccountSettingsScreen'
import {ChangeLoginScreen} from './login/ChangeLoginScreen'
import {ChangePasswordScreen} from './login/ChangePasswordScreen'
import {
  PhoneNumberVerificationCodeScreen,
  PhoneNumberVerificationConfirmScreen,
  PhoneNumberVerificationRequestScreen,
} from './phone/phoneScreens'
import {EditPrivateInfoScreen, MissingPrivateInfoScreen} from './privateInfo/privateInfoScreens'
import {MyAccountScreen} from './profile/MyAccountScreen'
import {MyProfileEditScreen} from './profile/MyProfileEditScreen'
import {MySettingsScreen} from './settings/MySettingsScreen'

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
      PhoneNumberVerificationCodeScreen:
        {country?: string; phoneNumber?: string; verificationId?: string} | undefined
      PhoneNumberVerificationConfirmScreen: {isVerified?: boolean} | undefined
      PhoneNumberVerificationScreen: undefined
    }
  }
}

export const accountScreens = {
  AccountSettingsScreen: {
    component: () => AccountSettingsScreen,
    links: [link('MyAccountStack', Routes.MyAccount_Auth)],
    stacks: ['MyAccountStack'],
  },
  ChangeLoginScreen: {
    component: () => ChangeLoginScreen,
    links: [link('MyAccountStack', Routes.MyAccount_Auth_ChangeLogin)],
    stacks: ['MyAccountStack'],
  },
  ChangePasswordScreen: {
    component: () => ChangePasswordScreen,
    links: [link('MyAccountStack', Routes.MyAccount_Auth_ChangePassword)],
    stacks: ['MyAccountStack'],
  },
  EditPrivateInfoScreen: {
    component: () => EditPrivateInfoScreen,
    links: [
      link('MyAccountStack', Routes.MyAccount_GroupSettings_PrivateInfo),
      link('MyAccountStack', '/userProfile/:communityId/editPrivateInfo'),
    ],
    stacks: ['MyAccountStack'],
  },
  MissingPrivateInfoScreen: {
    component: () => MissingPrivateInfoScreen,
    stacks: [],
  },
  MyAccountScreen: {
    component: () => MyAccountScreen,
    links: [link('MyAccountStack', Routes.MyAccount)],
    stacks: ['MyAccountStack'],
  },
  MyGroupProfileScreen: {
    component: () => MyGroupProfileScreen,
    links: [link('MyAccountStack', Routes.MyAccount_GroupSettings_Profile)],
    stacks: ['MyAccountStack'],
  },
  MyGroupSettingsScreen: {
    component: () => MyGroupSettingsScreen,
    links: [link('MyAccountStack', Routes.MyAccount_GroupSettings)],
    stacks: ['MyAccountStack'],
  },
  MyProfileEditScreen: {
    component: () => MyProfileEditScreen,
    links: [link('MyAccountStack', Routes.MyAccount_ProfileEdit)],
    stacks: ['MyAccountStack'],
  },
  MySettingsScreen: {
    component: () => MySettingsScreen,
    links: [link('MyAccountStack', Routes.MyAccount_Settings)],
    stacks: ['MyAccountStack'],
  },
  PhoneNumberVerificationCodeScreen: {
    component: () => PhoneNumberVerificationCodeScreen,
    links: [link('MyAccountStack', Routes.MyAccount_PhoneNumberVerificationCode)],
    stacks: ['MyAccountStack'],
  },
  PhoneNumberVerificationConfirmScreen: {
    component: () => PhoneNumberVerificationConfirmScreen,
    links: [link('MyAccountStack', Routes.MyAccount_PhoneNumberVerificationConfirm)],
    stacks: ['MyAccountStack'],
  },
  PhoneNumberVerificationScreen: {
    component: () => PhoneNumberVerificationRequestScreen,
    links: [link('MyAccountStack', Routes.MyAccount_PhoneNumberVerification)],
    stacks: ['MyAccountStack'],
  },
} satisfies ScreenTable
