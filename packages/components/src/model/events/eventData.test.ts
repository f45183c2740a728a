import {configureStore} from '@reduxjs/toolkit'
import {QueryClient} from '@tanstack/react-query'
import {SignedInAction} from '@/model/auth/authActions'
import {CleanUpAllSharedListeners, Listeners} from '@/model/data/database/Listeners'
import {signInLeader, startTestBackEnd, until} from '@/model/data/testBackEnd'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import type {AppStore} from '@/model/store/store'
import {EventsFirebase} from './EventsFirebase'
import {selectEventAttendance, selectAttendanceStatus} from './eventsSelectors'
import {MyEventsQueryKey} from './queries/useMyEventsQuery'

const eventId = 'sample-full'
const path = `eventAttendance/v2/${eventId}`
const [withGuest, other] = ['sample-neighbour-02', 'sample-neighbour-05']

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
beforeAll(async () => {
  backEnd = await startTestBackEnd()
  await signInLeader()
})
afterAll(() => backEnd.stop())
afterEach(CleanUpAllSharedListeners)

const write = (values: Record<string, unknown>) => backEnd.world.database.write(values)

const startListening = () => {
  const {
    dispatch,
    getState,
  }: Pick<AppStore<RootState>, 'dispatch' | 'getState'> = configureStore({
    reducer: rootReducer,
  })
  dispatch(SignedInAction('sample-leader'))
  dispatch(EventsFirebase.AttachEventAttendanceListener(eventId))
  return {
    answer: () => selectAttendanceStatus(getState(), eventId),
    attach: () => dispatch(EventsFirebase.AttachEventAttendanceListener(eventId)),
    attendance: () => selectEventAttendance(getState(), eventId) ?? {},
  }
}

it('updates attendees and their guests, and removes those who cancel', async () => {
  const {answer, attendance} = startListening()
  expect(answer()).toBeUndefined()
  await until(() => answer() === 'loaded')
  expect(attendance()).toEqual(backEnd.world.database.read(path))
  expect(Object.keys(attendance()[withGuest]?.guests ?? {})).toHaveLength(1)

  write({[`${path}/${withGuest}/guests`]: null, [`${path}/newcomer`]: {going: 'yes'}})
  await until(() => attendance().newcomer !== undefined)
  write({[`${path}/${other}`]: null})
  await until(() => attendance()[other] === undefined)
  expect(attendance()).toEqual(backEnd.world.database.read(path))
})

it('refetches the user’s events when their RSVP changes, but not when it is loaded', async () => {
  const {
    dispatch,
    getState,
  }: Pick<AppStore<RootState>, 'dispatch' | 'getState'> = configureStore({
    reducer: rootReducer,
  })
  dispatch(SignedInAction('sample-leader'))
  const queryClient = new QueryClient()
  const key = MyEventsQueryKey('upcoming')
  queryClient.setQueryData(key, {myEvents: []})
  const isOutdated = () => queryClient.getQueryState(key)?.isInvalidated
  const ownPath = `${path}/sample-leader`
  write({[ownPath]: {going: 'yes'}})
  dispatch(EventsFirebase.AttachOwnRsvpListener(eventId, queryClient))
  await until(() => selectEventAttendance(getState(), eventId) !== undefined)
  expect(isOutdated()).toBe(false)
  write({[ownPath]: null})
  await until(() => isOutdated() === true)
  queryClient.clear()
})

it('can be attached again after access was denied for a while', async () => {
  const {answer, attach, attendance} = startListening()
  await until(() => answer() === 'loaded')
  backEnd.world.deny([['eventAttendance']])
  await until(() => answer() === 'refused')
  expect(Listeners.EVENT_ATTENDANCE[eventId]).toBeUndefined()

  backEnd.world.deny([])
  write({[`${path}/late`]: {going: 'yes'}})
  attach()
  await until(() => attendance().late !== undefined)
  expect(answer()).toBe('loaded')
})
