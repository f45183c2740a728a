import {RsvpStatus} from '@/model/events/eventRecords'
import {
  cleanAnswer,
  findFirstChoice,
  findGuestLimit,
  findQueue,
  isBilled,
  isPaymentDue,
  type RegistrationChoice,
  type RegistrationFacts,
} from './registrationRules'

const {GOING, INTERESTED, NOT_GOING} = RsvpStatus
const type = {goingStatus: GOING, guestSettings: {max: 3, priceInCents: 500}, priceInCents: 1000}
const facts = (fields: Partial<RegistrationFacts> = {}): RegistrationFacts => ({
  attendance: {},
  event: {communityId: 'g', eventId: 'e', registrationTypes: {a: type, b: type}},
  eventDiscountPercent: 0,
  eventPayment: {},
  registrationTypes: [{...type, id: 'a'}],
  userId: 'me',
  ...fields,
})
const choice = (fields: Partial<RegistrationChoice> = {}): RegistrationChoice => ({
  pendingGuests: {},
  pendingMessage: '',
  pendingNewRegistrationTypeId: 'a',
  pendingNewRsvpState: GOING,
  ...fields,
})
const guests = (...ids: string[]) =>
  Object.fromEntries(ids.map((id, index) => [id, {fullName: id, order: index + 1}]))

describe('the flow begins', () => {
  const stored = (fields: object) => facts({attendance: {me: fields}})
  it.each([
    [
      'with the stored answer',
      stored({going: GOING, guests: guests('ann'), message: 'M', registrationTypeId: 'a'}),
      {pendingGuests: guests('ann'), pendingMessage: 'M', pendingNewRegistrationTypeId: 'a'},
    ],
    [
      'anew after an answer that is no longer offered',
      stored({going: INTERESTED, registrationTypeId: 'interested'}),
      {pendingNewRegistrationTypeId: 'a', pendingNewRsvpState: GOING},
    ],
    [
      'with the only way to come for the invited',
      stored({going: RsvpStatus.INVITED}),
      {pendingNewRsvpState: GOING},
    ],
    [
      'with nothing where there are several ways',
      facts({
        registrationTypes: [
          {goingStatus: GOING, id: 'a'},
          {goingStatus: GOING, id: 'b'},
        ],
      }),
      {pendingNewRegistrationTypeId: '', pendingNewRsvpState: ''},
    ],
  ])('%s', (_, known, expected) => {
    expect(findFirstChoice(known, null)).toMatchObject(expected)
  })

  it('with what was chosen last time, as long as it is offered', () => {
    const last = choice({pendingMessage: 'typed'})
    expect(findFirstChoice(facts(), last)).toBe(last)
    expect(findFirstChoice(facts(), {...last, pendingNewRegistrationTypeId: 'gone'})).not.toBe(last)
  })
})

it.each([
  ['a new party', {}, {}, true],
  ['somebody who only might come', {}, {pendingNewRsvpState: INTERESTED}, false],
  ['whoever declines', {}, {pendingNewRsvpState: NOT_GOING}, false],
  ['a scheduled party', {registrationTypeId: 'a', status: 'scheduled'}, {}, false],
  [
    'a guest who was added after that',
    {registrationTypeId: 'a', status: 'scheduled'},
    {pendingGuests: guests('ann')},
    true,
  ],
  [
    'a party that has become smaller',
    {
      guestPrices: {ann: {priceInCents: 500}, ben: {priceInCents: 500}},
      registrationTypeId: 'a',
      status: 'scheduled',
    },
    {pendingGuests: {...guests('ann'), ben: null}},
    false,
  ],
  ['another type', {registrationTypeId: 'b', status: 'scheduled'}, {}, true],
  ['whoever has paid', {priceInCents: 1000, registrationTypeId: 'a', status: 'paid'}, {}, false],
  ['a place that a host made free', {priceInCents: 0, priceWasAdjusted: true}, {}, false],
] as const)('asks %s to pay, or not', (_, eventPayment, chosen, isDue) => {
  expect(isPaymentDue({...facts({eventPayment}), ...choice(chosen)})).toBe(isDue)
})

