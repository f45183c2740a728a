import {link, type ScreenTable} from '../navigation/screenTable'
import {ZorviRoutes as Routes} from '../navigation/ZorviRoutes'
import {placeholderFor} from '../standIns/placeholderScreens'
import {GroupAdminScreen} from './GroupAdminScreen'
import {WaiverAdminScreen} from './WaiverAdminScreen'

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
    component: () => placeholderFor('EmailSettingsScreen'),
    links: [link('GroupAdminStack', Routes.GroupAdmin_EmailNewsletter)],
    stacks: ['everywhere'],
  },
  GroupAdminScreen: {
    component: () => GroupAdminScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin)],
    stacks: ['GroupAdminStack'],
  },
  GroupSearchScreen: {component: () => placeholderFor('GroupSearchScreen'), stacks: ['everywhere']},
  IcebreakersScreen: {
    component: () => placeholderFor('IcebreakersScreen'),
    links: [link('GroupAdminStack', '/groupSettings/:communityId/profiles')],
    stacks: ['everywhere'],
  },
  LinkSettingsScreen: {
    component: () => placeholderFor('LinkSettingsScreen'),
    links: [link('GroupAdminStack', Routes.GroupAdmin_LinkSettings)],
    stacks: ['GroupAdminStack'],
  },
  MailchimpSettingsScreen: {
    component: () => placeholderFor('MailchimpSettingsScreen'),
    stacks: ['GroupAdminStack'],
  },
  PaidMembersDashboardScreen: {
    component: () => placeholderFor('PaidMembersDashboardScreen'),
    links: [link('GroupAdminStack', Routes.GroupAdmin_Dashboard_PaidMembers)],
    stacks: ['GroupAdminStack'],
  },
  PaymentsDashboardScreen: {
    component: () => placeholderFor('PaymentsDashboardScreen'),
    stacks: ['GroupAdminStack'],
  },
  PrivateMemberInfoScreen: {
    component: () => placeholderFor('PrivateMemberInfoScreen'),
    links: [link('GroupAdminStack', Routes.GroupAdmin_PrivateMemberInfo)],
    stacks: ['GroupAdminStack'],
  },
  ViewFeedbackAdminScreen: {
    component: () => placeholderFor('ViewFeedbackAdminScreen'),
    links: [link('GroupAdminStack', Routes.GroupAdmin_ViewFeedback)],
    stacks: ['GroupAdminStack'],
  },
  WaiverAdminScreen: {
    component: () => WaiverAdminScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_WaiverEdit)],
    stacks: ['GroupAdminStack'],
  },
  WelcomeMessageAdminScreen: {
    component: () => placeholderFor('WelcomeMessageAdminScreen'),
    links: [link('GroupAdminStack', Routes.GroupAdmin_WelcomeMessage)],
    stacks: ['GroupAdminStack'],
  },
} satisfies ScreenTable
