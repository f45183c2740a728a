import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {ChatScreen} from './screen/ChatScreen'
import {DirectChatScreen} from './screen/DirectChatScreen'

type ThreadParams = {communityId?: string; threadId: string; threadType?: string}

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      BenefitChatScreen: {benefitId: string; communityId?: string}
      DirectChatScreen: {threadId: string}
      EventChatScreen: ThreadParams
      GroupFeed_EventChatScreen: ThreadParams
      GroupFeed_TopicScreen: ThreadParams
      PublicEventChatScreen: ThreadParams
      TopicsChatScreen: ThreadParams
    }
  }
}

export const chatScreens = {
  BenefitChatScreen: {
    component: () => ChatScreen,
    links: [link('GroupSettingsStack', Routes.Benefits_Chat)],
    stacks: ['GroupSettingsStack'],
  },
  DirectChatScreen: {
    component: () => DirectChatScreen,
    links: [link('DirectChatStack', Routes.DirectChats_Chat)],
    stacks: ['DirectChatStack', 'everywhere'],
  },
  EventChatScreen: {
    component: () => ChatScreen,
    links: [link('EventsStack', '/events/:communityId/:threadId/chat')],
    stacks: ['everywhere'],
  },
  GroupFeed_EventChatScreen: {
    component: () => ChatScreen,
    stacks: ['GroupFeedStack'],
  },
  GroupFeed_TopicScreen: {
    component: () => ChatScreen,
    links: [link('GroupFeedStack', Routes.GroupFeed_Topic)],
    stacks: ['GroupFeedStack'],
  },
  PublicEventChatScreen: {
    component: () => DirectChatScreen,
    links: [link('DiscoveryStack', '/event/:threadId/chat')],
    stacks: ['everywhere'],
  },
  TopicsChatScreen: {
    component: () => ChatScreen,
    links: [link('TopicsStack', Routes.Topics_Thread)],
    stacks: ['TopicsStack'],
  },
} satisfies ScreenTable
