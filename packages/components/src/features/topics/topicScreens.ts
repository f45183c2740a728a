import {link, type ScreenTable} from '../navigation/screenTable'
import {ZorviRoutes as Routes} from '../navigation/ZorviRoutes'
import {placeholderFor} from '../standIns/placeholderScreens'
import {CreateTopicScreen} from './CreateTopicScreen'
import {DirectChatSummaryScreen} from './DirectChatSummaryScreen'
import {AddUsersToChatScreen, NewChatScreen} from './NewChatScreen'
import {TopicsScreen} from './TopicsScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      AddUsersToChatScreen: {threadId: string}
      ChatDetailsScreen: {threadId: string}
      CreateTopicScreen: undefined
      DirectChatSummaryScreen: undefined
      GroupFeed_ManageTopicScreen: {communityId?: string; threadId: string}
      ManageTopicScreen: {communityId?: string; threadId: string}
      NewChatScreen: undefined
      TopicsScreen: undefined
    }
  }
}

export const topicScreens = {
  AddUsersToChatScreen: {
    component: () => AddUsersToChatScreen,
    stacks: ['DirectChatStack'],
  },
  ChatDetailsScreen: {
    component: () => placeholderFor('ChatDetailsScreen'),
    stacks: ['DirectChatStack', 'everywhere'],
  },
  CreateTopicScreen: {
    component: () => CreateTopicScreen,
    links: [link('TopicsStack', Routes.Topics_Add)],
    stacks: ['TopicsStack'],
  },
  DirectChatSummaryScreen: {
    component: () => DirectChatSummaryScreen,
    links: [link('DirectChatStack', Routes.DirectChats)],
    stacks: ['DirectChatStack'],
  },
  GroupFeed_ManageTopicScreen: {
    component: () => placeholderFor('GroupFeed_ManageTopicScreen'),
    links: [link('GroupFeedStack', Routes.GroupFeed_ManageTopic)],
    stacks: ['GroupFeedStack'],
  },
  ManageTopicScreen: {
    component: () => placeholderFor('ManageTopicScreen'),
    links: [link('TopicsStack', Routes.Topics_Edit)],
    stacks: ['TopicsStack'],
  },
  NewChatScreen: {
    component: () => NewChatScreen,
    links: [link('DirectChatStack', Routes.DirectChats_New)],
    stacks: ['DirectChatStack'],
  },
  TopicsScreen: {
    component: () => TopicsScreen,
    links: [link('TopicsStack', Routes.Topics)],
    stacks: ['TopicsStack'],
  },
} satisfies ScreenTable