it('asks nobody to pay who came in without, but for whoever comes along since', () => {
  const attendance = {me: {going: GOING, guests: guests('ann'), registrationTypeId: 'a'}}
  const asks = (...ids: string[]) =>
    isPaymentDue({...facts({attendance}), ...choice({pendingGuests: guests(...ids)})})
  expect([asks(), asks('ann'), asks('ben'), asks('ann', 'ben')]).toEqual([false, false, true, true])
})

it.each([
  ['what was paid', {priceInCents: 1000, status: 'paid'}, 1, true],
  [
    'what the guests alone cost',
    {guestPrices: {ann: {priceInCents: 500}}, status: 'paid'},
    1,
    true,
  ],
  ['a place that cost nothing', {priceInCents: 0, status: 'paid'}, 1, false],
  ['what is owed once the event has begun', {priceInCents: 1000, status: 'error'}, -1, true],
  ['what is owed before that', {priceInCents: 1000, status: 'error'}, 1, false],
  ['what will be charged', {priceInCents: 1000, status: 'scheduled'}, 1, false],
] as const)('%s holds an answer, or not', (_, eventPayment, minutes, expected) => {
  const event = {timestamp: Date.now() + minutes * 60_000}
  expect(isBilled(facts({event, eventPayment}))).toBe(expected)
})

describe('where places are few', () => {
  const going = (since: number, ...ids: string[]) => ({
    going: GOING,
    guests: guests(...ids),
    registrationTypeId: 'a',
    timestampLastModified: since,
  })

  it('one’s own party doesn’t stand in its own way', () => {
    const full = facts({
      attendance: {me: going(1, 'ann'), other: going(2)},
      event: {attendanceCapacity: 3},
      registrationTypes: [{...type, cap: 3, id: 'a'}],
    })
    expect(findGuestLimit({...full, ...choice()})).toBe(1)
    expect(findQueue({...full, ...choice({pendingGuests: guests('ann')})})?.waits).toBe(false)
    expect(findQueue({...full, ...choice({pendingGuests: guests('ann', 'ben')})})?.waits).toBe(true)
  })

  it('a closed ticket takes no more guests than it has', () => {
    const closed = {...type, closed: true, id: 'a'}
    const attendance = {me: going(1, 'ann')}
    const party = {...facts({attendance, registrationTypes: [closed]}), ...choice()}
    expect(findGuestLimit(party)).toBe(1)
    expect(findGuestLimit({...party, event: {hostUserIds: {me: true}}})).toBe(3)
  })

  it('a party that is too large waits, as does everybody behind others who wait', () => {
    const free = (attendance: RegistrationFacts['attendance']) => ({
      ...facts({attendance, event: {attendanceCapacity: 3}}),
      ...choice({pendingGuests: guests('ann')}),
    })
    expect(findQueue(free({one: going(1), two: going(2)}))).toMatchObject({left: 0, waits: true})
    expect(findQueue(free({one: going(1)}))).toMatchObject({left: 0, waits: false})
    const queue = findQueue(free({one: going(1), two: going(2, 'x', 'y', 'z')}))
    expect(queue).toMatchObject({position: 2, waits: true})
    expect(findQueue(free(null))).toBeNull()
  })

  it('whoever was let in without a place still has none to pay for', () => {
    const attendance = {me: {...going(2), checkedIn: true}, other: going(1)}
    const full = {...facts({attendance, event: {attendanceCapacity: 1}}), ...choice()}
    expect(findQueue(full)?.waits).toBe(true)
  })

  it('the back end counts for those who may not see who comes', () => {
    const outside = (placesLeft: number, waiting = 0) => ({
      ...facts({
        attendance: null,
        event: {attendanceCapacity: 9},
        queue: {placesLeft, waiting},
        registrationTypes: [{...type, cap: 9, id: 'a', placesLeft}],
      }),
      ...choice({pendingGuests: guests('ann')}),
    })
    expect(findQueue(outside(2))).toMatchObject({left: 0, waits: false})
    expect(findQueue(outside(1))).toMatchObject({position: 1, waits: true})
    expect(findQueue(outside(3, 2))).toMatchObject({position: 3, waits: true})
    expect(findGuestLimit(outside(2))).toBe(1)
  })
})

it('an answer is stored as one line', () => {
  expect(cleanAnswer(' \nNo nuts\n please. \n')).toBe('No nuts please.')
})
