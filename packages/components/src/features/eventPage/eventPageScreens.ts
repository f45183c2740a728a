import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {linkedId} from '@/model/navigation/links/pathSegments'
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
      PublicEventScreen: EventParams & {discoveryCommunityId?: string; redirect?: '0'}
    }
  }
}

const eventQuery = {communityId: linkedId, inviteId: linkedId}

export const publicEventQuery = {
  ...eventQuery,
  redirect: (text: string) => (text === '0' ? text : undefined),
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
    query: eventQuery,
    stacks: ['everywhere'],
  },
  GroupFeed_EventScreen: {
    component: () => EventScreen,
    links: [link('GroupFeedStack', Routes.GroupFeed_Event)],
    query: eventQuery,
    stacks: ['GroupFeedStack'],
  },
  PublicEventScreen: {
    component: () => PublicEventScreen,
    links: [link('DiscoveryStack', Routes.Event_PublicDetails)],
    query: publicEventQuery,
    stacks: ['everywhere'],
  },
} satisfies ScreenTable
