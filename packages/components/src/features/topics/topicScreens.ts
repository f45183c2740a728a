import {link, type ScreenTable} from '../navigation/screenTable'
import {ZorviRoutes as Routes} from '../navigation/ZorviRoutes'
import {placeholderFor} from '../standIns/placeholderScreens'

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
    component: () => placeholderFor('AddUsersToChatScreen'),
    stacks: ['DirectChatStack'],
  },
  ChatDetailsScreen: {
    component: () => placeholderFor('ChatDetailsScreen'),
    stacks: ['DirectChatStack', 'everywhere'],
  },
  CreateTopicScreen: {
    component: () => placeholderFor('CreateTopicScreen'),
    links: [link('TopicsStack', Routes.Topics_Add)],
    stacks: ['TopicsStack'],
  },
  DirectChatSummaryScreen: {
    component: () => placeholderFor('DirectChatSummaryScreen'),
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
    component: () => placeholderFor('NewChatScreen'),
    links: [link('DirectChatStack', Routes.DirectChats_New)],
    stacks: ['DirectChatStack'],
  },
  TopicsScreen: {
    component: () => placeholderFor('TopicsScreen'),
    links: [link('TopicsStack', Routes.Topics)],
    stacks: ['TopicsStack'],
  },
} satisfies ScreenTable
