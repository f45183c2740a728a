import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {CollabRequestScreen} from './CollabRequestScreen'
import {EventScreen, PublicEventScreen} from './EventScreen'

type EventParams = {communityId?: string; eventId: string; inviteId?: string}

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      CollabRequestScreen: {communityId: string; eventId: string}
      EventScreen: EventParams
      GroupFeed_EventScreen: EventParams
      PublicEventScreen: EventParams & {discoveryCommunityId?: string}
    }
  }
}

export const eventPageScreens = {
  CollabRequestScreen: {
    component: () => CollabRequestScreen,
    links: [link('EventsStack', Routes.Event_Collab_Request)],
    stacks: ['everywhere'],
  },
  EventScreen: {
    component: () => EventScreen,
    links: [
      link('EventsStack', Routes.Event_Details),
      link('EventsStack', Routes.Event_DraftDetails),
      link('MyEventsStack', Routes.MyEvents_Event_Details),
    ],
    stacks: ['everywhere'],
  },
  GroupFeed_EventScreen: {
    component: () => EventScreen,
    links: [link('GroupFeedStack', Routes.GroupFeed_Event)],
    stacks: ['GroupFeedStack'],
  },
  PublicEventScreen: {
    component: () => PublicEventScreen,
    links: [link('DiscoveryStack', Routes.Event_PublicDetails)],
    stacks: ['everywhere'],
  },
} satisfies ScreenTable
