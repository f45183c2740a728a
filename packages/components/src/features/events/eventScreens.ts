import {link, type ScreenTable} from '../navigation/screenTable'
import {ZorviRoutes as Routes} from '../navigation/ZorviRoutes'
import {placeholderFor} from '../standIns/placeholderScreens'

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
    component: () => placeholderFor('EventSummaryScreen'),
    links: [link('EventsStack', Routes.Events)],
    stacks: ['EventsStack'],
  },
  MyEventsScreen: {
    component: () => placeholderFor('MyEventsScreen'),
    links: [link('MyEventsStack', Routes.MyEvents)],
    stacks: ['MyEventsStack'],
  },
} satisfies ScreenTable
