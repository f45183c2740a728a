import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {EventSummaryScreen} from './EventSummaryScreen'
import {MyEventsScreen} from './myEvents/MyEventsScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      EventSummaryScreen: undefined
      MyEventsScreen: undefined
    }
  }
}

export const eventScreens = {
  EventSummaryScreen: {
    component: () => EventSummaryScreen,
    links: [link('EventsStack', Routes.Events)],
    stacks: ['EventsStack'],
  },
  MyEventsScreen: {
    component: () => MyEventsScreen,
    links: [link('MyEventsStack', Routes.MyEvents)],
    stacks: ['MyEventsStack'],
  },
} satisfies ScreenTable
