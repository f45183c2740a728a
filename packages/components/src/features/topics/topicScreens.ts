import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {ChatDetailsScreen} from './details/ChatDetailsScreen'
import {AddUsersToChatScreen} from './directs/AddUsersToChatScreen'
import {DirectChatSummaryScreen} from './directs/DirectChatSummaryScreen'
import {NewChatScreen} from './directs/NewChatScreen'
import {CreateTopicScreen} from './editor/CreateTopicScreen'
import {ManageTopicScreen} from './editor/ManageTopicScreen'
import {TopicsScreen} from './tab/TopicsScreen'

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
    component: () => ChatDetailsScreen,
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
    component: () => ManageTopicScreen,
    links: [link('GroupFeedStack', Routes.GroupFeed_ManageTopic)],
    stacks: ['GroupFeedStack'],
  },
  ManageTopicScreen: {
    component: () => ManageTopicScreen,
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
