import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {NewGroupFlowScreen} from './NewGroupFlowScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      NewGroupFlowScreen: {context?: string} | undefined
    }
  }
}

export const newGroupScreens = {
  NewGroupFlowScreen: {
    component: () => NewGroupFlowScreen,
    links: [link('NewGroupStack', Routes.NewGroup)],
    query: {context: text => (/^\w{1,40}$/.test(text) ? text : undefined)},
    stacks: ['DiscoveryStack', 'NewGroupStack'],
  },
} satisfies ScreenTable
