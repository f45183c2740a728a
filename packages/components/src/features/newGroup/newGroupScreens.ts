import {ZorviRoutes as Routes} from '../../model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '../../model/navigation/screenTable'
import {GroupDiscoveryScreen} from '../joining/discovery/GroupDiscoveryScreen'
import {NewGroupFlowScreen} from './NewGroupFlowScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      GroupDiscoveryScreen: undefined
      NewGroupFlowScreen: {context?: string} | undefined
    }
  }
}

export const newGroupScreens = {
  GroupDiscoveryScreen: {
    component: () => GroupDiscoveryScreen,
    links: [link('DiscoveryStack', Routes.FindGroups)],
    stacks: ['DiscoveryStack'],
  },
  NewGroupFlowScreen: {
    component: () => NewGroupFlowScreen,
    links: [link('NewGroupStack', Routes.NewGroup)],
    stacks: ['DiscoveryStack', 'NewGroupStack'],
  },
} satisfies ScreenTable
