import {RsvpStatus} from '@/model/events/eventRecords'
import {
  joinLines,
  getInitialChoice,
  getGuestLimit,
  getRefusalTextKey,
  getWaitlistInfo,
  hasGuestList,
  isLockedByPayment,
  isPaymentDue,
  limitGuests,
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

describe('the flow starts', () => {
  const stored = (fields: object) => facts({attendance: {me: fields}})
  it.each([
    [
      'with the stored answer',
      stored({going: GOING, guests: guests('ann'), message: 'M', registrationTypeId: 'a'}),
      {pendingGuests: guests('ann'), pendingMessage: 'M', pendingNewRegistrationTypeId: 'a'},
    ],
    [
      'with a new choice if the stored answer is no longer offered',
      stored({going: INTERESTED, registrationTypeId: 'interested'}),
      {pendingNewRegistrationTypeId: 'a', pendingNewRsvpState: GOING},
    ],
    [
      'with the only registration type for invited users',
      stored({going: RsvpStatus.INVITED}),
      {pendingNewRsvpState: GOING},
    ],
    [
      'without a choice if there are several types',
      facts({
        registrationTypes: [
          {goingStatus: GOING, id: 'a'},
          {goingStatus: GOING, id: 'b'},
        ],
      }),
      {pendingNewRegistrationTypeId: '', pendingNewRsvpState: ''},
    ],
    [
      'without a choice if all other types are full',
      facts({fullTypes: [{goingStatus: GOING, id: 'b'}]}),
      {pendingNewRegistrationTypeId: '', pendingNewRsvpState: ''},
    ],
  ])('%s', (_, known, expected) => {
    expect(getInitialChoice(known, null)).toMatchObject(expected)
  })

  it.each([
    ['typed and not sent', '', 'typed', '', 'typed'],
    ['typed over the stored one and not sent', 'sent', 'typed', 'sent', 'typed'],
    ['deleted with the registration', 'sent', 'sent', '', ''],
    ['changed elsewhere since', 'sent', 'typed', 'new', 'new'],
  ])('with the right reply if the last one was %s', (_, storedReply, typed, message, expected) => {
    const last = {...choice({pendingMessage: typed}), storedReply}
    for (const going of [GOING, undefined]) {
      const known = stored({going, message, registrationTypeId: 'a'})
      expect(getInitialChoice(known, last).pendingMessage).toBe(expected)
    }
  })

  it('with the last choice, if it is still offered', () => {
    const last = {...choice({pendingGuests: guests('ann')}), storedReply: ''}
    expect(getInitialChoice(facts(), last)).toEqual(last)
    const gone = {...last, pendingNewRegistrationTypeId: 'gone'}
    expect(getInitialChoice(facts(), gone).pendingGuests).toEqual({})
    const withoutGuests = facts({registrationTypes: [{goingStatus: GOING, id: 'a'}]})
    expect(getInitialChoice(withoutGuests, last)).toEqual({...last, pendingGuests: {}})
  })
})

it.each([
  ['a new registration', {}, {}, true],
  ['an interested user', {}, {pendingNewRsvpState: INTERESTED}, false],
  ['a user who declines', {}, {pendingNewRsvpState: NOT_GOING}, false],
  ['a scheduled payment', {registrationTypeId: 'a', status: 'scheduled'}, {}, false],
  [
    'a guest added after scheduling',
    {registrationTypeId: 'a', status: 'scheduled'},
    {pendingGuests: guests('ann')},
    true,
  ],
  [
    'a party with fewer guests',
    {
      guestPrices: {ann: {priceInCents: 500}, ben: {priceInCents: 500}},
      registrationTypeId: 'a',
      status: 'scheduled',
    },
    {pendingGuests: {...guests('ann'), ben: null}},
    false,
  ],
  ['a changed type', {registrationTypeId: 'b', status: 'scheduled'}, {}, true],
  ['a user who has paid', {priceInCents: 1000, registrationTypeId: 'a', status: 'paid'}, {}, false],
  ['a price that a host set to 0', {priceInCents: 0, priceWasAdjusted: true}, {}, false],
] as const)('checks whether payment is due for %s', (_, eventPayment, chosen, isDue) => {
  expect(isPaymentDue({...facts({eventPayment}), ...choice(chosen)})).toBe(isDue)
})

it('asks for no payment if registered without one, except for new guests', () => {
  const attendance = {me: {going: GOING, guests: guests('ann'), registrationTypeId: 'a'}}
  const asks = (...ids: string[]) =>
    isPaymentDue({...facts({attendance}), ...choice({pendingGuests: guests(...ids)})})
  expect([asks(), asks('ann'), asks('ben'), asks('ann', 'ben')]).toEqual([false, false, true, true])
})

it.each([
  ['a payment', {priceInCents: 1000, status: 'paid'}, 1, true],
  ['a payment only for guests', {guestPrices: {ann: {priceInCents: 500}}, status: 'paid'}, 1, true],
  ['a free registration', {priceInCents: 0, status: 'paid'}, 1, false],
  ['a failed payment after the event has started', {priceInCents: 1000, status: 'error'}, -1, true],
  ['a failed payment before the event', {priceInCents: 1000, status: 'error'}, 1, false],
  ['a scheduled payment', {priceInCents: 1000, status: 'scheduled'}, 1, false],
] as const)('checks whether %s locks the registration', (_, eventPayment, minutes, expected) => {
  const event = {timestamp: Date.now() + minutes * 60_000}
  expect(isLockedByPayment(facts({event, eventPayment}))).toBe(expected)
})

describe('limited capacity', () => {
  const going = (since: number, ...ids: string[]) => ({
    going: GOING,
    guests: guests(...ids),
    registrationTypeId: 'a',
    timestampLastModified: since,
  })

  it('doesn’t count the user’s own party as taken places', () => {
    const full = facts({
      attendance: {me: going(1, 'ann'), other: going(2)},
      event: {attendanceCapacity: 3},
      registrationTypes: [{...type, cap: 3, id: 'a'}],
    })
    expect(getGuestLimit({...full, ...choice()})).toBe(1)
    expect(getWaitlistInfo({...full, ...choice({pendingGuests: guests('ann')})})?.waits).toBe(false)
    expect(
      getWaitlistInfo({...full, ...choice({pendingGuests: guests('ann', 'ben')})})?.waits,
    ).toBe(true)
  })

  it('allows no additional guests for a closed type', () => {
    const closed = {...type, closed: true, id: 'a'}
    const attendance = {me: going(1, 'ann')}
    const party = {...facts({attendance, registrationTypes: [closed]}), ...choice()}
    expect(getGuestLimit(party)).toBe(1)
    expect(getGuestLimit({...party, event: {hostUserIds: {me: true}}})).toBe(3)
  })

  it.each([
    ['keeps registered guests of the same type', 'a', ['ann', 'ben']],
    ['removes guests above the limit of another type', 'b', ['ann']],
  ])('%s', (_, pendingNewRegistrationTypeId, expected) => {
    const registrationTypes = [
      {goingStatus: GOING, id: 'a'},
      {goingStatus: GOING, guestSettings: {max: 1}, id: 'b'},
    ]
    const party = facts({attendance: {me: going(1, 'ann', 'ben')}, registrationTypes})
    const chosen = {...party, ...choice({pendingNewRegistrationTypeId})}
    const kept = limitGuests(chosen, guests('ann', 'ben', 'cem'))
    expect(Object.keys(kept).filter(id => kept[id])).toEqual(expected)
  })

  it.each([
    ['a type that allows guests', 'b', going(1), true],
    ['a type that doesn’t', 'a', going(1), false],
    ['guests who registered before the hosts stopped allowing them', 'a', going(1, 'ann'), true],
    ['such guests of another type', 'c', going(1, 'ann'), false],
  ])('shows the guests step for %s', (_, pendingNewRegistrationTypeId, own, isShown) => {
    const registrationTypes = [
      {goingStatus: GOING, id: 'a'},
      {goingStatus: GOING, guestSettings: {max: 1}, id: 'b'},
      {goingStatus: GOING, id: 'c'},
    ]
    const party = facts({attendance: {me: own}, registrationTypes})
    expect(hasGuestList({...party, pendingNewRegistrationTypeId})).toBe(isShown)
  })

  it('puts a party on the waitlist if it is too large, or if others are waiting', () => {
    const free = (attendance: RegistrationFacts['attendance']) => ({
      ...facts({attendance, event: {attendanceCapacity: 3}}),
      ...choice({pendingGuests: guests('ann')}),
    })
    expect(getWaitlistInfo(free({one: going(1), two: going(2)}))).toMatchObject({
      left: 0,
      waits: true,
    })
    expect(getWaitlistInfo(free({one: going(1)}))).toMatchObject({left: 0, waits: false})
    const queue = getWaitlistInfo(free({one: going(1), two: going(2, 'x', 'y', 'z')}))
    expect(queue).toMatchObject({position: 2, waits: true})
    expect(getWaitlistInfo(free(null))).toBeNull()
  })

  it.each<[string, Partial<RegistrationChoice>, object]>([
    ['nothing', {}, {losesPlace: false, waits: false}],
    ['an added guest', {pendingGuests: guests('ann')}, {losesPlace: true, waits: true}],
    ['another ticket', {pendingNewRegistrationTypeId: 'b'}, {losesPlace: true, waits: true}],
    ['only being interested', {pendingNewRsvpState: INTERESTED}, {losesPlace: false}],
  ])('tells whether %s costs confirmed users their place', (_, chosen, expected) => {
    const full = {event: {attendanceCapacity: 1}, registrationTypes: facts().registrationTypes}
    const party = (userId: string) => ({
      ...facts({...full, attendance: {me: going(1), waiting: going(2)}, userId}),
      ...choice(chosen),
    })
    expect(getWaitlistInfo(party('me'))).toMatchObject(expected)
    expect(getWaitlistInfo(party('waiting'))?.losesPlace).toBe(false)
  })

  it.each([
    ['keeps its position', ['ann', 'ben'], {position: 1, waits: true}],
    ['gets a place when it becomes small enough', ['ann'], {waits: false}],
    ['moves to the end when it grows', ['ann', 'ben', 'cem'], {position: 2, waits: true}],
  ])('a party on the waitlist %s', (_, ids, expected) => {
    const attendance = {
      first: going(1),
      last: going(4, 'zoe'),
      me: going(2, 'ann', 'ben'),
      next: going(3, 'yan'),
    }
    const full = facts({attendance, event: {attendanceCapacity: 3}})
    const info = getWaitlistInfo({...full, ...choice({pendingGuests: guests(...ids)})})
    expect(info).toMatchObject(expected)
  })

  it('keeps a checked-in user without a place on the waitlist', () => {
    const attendance = {me: {...going(2), checkedIn: true}, other: going(1)}
    const full = {...facts({attendance, event: {attendanceCapacity: 1}}), ...choice()}
    expect(getWaitlistInfo(full)?.waits).toBe(true)
  })

  it('uses the back end’s counts for users who can’t see the attendees', () => {
    const outside = (placesLeft: number, waiting = 0) => ({
      ...facts({
        attendance: null,
        event: {attendanceCapacity: 9},
        queue: {placesLeft, waiting},
        registrationTypes: [{...type, cap: 9, id: 'a', placesLeft}],
      }),
      ...choice({pendingGuests: guests('ann')}),
    })
    expect(getWaitlistInfo(outside(2))).toMatchObject({left: 0, waits: false})
    expect(getWaitlistInfo(outside(1))).toMatchObject({position: 1, waits: true})
    expect(getWaitlistInfo(outside(3, 2))).toMatchObject({position: 3, waits: true})
    expect(getGuestLimit(outside(2))).toBe(1)
  })
})

it('joins the lines of an answer', () => {
  expect(joinLines(' \nNo nuts\n please. \n')).toBe('No nuts please.')
})

it.each(['approval-required', 'group-full', 'membership-required', 'waiver-required'])(
  'tells the user the reason %s, instead of asking for another card',
  reason => expect(getRefusalTextKey(new Error(reason))).toBeDefined(),
)
