import {startTranslations} from '../../ui/translations/startTranslations'
import {findComplaint, moveStart, toEventFields, toEventForm} from './eventForm'

beforeAll(() => startTranslations())

const group = {communityId: 'g', isPrivate: false}
const source = {
  communityProfile: group,
  event: null,
  isDuplicating: false,
  isManualApproval: false,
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

it('shows an event in the time of its place, with an end where none is stored', () => {
  const {times} = toEventForm({...source, event: stored})
  expect(times.start).toMatchObject({day: 1, hour: 18, month: 5})
  expect(times.end).toMatchObject({day: 1, hour: 21})
  expect(toEventFields({times}, 'usd')).toMatchObject({timestamp: stored.timestamp})
})

it('copies an event without its past', () => {
  const priced = {...stored, currency: 'jpy', priceInCents: 1500}
  const copy = toEventForm({...source, event: priced, isDuplicating: true})
  expect(copy).toMatchObject({
    collaborators: {other: {status: 'new'}},
    name: 'Picnic',
    recurrenceInterval: 0,
    registrationTypes: {new: {currency: 'jpy', priceInCents: 1500}},
  })
})

it('moves the end along with the start, over the change of the clocks too', () => {
  const {times} = toEventForm({...source, event: {...stored, timezone: 'America/New_York'}})
  const moved = moveStart(times, {day: 13, hour: 23, minute: 30, month: 3, year: 2027})
  expect(moved.end).toMatchObject({day: 14, hour: 3, minute: 30})
})

it('hides an event of a private group, and one for roles from everybody else', () => {
  const hidden = toEventForm({...source, communityProfile: {...group, isPrivate: true}})
  expect(toEventFields(hidden, 'usd')).toMatchObject({isVisibleToPublic: false, roleIds: null})
  const visibility = {key: 'role-restricted', roleIds: ['captains']} as const
  expect(toEventFields({visibility}, 'usd')).toEqual({
    isVisibleToPublic: false,
    roleIds: {captains: true},
  })
  // A question that was switched off is not asked.
  expect(toEventFields({question: {isOn: false, text: 'Why?'}}, 'usd')).toEqual({
    attendeeQuestions: '',
  })
})

it('finds what keeps an event from being saved', () => {
  const form = {...toEventForm({...source, event: stored}), name: 'Picnic'}
  expect(findComplaint(form)).toBeNull()
  const end = {...form.times.end, hour: 17}
  const wrong = [
    {...form, name: ' '},
    {...form, video: 'javascript:alert(1)'},
    {...form, visibility: {key: 'role-restricted', roleIds: []} as const},
    {...form, times: {...form.times, end}},
  ]
  expect(new Set(wrong.map(each => findComplaint(each)?.[0])).size).toBe(wrong.length)
})
