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
import {createMemoryStoreStorage} from '../packages/components/src/model/store/storage/memoryStoreStorage.ts'
import {startStore} from '../packages/components/src/model/store/store.ts'
import {median, type Ratio, timeOf} from './ratio.ts'

const hour = 60 * 60 * 1000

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
  const few = build(200)
  const many = build(2000)
  const times: {few: number[]; many: number[]} = {few: [], many: []}
  for (let count = 0; count < 60; count++) {
    times.few.push(await timeOf(few))
    times.many.push(await timeOf(many))
  }
  const [small, large] = [median(times.few), median(times.many)]
  return {
    atMost: 12,
    detail: `${large.toFixed(2)} ms against ${small.toFixed(2)} ms`,
    ratio: large / small,
    what: 'the rows of 2,000 events against those of 200',
  }
}

const answers: EventAttendance = Object.fromEntries(
  Array.from({length: 50}, (_, id) => [
    `user-${id}`,
    {fullName: `Person ${id}`, going: 'yes', timestampLastModified: id},
  ]),
)

const holdEvents = async (count: number) => {
  const {persistor, store} = startStore({
    logError: message => console.log(message),
    persistBlacklist: [],
    reducer: combineReducers({events: EventsReducer, userProfiles: UserProfilesReducer}),
    storage: createMemoryStoreStorage(new Map()),
  })
  await new Promise<void>(resolve => persistor.subscribe(resolve))
  for (let id = 0; id < count; id++) {
    const event = eventOf(id, count)
    const eventId = event.eventId ?? ''
    store.dispatch(EventUpdated({event, eventId}))
    store.dispatch(EntireEventAttendanceUpdated({activeUserId: '', attendance: answers, eventId}))
  }
  await persistor.flush()
  let message = 0
  return async () => {
    const eventAttendance = {going: 'yes', message: String(message++)} as const
    const eventId = `event-${message % 10}`
    store.dispatch(OneEventAttendanceUpdated({eventAttendance, eventId, userId: 'user-7'}))
    await persistor.flush()
  }
}

const measureAnswer = async (): Promise<Ratio> => {
  const few = await holdEvents(10)
  const many = await holdEvents(200)
  const times: {few: number[]; many: number[]} = {few: [], many: []}
  for (let count = 0; count < 800; count++) {
    const [small, large] = [await timeOf(few), await timeOf(many)]
    if (count < 200) continue
    times.few.push(small)
    times.many.push(large)
  }
  const [small, large] = [median(times.few), median(times.many)]
  return {
    atMost: 1.5,
    detail: `${large.toFixed(3)} ms against ${small.toFixed(3)} ms, stored, without drawing`,
    ratio: large / small,
    what: 'one new answer with 200 events held against 10',
  }
}

export const measure = async (): Promise<Ratio[]> => [await measureList(), await measureAnswer()]
