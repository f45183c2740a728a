import type {EventRecord} from '@/model/events/eventRecords'
import {deviceTimezone} from '@/model/time/deviceTimezone'
import {startTranslations} from '@/translations/startTranslations'
import {
  type EventForm,
  eventFormMerges,
  validateEventForm,
  moveStart,
  buildEventRecord,
  fillFormFromEvent,
} from './eventForm'

beforeAll(() => startTranslations())

const group = {communityId: 'g', isPrivate: false}
const source = {
  communityProfile: group,
  event: null,
  isDuplicating: false,
  newTypeId: 'new',
  userId: 'me',
}
const stored = {
  collaborators: {other: {createdBy: 'me', status: 'accepted'}},
  communityId: 'g',
  eventId: 'e',
  hostUserIds: {host: true},
  isVisibleToPublic: true,
  name: '[CANCELED] Picnic',
  recurrenceInterval: 1,
  timestamp: Date.parse('2027-05-01T18:00+09:00'),
  timezone: 'Asia/Tokyo',
}

const form = (fields: Partial<EventForm> = {}): EventForm => ({
  ...fillFormFromEvent({...source, event: {...stored, name: 'Picnic'}}),
  ...fields,
})
const toFields = (changes: Partial<EventForm>, shown: Partial<EventForm> = {}) =>
  buildEventRecord({changes, currency: 'usd', values: form({...shown, ...changes})})
const ticket = {name: 'Ticket', priceInCents: 1250}

it('shows an event in the time of its place, with an end where none is stored', () => {
  const {times} = fillFormFromEvent({...source, event: stored})
  expect(times.start).toMatchObject({day: 1, hour: 18, month: 5})
  expect(times.end).toMatchObject({day: 1, hour: 21})
  expect(toFields({times})).toMatchObject({timestamp: stored.timestamp})
})

it('shows an event of a zone that this device doesn’t know in the device’s own time', () => {
  const {times} = fillFormFromEvent({...source, event: {...stored, timezone: 'Mars/Olympus'}})
  expect(times.timezone).toBe(deviceTimezone())
})

it('copies an event without its past', () => {
  const priced = {...stored, currency: 'jpy', priceInCents: 1500}
  const copy = fillFormFromEvent({...source, event: priced, isDuplicating: true})
  expect(copy).toMatchObject({
    collaborators: {other: {status: 'new'}},
    name: 'Picnic',
    priceInCents: 0,
    recurrenceInterval: 0,
    registrationTypes: {new: {currency: 'jpy', priceInCents: 1500}},
  })
  // Whoever copies it asks the other groups, and nobody's closed registration goes along.
  const registrationTypes = {ticket: {...ticket, closed: true}}
  const ofOther = {...source, event: {...stored, registrationTypes}, userId: 'you'}
  expect(fillFormFromEvent({...ofOther, isDuplicating: true})).toMatchObject({
    collaborators: {other: {createdBy: 'you'}},
    registrationTypes: {ticket: {closed: false, name: 'Ticket'}},
  })
  expect(fillFormFromEvent(ofOther)).toMatchObject({registrationTypes})
  // What is closed beside an open ticket is no longer offered.
  const beside = {going: {closed: true, name: 'Going'}, ticket}
  const ofTicket = {...source, event: {...stored, registrationTypes: beside}, isDuplicating: true}
  expect(fillFormFromEvent(ofTicket).registrationTypes).toEqual(beside)
})

it('moves the end along with the start, over the change of the clocks too', () => {
  const {times} = fillFormFromEvent({...source, event: {...stored, timezone: 'America/New_York'}})
  const moved = moveStart(times, {day: 13, hour: 23, minute: 30, month: 3, year: 2027})
  expect(moved.end).toMatchObject({day: 14, hour: 3, minute: 30})
})

it('hides an event of a private group, and one for roles from everybody else', () => {
  const hidden = fillFormFromEvent({...source, communityProfile: {...group, isPrivate: true}})
  expect(toFields(hidden)).toMatchObject({isVisibleToPublic: false, roleIds: null})
  const visibility = {key: 'role-restricted', roleIds: ['captains']} as const
  expect(toFields({visibility})).toEqual({isVisibleToPublic: false, roleIds: {captains: true}})
  // A question that was switched off is not asked.
  expect(toFields({question: {isOn: false, text: 'Why?'}})).toEqual({attendeeQuestions: ''})
})

