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
  findFormCurrency,
  movesRecurringDate,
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

it('shows local times of the event’s zone, and a default end if none is stored', () => {
  const {times} = fillFormFromEvent({...source, event: stored})
  expect(times.start).toMatchObject({day: 1, hour: 18, month: 5})
  expect(times.end).toMatchObject({day: 1, hour: 21})
  expect(toFields({times})).toMatchObject({timestamp: stored.timestamp})
})

it('uses the device’s time zone if the event’s zone is unknown', () => {
  const {times} = fillFormFromEvent({...source, event: {...stored, timezone: 'Mars/Olympus'}})
  expect(times.timezone).toBe(deviceTimezone())
})

it('duplicates an event without its name tag, repetition, single price and accepted invitations', () => {
  const priced = {...stored, currency: 'jpy', priceInCents: 1500}
  const copy = fillFormFromEvent({...source, event: priced, isDuplicating: true})
  expect(copy).toMatchObject({
    collaborators: {other: {status: 'new'}},
    name: 'Picnic',
    priceInCents: 0,
    recurrenceInterval: 0,
    registrationTypes: {new: {currency: 'jpy', priceInCents: 1500}},
  })
  // The copy sends new invitations to the other groups, and reopens its only registration type.
  const registrationTypes = {ticket: {...ticket, closed: true}}
  const eventOfOtherUser = {...source, event: {...stored, registrationTypes}, userId: 'you'}
  expect(fillFormFromEvent({...eventOfOtherUser, isDuplicating: true})).toMatchObject({
    collaborators: {other: {createdBy: 'you'}},
    registrationTypes: {ticket: {closed: false, name: 'Ticket'}},
  })
  expect(fillFormFromEvent(eventOfOtherUser)).toMatchObject({registrationTypes})
  // A closed type stays closed if another one is open.
  const typesWithOpenTicket = {going: {closed: true, name: 'Going'}, ticket}
  const sourceWithOpenTicket = {
    ...source,
    event: {...stored, registrationTypes: typesWithOpenTicket},
    isDuplicating: true,
  }
  expect(fillFormFromEvent(sourceWithOpenTicket).registrationTypes).toEqual(typesWithOpenTicket)
})

it('keeps the duration when the start moves across a daylight saving change', () => {
  const {times} = fillFormFromEvent({...source, event: {...stored, timezone: 'America/New_York'}})
  const moved = moveStart(times, {day: 13, hour: 23, minute: 30, month: 3, year: 2027})
  expect(moved.end).toMatchObject({day: 14, hour: 3, minute: 30})
})

it('hides events of private groups and events for roles from the public', () => {
  const hidden = fillFormFromEvent({...source, communityProfile: {...group, isPrivate: true}})
  expect(toFields(hidden)).toMatchObject({isVisibleToPublic: false, roleIds: null})
  const visibility = {key: 'role-restricted', roleIds: ['captains']} as const
  expect(toFields({visibility})).toEqual({isVisibleToPublic: false, roleIds: {captains: true}})
  // A question that is switched off is cleared.
  expect(toFields({question: {isOn: false, text: 'Why?'}})).toEqual({attendeeQuestions: ''})
})

