import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {linkedId} from '@/model/navigation/links/pathSegments'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {DAY} from '@/model/time/durations'
import {EditEventScreen} from './EditEventScreen'

type EventEditorParams = {
  communityId?: string
  dateTimestamp?: number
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

/** Parses the day in a link. Ignores days more than 100 years away, which the date pickers can't handle. */
const linkedDay = (text: string) => {
  const day = Number(text)
  return Math.abs(day - Date.now()) < 100 * 365 * DAY ? day : undefined
}

const ownQuery = {communityId: linkedId, eventId: linkedId}

export const eventEditorScreens = {
  AddEventScreen: {
    component: () => EditEventScreen,
    links: [
      link('EventsStack', Routes.Events_Add),
      link('MyEventsStack', Routes.MyEvents_Event_Add),
    ],
    query: {...ownQuery, dateTimestamp: linkedDay},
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
    query: ownQuery,
    stacks: ['everywhere'],
  },
} satisfies ScreenTable
