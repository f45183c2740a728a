import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {ReferZorviScreen} from './referral/ReferZorviScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      ReferZorviScreen: undefined
    }
  }
}

export const inviteScreens = {
  ReferZorviScreen: {
    component: () => ReferZorviScreen,
    links: [link('ReferZorviStack', Routes.ReferZorvi)],
    stacks: ['ReferZorviStack'],
  },
} satisfies ScreenTable
