import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {GroupSearchScreen} from './assistant/GroupSearchScreen'
import {EmailSettingsScreen} from './digest/EmailSettingsScreen'
import {ViewFeedbackAdminScreen} from './feedback/ViewFeedbackAdminScreen'
import {GroupAdminScreen} from './GroupAdminScreen'
import {IcebreakersScreen} from './icebreakers/IcebreakersScreen'
import {LinkSettingsScreen} from './links/LinkSettingsScreen'
import {MailchimpSettingsScreen} from './mailchimp/MailchimpSettingsScreen'
import {PaidMembersDashboardScreen} from './metrics/PaidMembersDashboardScreen'
import {PaymentsDashboardScreen} from './metrics/PaymentsDashboardScreen'
import {PrivateMemberInfoScreen} from './privateInfo/PrivateMemberInfoScreen'
import {WaiverAdminScreen} from './WaiverAdminScreen'
import {WelcomeMessageAdminScreen} from './welcome/WelcomeMessageAdminScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      EmailSettingsScreen: undefined
      GroupAdminScreen: undefined
      GroupSearchScreen: {communityId: string}
      IcebreakersScreen: undefined
      LinkSettingsScreen: undefined
      MailchimpSettingsScreen: undefined
      PaidMembersDashboardScreen: undefined
      PaymentsDashboardScreen: undefined
      PrivateMemberInfoScreen: undefined
      ViewFeedbackAdminScreen: undefined
      WaiverAdminScreen: undefined
      WelcomeMessageAdminScreen: undefined
    }
  }
}

export const adminScreens = {
  EmailSettingsScreen: {
    component: () => EmailSettingsScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_EmailNewsletter)],
    stacks: ['everywhere'],
  },
  GroupAdminScreen: {
    component: () => GroupAdminScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin)],
    stacks: ['GroupAdminStack'],
  },
  GroupSearchScreen: {component: () => GroupSearchScreen, stacks: ['everywhere']},
  IcebreakersScreen: {
    component: () => IcebreakersScreen,
    links: [link('GroupAdminStack', '/groupSettings/:communityId/profiles')],
    stacks: ['everywhere'],
  },
  LinkSettingsScreen: {
    component: () => LinkSettingsScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_LinkSettings)],
    stacks: ['GroupAdminStack'],
  },
  MailchimpSettingsScreen: {
    component: () => MailchimpSettingsScreen,
    stacks: ['GroupAdminStack'],
  },
  PaidMembersDashboardScreen: {
    component: () => PaidMembersDashboardScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_Dashboard_PaidMembers)],
    stacks: ['GroupAdminStack'],
  },
  PaymentsDashboardScreen: {
    component: () => PaymentsDashboardScreen,
    stacks: ['GroupAdminStack'],
  },
  PrivateMemberInfoScreen: {
    component: () => PrivateMemberInfoScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_PrivateMemberInfo)],
    stacks: ['GroupAdminStack'],
  },
  ViewFeedbackAdminScreen: {
    component: () => ViewFeedbackAdminScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_ViewFeedback)],
    stacks: ['GroupAdminStack'],
  },
  WaiverAdminScreen: {
    component: () => WaiverAdminScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_WaiverEdit)],
    stacks: ['GroupAdminStack'],
  },
  WelcomeMessageAdminScreen: {
    component: () => WelcomeMessageAdminScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_WelcomeMessage)],
    stacks: ['GroupAdminStack'],
  },
} satisfies ScreenTable
