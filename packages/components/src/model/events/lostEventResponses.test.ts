import {getDatabase, goOffline, goOnline} from 'firebase/database'
import type {LoggingService} from '@/model/analytics/LoggingService'
import {signInLeader, startTestBackEnd} from '@/model/data/testBackEnd'
import {samplePeople} from '@emulators/samples/samplePeople'
import {EventRemoved} from './eventsActions'
import {EventsFirebase, FirebaseRemoveEvent, FirebaseRemoveRsvp} from './EventsFirebase'

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
beforeAll(async () => {
  backEnd = await startTestBackEnd()
  await signInLeader()
})
afterAll(() => backEnd.stop())

const logger = {} as LoggingService
const {userId} = samplePeople.leader
const draft = {communityId: 'sample-runners', eventId: 'sample-draft'}

it('checks the stored RSVP when no response arrives', async () => {
  const {database, faults} = backEnd.world
  const going = `eventAttendance/v2/sample-weekly/${userId}/going`
  faults.set('events-updateOneRsvp', {code: 'unavailable', isLate: true, times: 2})
  await FirebaseRemoveRsvp(logger, {eventId: 'sample-weekly', userId})
  expect(database.read(going)).toBeFalsy()
  faults.set('events-updateOneRsvp', {code: 'unavailable', times: 2})
  const other = {eventId: 'sample-now', userId}
  await expect(FirebaseRemoveRsvp(logger, other)).rejects.toMatchObject({code: 'unavailable'})
})

it('keeps an event on the device if deleting it fails', async () => {
  const dispatch = jest.fn()
  const remove = () =>
    FirebaseRemoveEvent({...draft, logger, userId})(dispatch, jest.fn(), undefined)
  backEnd.world.faults.set('api-remove:event', {code: 'permission-denied', times: 1})
  await expect(remove()).rejects.toMatchObject({code: 'permission-denied'})
  expect(dispatch).not.toHaveBeenCalledWith(EventRemoved({eventId: draft.eventId}))
})

it.each([
  [
    'publishes a draft',
    'events-publishEventFromDraft',
    () => EventsFirebase.CreateEventFromDraft({...draft, logger, notificationMode: ''}),
    'events/v2/sample-draft/isDraft',
  ],
  [
    'removes an RSVP',
    'events-updateOneRsvp',
    () => FirebaseRemoveRsvp(logger, {eventId: 'sample-race', userId}),
    `eventAttendance/v2/sample-race/${userId}/going`,
  ],
  [
    'undoes a check-in',
    'events-checkInAttendee',
    () =>
      EventsFirebase.UpdateEventCheckIn({
        checkedIn: false,
        eventId: 'sample-long-run-01',
        logger,
        memberId: 'sample-neighbour-02',
      }),
    'eventAttendance/v2/sample-long-run-01/sample-neighbour-02/checkedIn',
  ],
  [
    'deletes an event',
    'api-remove:event',
    () => FirebaseRemoveEvent({...draft, logger, userId})(jest.fn(), jest.fn(), undefined),
    'events/v2/sample-draft',
  ],
])('%s although the response gets lost', async (_, name, run, path) => {
  const {database, faults} = backEnd.world
  expect(database.read(path)).toBeTruthy()
  faults.set(name, {code: 'unavailable', isLate: true, times: 1})
  await run()
  expect(database.read(path)).toBeFalsy()
})

it('keeps a check-in pending until the list on the device has received it', async () => {
  const [eventId, memberId] = ['sample-long-run-01', 'sample-neighbour-03']
  const path = `eventAttendance/v2/${eventId}/${memberId}/checkedIn`
  const onDone = jest.fn()
  goOffline(getDatabase())
  const update = EventsFirebase.UpdateEventCheckIn({checkedIn: false, eventId, logger, memberId})
  void update.then(onDone)
  while (backEnd.world.database.read(path)) await new Promise(resolve => setTimeout(resolve, 100))
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(onDone).not.toHaveBeenCalled()
  goOnline(getDatabase())
  await update
})
