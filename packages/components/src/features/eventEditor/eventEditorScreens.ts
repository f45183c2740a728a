import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {EditEventScreen} from './EditEventScreen'

type EventEditorParams = {
  communityId?: string
  dateTimestamp?: number | string
  eventId?: string
  isDuplicating?: boolean
}

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      AddEventScreen: EventEditorParams | undefined
      EditEventScreen: EventEditorParams
    }
  }
}

export const eventEditorScreens = {
  AddEventScreen: {
    component: () => EditEventScreen,
    links: [
      link('EventsStack', Routes.Events_Add),
      link('MyEventsStack', Routes.MyEvents_Event_Add),
    ],
    stacks: ['everywhere'],
  },
  EditEventScreen: {
    component: () => EditEventScreen,
    links: [
      link('EventsStack', Routes.Event_Edit),
      link('EventsStack', Routes.Event_DraftEdit),
      link('EventsStack', Routes.Event_Duplicate, {isDuplicating: true}),
      link('MyEventsStack', Routes.MyEvents_Event_Edit),
      link('MyEventsStack', Routes.MyEvents_Event_Duplicate, {isDuplicating: true}),
    ],
    stacks: ['everywhere'],
  },
} satisfies ScreenTable