it('ends a repetition with another group, and takes it up again without one', () => {
  const weekly = {recurrenceInterval: 2}
  const invited = {garden: {status: 'new'}}
  expect(toFields({collaborators: invited}, weekly)).toMatchObject({recurrenceInterval: null})
  expect(toFields({collaborators: {}}, weekly)).toMatchObject({
    collaborators: null,
    recurrenceInterval: 2,
    recurrenceUnits: 'weeks',
  })
  expect(toFields({name: 'Lunch'}, weekly)).toEqual({name: 'Lunch'})
})

it('stores the terms of payment together with a price, and none without', () => {
  expect(toFields({absorbFees: true, registrationTypes: {going: {}}})).toEqual({
    registrationTypes: {going: {}},
  })
  expect(toFields({registrationTypes: {ticket}}, {absorbFees: false})).toMatchObject({
    absorbFees: false,
    currency: 'usd',
  })
})

it('finds what keeps an event from being saved, and where', () => {
  const check = (fields: Partial<EventForm>, edited: EventRecord | null = null) =>
    validateEventForm({currency: 'usd', edited, values: form(fields)})?.field
  expect(check({})).toBeUndefined()
  expect(check({name: ' '})).toBe('name')
  expect(check({video: 'javascript:alert(1)'})).toBe('video')
  expect(check({visibility: {key: 'role-restricted', roleIds: []}})).toBe('visibility')
  const {times} = form()
  expect(check({times: {...times, end: {...times.end, hour: 17}}})).toBe('times')
  // An old price may stay below today's limit, but neither be lowered to that nor be dropped.
  const old = {priceInCents: 100}
  expect(check({priceInCents: 100}, old)).toBeUndefined()
  expect(check({priceInCents: 200}, old)).toBe('priceInCents')
  expect(check({priceInCents: 0}, old)).toBe('priceInCents')
})

const onNight = (day: string, start: string, end: string): EventForm['times'] => {
  const [year = 0, month = 0, date = 0] = day.split('-').map(Number)
  const at = (time: string) => {
    const [hour = 0, minute = 0] = time.split(':').map(Number)
    return {day: date, hour, minute, month, year}
  }
  return {end: at(end), start: at(start), timezone: 'America/New_York'}
}

it.each([
  ['starts', '02:30', '03:15', '2:30'],
  ['ends', '01:30', '02:45', '2:45'],
])('names the time that doesn’t exist where an event %s then', (_, start, end, named) => {
  const times = onNight('2027-03-14', start, end)
  const complaint = validateEventForm({currency: 'usd', edited: null, values: form({times})})
  expect(complaint).toMatchObject({field: 'times', title: 'This time doesn’t exist'})
  expect(complaint?.body).toContain('March 14, 2027')
  expect(complaint?.body).toContain(named)
})

it('ends in the second of two equal hours what starts in the first', () => {
  const times = onNight('2027-11-07', '01:30', '01:10')
  expect(validateEventForm({currency: 'usd', edited: null, values: form({times})})).toBeNull()
  expect(toFields({times})).toMatchObject({
    timestamp: Date.parse('2027-11-07T05:30Z'),
    timestampEnd: Date.parse('2027-11-07T06:10Z'),
  })
})

it('joins what two hosts do to the times, without turning them round', () => {
  const day = {day: 8, month: 5, year: 2027}
  const times = (start: object, end: object): EventForm['times'] => ({
    end: {...day, hour: 21, minute: 0, ...end},
    start: {...day, hour: 18, minute: 0, ...start},
    timezone: 'Asia/Tokyo',
  })
  const over = times({}, {})
  const nextWeek = times({day: 15}, {day: 15})
  const merge = (own: EventForm['times']) => eventFormMerges.times(over, own, nextWeek)
  expect(merge(times({hour: 19}, {hour: 22}))).toEqual(
    times({day: 15, hour: 19}, {day: 15, hour: 22}),
  )
  expect(merge(times({}, {day: 9, hour: 2}))).toEqual(times({day: 15}, {day: 16, hour: 2}))
  expect(merge(over)).toEqual(nextWeek)
})