it('ends the repetition with a co-hosting group, and restores it when the group is removed', () => {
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

const atHall = {location: 'Hall'}

it.each<[string, Partial<EventForm>, EventRecord | null, boolean]>([
  ['asks when a published recurring event gets new times', {}, {}, true],
  ['asks when it gets another place', {location: 'Pier', times: undefined}, atHall, true],
  [
    'asks when an online one gets a place',
    {location: 'Pier', times: undefined},
    {video: 'm.eet/1'},
    true,
  ],
  [
    'doesn’t ask when only the details of a picked place change',
    {location: 'Back entrance', times: undefined},
    {locationData: {label: 'Hall'}},
    false,
  ],
  ['doesn’t ask when it gets its first place', {location: 'Pier', times: undefined}, {}, false],
  ['doesn’t ask when times and place stay', {times: undefined}, {}, false],
  ['doesn’t ask when the recurrence ends with the same edit', {recurrenceInterval: 0}, {}, false],
  ['doesn’t ask when it starts with the same edit', {}, {recurrenceInterval: null}, false],
  ['doesn’t ask when a group is invited to co-host', {collaborators: {garden: {}}}, {}, false],
  ['doesn’t ask about a draft', {}, {isDraft: true}, false],
  ['doesn’t ask about a new event', {}, null, false],
])('%s whether the following dates move too', (_, fields, event, expected) => {
  const edited = event && {...stored, collaborators: {}, ...event}
  const {times} = form()
  const changes = {times: moveStart(times, {day: 2}), ...fields}
  const values = form({collaborators: {}, ...changes, times: changes.times ?? times})
  expect(movesRecurringDate({changes, edited, values})).toBe(expected)
})

it('stores currency and fee setting only for paid events', () => {
  expect(toFields({absorbFees: true, registrationTypes: {going: {}}})).toEqual({
    registrationTypes: {going: {}},
  })
  expect(toFields({registrationTypes: {ticket}}, {absorbFees: false})).toMatchObject({
    absorbFees: false,
    currency: 'usd',
  })
})

it('keeps the currency of its tickets if the group has chosen another one since', () => {
  const olderTicket = {...ticket, currency: 'jpy'}
  expect(toFields({registrationTypes: {olderTicket}})).toMatchObject({currency: 'jpy'})
})

it('keeps the currency of an event’s single price, too', () => {
  const group = {presentmentCurrency: 'eur'}
  expect(findFormCurrency({currency: 'jpy', priceInCents: 3500}, group)).toBe('jpy')
  expect(findFormCurrency({currency: 'jpy'}, group)).toBe('eur')
})

it('returns the field of the first validation error', () => {
  const check = (fields: Partial<EventForm>, edited: EventRecord | null = null) =>
    validateEventForm({currency: 'usd', edited, values: form(fields)})?.field
  expect(check({})).toBeUndefined()
  expect(check({name: ' '})).toBe('name')
  expect(check({video: 'javascript:alert(1)'})).toBe('video')
  expect(check({video: 'meet.example.com/1 Passcode: 2'})).toBe('video')
  expect(check({visibility: {key: 'role-restricted', roleIds: []}})).toBe('visibility')
  const {times} = form()
  expect(check({times: {...times, end: {...times.end, hour: 17}}})).toBe('times')
  // An existing price below today's minimum may stay, but can't be changed to another low price or to 0.
  const old = {priceInCents: 100}
  expect(check({priceInCents: 100}, old)).toBeUndefined()
  expect(check({priceInCents: 200}, old)).toBe('priceInCents')
  expect(check({priceInCents: 0}, old)).toBe('priceInCents')
})

const timesOn = (day: string, start: string, end: string): EventForm['times'] => {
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
])(
  'reports the skipped time if an event %s during the switch to daylight saving',
  (_, start, end, expectedTime) => {
    const times = timesOn('2027-03-14', start, end)
    const formError = validateEventForm({currency: 'usd', edited: null, values: form({times})})
    expect(formError).toMatchObject({field: 'times', title: 'This time doesn’t exist'})
    expect(formError?.body).toContain('March 14, 2027')
    expect(formError?.body).toContain(expectedTime)
  },
)

it('puts the end into the second occurrence of an hour that daylight saving repeats', () => {
  const times = timesOn('2027-11-07', '01:30', '01:10')
  expect(validateEventForm({currency: 'usd', edited: null, values: form({times})})).toBeNull()
  expect(toFields({times})).toMatchObject({
    timestamp: Date.parse('2027-11-07T05:30Z'),
    timestampEnd: Date.parse('2027-11-07T06:10Z'),
  })
})

it('merges the changes of two hosts to date, time and duration', () => {
  const day = {day: 8, month: 5, year: 2027}
  const times = (start: object, end: object): EventForm['times'] => ({
    end: {...day, hour: 21, minute: 0, ...end},
    start: {...day, hour: 18, minute: 0, ...start},
    timezone: 'Asia/Tokyo',
  })
  const base = times({}, {})
  const nextWeek = times({day: 15}, {day: 15})
  const merge = (own: EventForm['times']) => eventFormMerges.times(base, own, nextWeek)
  expect(merge(times({hour: 19}, {hour: 22}))).toEqual(
    times({day: 15, hour: 19}, {day: 15, hour: 22}),
  )
  expect(merge(times({}, {day: 9, hour: 2}))).toEqual(times({day: 15}, {day: 16, hour: 2}))
  expect(merge(base)).toEqual(nextWeek)
})
