import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {NotificationCenterScreen} from './inbox/NotificationCenterScreen'
import {NotificationSettingsScreen} from './settings/NotificationSettingsScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      NotificationCenterScreen: undefined
      NotificationSettingsScreen: undefined
    }
  }
}

export const notificationScreens = {
  NotificationCenterScreen: {
    component: () => NotificationCenterScreen,
    links: [
      link('NotificationCenterStack', Routes.NotificationCenter),
      link('NotificationCenterStack', '/notificationCenter'),
    ],
    stacks: ['NotificationCenterStack'],
  },
  NotificationSettingsScreen: {
    component: () => NotificationSettingsScreen,
    links: [link('MyAccountStack', Routes.MyAccount_Notifications)],
    stacks: ['everywhere', 'MyAccountStack'],
  },
} satisfies ScreenTable
