import {link, type ScreenTable} from '../navigation/screenTable'
import {ZorviRoutes as Routes} from '../navigation/ZorviRoutes'
import {placeholderFor} from '../standIns/placeholderScreens'

type ThreadParams = {communityId?: string; threadId: string; threadType?: string}

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      BenefitChatScreen: {benefitId: string}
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
    component: () => placeholderFor('BenefitChatScreen'),
    links: [link('GroupSettingsStack', Routes.Benefits_Chat)],
    stacks: ['GroupSettingsStack'],
  },
  DirectChatScreen: {
    component: () => placeholderFor('DirectChatScreen'),
    links: [link('DirectChatStack', Routes.DirectChats_Chat)],
    stacks: ['DirectChatStack', 'everywhere'],
  },
  EventChatScreen: {
    component: () => placeholderFor('EventChatScreen'),
    links: [link('EventsStack', '/events/:communityId/:threadId/chat')],
    stacks: ['everywhere'],
  },
  GroupFeed_EventChatScreen: {
    component: () => placeholderFor('GroupFeed_EventChatScreen'),
    stacks: ['GroupFeedStack'],
  },
  GroupFeed_TopicScreen: {
    component: () => placeholderFor('GroupFeed_TopicScreen'),
    links: [link('GroupFeedStack', Routes.GroupFeed_Topic)],
    stacks: ['GroupFeedStack'],
  },
  PublicEventChatScreen: {
    component: () => placeholderFor('PublicEventChatScreen'),
    links: [link('DiscoveryStack', '/event/:threadId/chat')],
    stacks: ['everywhere'],
  },
  TopicsChatScreen: {
    component: () => placeholderFor('TopicsChatScreen'),
    links: [link('TopicsStack', Routes.Topics_Thread)],
    stacks: ['TopicsStack'],
  },
} satisfies ScreenTable
