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
const heldWith = (partner: string, status: string) =>
  updated({collaborators: {[partner]: {status}}})

const listing = ({communityEventIds}: EventsState) =>
  Object.keys(communityEventIds).filter(communityId => communityEventIds[communityId]?.run)

it.each([
  ['its owner and the groups that have accepted', [heldWith('partner', 'accepted')], true],
  ['no group that has only been asked', [heldWith('partner', 'invited')], false],
  [
    'a group that was asked again',
    [heldWith('partner', 'accepted'), heldWith('partner', 'invited')],
    true,
  ],
  ['no group that is out of it', [heldWith('partner', 'accepted'), updated()], false],
])('an event is listed by %s', (_, actions, isListed) =>
  expect(listing(after(actions))).toEqual(isListed ? ['owner', 'partner'] : ['owner']),
)

it('keeps the record when the same one comes again', () => {
  const state = after([updated({name: 'Run'})])
  expect(after([updated({name: 'Run'})], state)).toBe(state)
})

it('takes times and name from the list of chats, and the rest from the record', () => {
  const state = after([
    updated({location: 'Pier', name: 'Run', timestampEnd: 2}),
    CommunityEventsLoaded({communityId: 'owner', events: {run: {timestampEventStart: 5}}}),
  ])
  expect(state.events.run).toMatchObject({location: 'Pier', name: 'Run', timestamp: 5})
  expect(state.events.run?.timestampEnd).toBeUndefined()
})

describe("one person's answer", () => {
  const answer = (eventAttendance: EventAttendanceRecord | null) =>
    OneEventAttendanceUpdated({eventAttendance, eventId: 'run', userId: 'ann'})
  const held = answer({going: 'yes', guests: {ben: {fullName: 'Ben'}}, message: 'Hi'})

  it.each([
    ['keeps what a part of a record leaves out', answer({going: 'maybe'}), 'guests'],
    [
      'loses what is named as removed',
      answer({going: 'yes', guests: undefined, message: 'Hi'}),
      'message',
    ],
  ])('%s', (_, change, kept) => {
    const {ann = {}} = after([held, change]).eventAttendance.run ?? {}
    expect(Object.keys(ann)).toContain(kept)
    expect('guests' in ann).toBe(kept === 'guests')
  })

  it('goes when it is withdrawn', () =>
    expect(after([held, answer(null)]).eventAttendance.run).toEqual({}))

  it.each([
    ['nothing of the others', 'ann', [held], false],
    ['that of somebody else', 'ben', [held], true],
    [
      'all there are',
      'ann',
      [EntireEventAttendanceUpdated({activeUserId: '', attendance: {ann: {}}, eventId: 'run'})],
      true,
    ],
  ])('tells %s', (_, userId, actions, areKnown) =>
    expect(selectHasOthersRsvps({events: after(actions)}, 'run', userId)).toBe(areKnown),
  )
})

it('keeps of a list that is no longer for the person their own answer alone', () => {
  const list = EntireEventAttendanceUpdated({
    activeUserId: 'ann',
    attendance: {ann: {}, ben: {}},
    eventId: 'run',
  })
  const refusedTo = (activeUserId: string) =>
    after([list, EventAttendanceRefused({activeUserId, eventId: 'run'})]).eventAttendance.run
  expect([refusedTo('ann'), refusedTo('cleo')]).toEqual([{ann: {}}, undefined])
})

it('forgets at a new start what it can’t rely on', () => {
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
  ['a deletion', {eventId: 'run', type: 'EVENT'} as const, true],
  ['a deletion from before there were types', {eventId: 'run'}, true],
  ['the deletion of a topic', {eventId: 'run', type: 'TOPIC'} as const, false],
])('%s takes the right thing away', (_, deletion, isGone) => {
  const deletions = CommunityScopedDeletionsLoaded({
    communityId: 'owner',
    deletions: {first: deletion},
  })
  const state = after([updated(), ActiveEventChanged('run'), deletions])
  expect(state.events.run === undefined).toBe(isGone)
  expect(state.activeEventId === '').toBe(isGone)
})

it('leaves nothing of an event that is removed, nor of a group that is left', () => {
  const state = after([heldWith('partner', 'accepted')])
  expect(listing(after([EventRemoved({eventId: 'run'})], state))).toEqual([])
  const left = after(
    [UserLeftCommunity({communityId: 'owner', promptForFeedback: false, userId: 'ann'})],
    state,
  )
  expect(left.events).toEqual({})
  expect(listing(left)).toEqual(['partner'])
  expect(after([GroupLost({communityId: 'owner'})], state)).toEqual(left)
})
