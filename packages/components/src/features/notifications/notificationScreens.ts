import {link, type ScreenTable} from '../navigation/screenTable'
import {ZorviRoutes as Routes} from '../navigation/ZorviRoutes'
import {placeholderFor} from '../standIns/placeholderScreens'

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
    component: () => placeholderFor('NotificationCenterScreen'),
    links: [
      link('NotificationCenterStack', Routes.NotificationCenter),
      link('NotificationCenterStack', '/notificationCenter'),
    ],
    stacks: ['NotificationCenterStack'],
  },
  NotificationSettingsScreen: {
    component: () => placeholderFor('NotificationSettingsScreen'),
    links: [link('MyAccountStack', Routes.MyAccount_Notifications)],
    stacks: ['everywhere', 'MyAccountStack'],
  },
} satisfies ScreenTable
