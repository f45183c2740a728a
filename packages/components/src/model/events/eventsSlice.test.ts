import type {UnknownAction} from '@reduxjs/toolkit'
import {
  CommunityScopedDeletionsLoaded,
  GroupLost,
  UserLeftCommunity,
} from '@/model/groups/groupsActions'
import {AppColdStart} from '@/model/store/appActions'
import type {EventAttendanceRecord, EventRecord} from './eventRecords'
import {
  ActiveEventChanged,
  CommunityEventsLoaded,
  EntireEventAttendanceUpdated,
  EventAttendanceRefused,
  EventRemoved,
  EventUpdated,
  OneEventAttendanceUpdated,
} from './eventsActions'
import {selectHasOthersRsvps} from './eventsSelectors'
import {EventsReducer, type EventsState} from './eventsSlice'

const after = (actions: UnknownAction[], state?: EventsState) =>
  actions.reduce(EventsReducer, EventsReducer(state, {type: ''}))

const updated = (fields: EventRecord = {}) =>
  EventUpdated({event: {communityId: 'owner', schemaVersion: 2, ...fields}, eventId: 'run'})
const coHostedBy = (partner: string, status: string) =>
  updated({collaborators: {[partner]: {status}}})

const listing = ({communityEventIds}: EventsState) =>
  Object.keys(communityEventIds).filter(communityId => communityEventIds[communityId]?.run)

it.each([
  ['its owner and the groups that have accepted', [coHostedBy('partner', 'accepted')], true],
  ['no group that was only invited', [coHostedBy('partner', 'invited')], false],
  [
    'a group that was invited again after accepting',
    [coHostedBy('partner', 'accepted'), coHostedBy('partner', 'invited')],
    true,
  ],
  ['no group that no longer co-hosts it', [coHostedBy('partner', 'accepted'), updated()], false],
])('an event is listed by %s', (_, actions, isListed) =>
  expect(listing(after(actions))).toEqual(isListed ? ['owner', 'partner'] : ['owner']),
)

it('keeps the state when an equal record arrives', () => {
  const state = after([updated({name: 'Run'})])
  expect(after([updated({name: 'Run'})], state)).toBe(state)
})

it('takes the times and the name from the list of event chats, and the rest from the record', () => {
  const state = after([
    updated({location: 'Pier', name: 'Run', timestampEnd: 2}),
    CommunityEventsLoaded({communityId: 'owner', events: {run: {timestampEventStart: 5}}}),
  ])
  expect(state.events.run).toMatchObject({location: 'Pier', name: 'Run', timestamp: 5})
  expect(state.events.run?.timestampEnd).toBeUndefined()
})

describe("one user's RSVP", () => {
  const answer = (eventAttendance: EventAttendanceRecord | null) =>
    OneEventAttendanceUpdated({eventAttendance, eventId: 'run', userId: 'ann'})
  const stored = answer({going: 'yes', guests: {ben: {fullName: 'Ben'}}, message: 'Hi'})

  it.each([
    ['keeps fields that an update omits', answer({going: 'maybe'}), 'guests'],
    [
      'loses fields that are undefined in the update',
      answer({going: 'yes', guests: undefined, message: 'Hi'}),
      'message',
    ],
  ])('%s', (_, change, kept) => {
    const {ann = {}} = after([stored, change]).eventAttendance.run ?? {}
    expect(Object.keys(ann)).toContain(kept)
    expect('guests' in ann).toBe(kept === 'guests')
  })

  it('is removed when it is withdrawn', () =>
    expect(after([stored, answer(null)]).eventAttendance.run).toEqual({}))

  it.each([
    ['only the user’s own', 'ann', [stored], false],
    ['another user’s', 'ben', [stored], true],
    [
      'all',
      'ann',
      [EntireEventAttendanceUpdated({activeUserId: '', attendance: {ann: {}}, eventId: 'run'})],
      true,
    ],
  ])('others’ RSVPs: %s', (_, userId, actions, areKnown) =>
    expect(selectHasOthersRsvps({events: after(actions)}, 'run', userId)).toBe(areKnown),
  )
})

it('keeps only the user’s own RSVP when access to the attendance is denied', () => {
  const list = EntireEventAttendanceUpdated({
    activeUserId: 'ann',
    attendance: {ann: {}, ben: {}},
    eventId: 'run',
  })
  const refusedTo = (activeUserId: string) =>
    after([list, EventAttendanceRefused({activeUserId, eventId: 'run'})]).eventAttendance.run
  expect([refusedTo('ann'), refusedTo('cleo')]).toEqual([{ann: {}}, undefined])
})

it('removes incomplete events and the session’s state when the app starts', () => {
  const state = after([
    updated(),
    CommunityEventsLoaded({communityId: 'owner', events: {chat: {eventName: 'Only a name'}}}),
    EntireEventAttendanceUpdated({activeUserId: '', attendance: {ann: {}}, eventId: 'run'}),
    ActiveEventChanged('run'),
    AppColdStart(),
  ])
  expect(state).toMatchObject({activeEventId: '', attendanceAnswers: {}})
  expect(Object.keys(state.events)).toEqual(['run'])
  expect(state.eventAttendance.run).toEqual({ann: {}})
})

it.each([
  ['the deletion of an event removes it', {eventId: 'run', type: 'EVENT'} as const, true],
  ['a deletion without a type removes the event', {eventId: 'run'}, true],
  ['the deletion of a topic keeps the event', {eventId: 'run', type: 'TOPIC'} as const, false],
])('%s', (_, deletion, isGone) => {
  const deletions = CommunityScopedDeletionsLoaded({
    communityId: 'owner',
    deletions: {first: deletion},
  })
  const state = after([updated(), ActiveEventChanged('run'), deletions])
  expect(state.events.run === undefined).toBe(isGone)
  expect(state.activeEventId === '').toBe(isGone)
})

it('removes a deleted event, and the events of a group that the user has left', () => {
  const state = after([coHostedBy('partner', 'accepted')])
  expect(listing(after([EventRemoved({eventId: 'run'})], state))).toEqual([])
  const left = after(
    [UserLeftCommunity({communityId: 'owner', promptForFeedback: false, userId: 'ann'})],
    state,
  )
  expect(left.events).toEqual({})
  expect(listing(left)).toEqual(['partner'])
  expect(after([GroupLost({communityId: 'owner'})], state)).toEqual(left)
})
