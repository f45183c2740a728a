/*
 * Compares the cost of two event tasks at a large and a small number of events: building the list,
 * and storing one reply up to its flush. Both take their events from eventOf and prepare their
 * data before handing back the function to be timed, so that only the task itself counts. The
 * results are limits on growth, not on absolute times.
 */
import {combineReducers} from '@reduxjs/toolkit'
import {buildEventList} from '../packages/components/src/features/events/groupEvents/buildEventList.ts'
import {UserProfilesReducer} from '../packages/components/src/model/auth/profiles/userProfilesSlice.ts'
import type {
  EventAttendance,
  EventRecord,
} from '../packages/components/src/model/events/eventRecords.ts'
import {
  EntireEventAttendanceUpdated,
  EventUpdated,
  OneEventAttendanceUpdated,
} from '../packages/components/src/model/events/eventsActions.ts'
import {EventsReducer} from '../packages/components/src/model/events/eventsSlice.ts'
import {openStore} from './openStore.ts'
import {compareInTurns, type Ratio} from './ratio.ts'

const hour = 60 * 60 * 1000

/**
 * Spreads the events around now, 20 hours apart: with a count of 200, id 0 lies 2,000 hours back,
 * id 100 is now and id 199 is 1,980 hours ahead.
 */
const eventOf = (id: number, count: number): EventRecord => ({
  communityId: 'run',
  eventId: `event-${id}`,
  name: `Morning Run ${id}`,
  schemaVersion: 2,
  timestamp: Date.now() + (id - count / 2) * 20 * hour,
})

const measureList = async (): Promise<Ratio> => {
  const build = (count: number) => {
    const events = Array.from({length: count}, (_, id) => eventOf(id, count))
    return () => buildEventList({pages: [{events}], pendingCount: 1, searchText: ''})
  }
  // Ten times the events may cost up to 12 times as much, so linear growth passes.
  return {
    ...(await compareInTurns(build(2000), build(200), {turns: 60})),
    atMost: 12,
    label: 'Building the list of 2,000 events, compared to 200',
  }
}

const answers: EventAttendance = Object.fromEntries(
  Array.from({length: 50}, (_, id) => [
    `user-${id}`,
    {fullName: `Person ${id}`, going: 'yes', timestampLastModified: id},
  ]),
)

const holdEvents = async (count: number) => {
  const {dispatch, flush} = await openStore(
    combineReducers({events: EventsReducer, userProfiles: UserProfilesReducer}),
  )
  for (let id = 0; id < count; id++) {
    const event = eventOf(id, count)
    const eventId = event.eventId ?? ''
    dispatch(EventUpdated({event, eventId}))
    dispatch(EntireEventAttendanceUpdated({activeUserId: '', attendance: answers, eventId}))
  }
  await flush()
  let message = 0
  return async () => {
    // The counter gives each reply a new text, so it never repeats the stored one. It has already
    // gone up when eventId is built: the first call sends message 0 to event-1, the tenth sends
    // message 9 to event-0. Only these ten events change, and the small store has them too.
    const eventAttendance = {going: 'yes', message: String(message++)} as const
    const eventId = `event-${message % 10}`
    dispatch(OneEventAttendanceUpdated({eventAttendance, eventId, userId: 'user-7'}))
    await flush()
  }
}

const measureAnswer = async (): Promise<Ratio> => {
  const [few, many] = [await holdEvents(10), await holdEvents(200)]
  return {
    ...(await compareInTurns(many, few, {turns: 600, warmUp: 200})),
    atMost: 2,
    label: 'Storing a new reply with 200 stored events, compared to 10 (without rendering)',
  }
}

export const measure = async (): Promise<Ratio[]> => [await measureList(), await measureAnswer()]
