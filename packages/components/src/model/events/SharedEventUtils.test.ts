import {DAY, HOUR} from '@/model/time/durations'
import {startTranslations} from '@/translations/startTranslations'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {type EventPaymentRecord, type EventRecord, eventEnd} from './eventRecords'
import {SharedEventUtils as Rules} from './SharedEventUtils'

const now = Date.parse('2026-06-10T15:00:00Z')

beforeAll(() => startTranslations())
beforeEach(() => {
  jest.useFakeTimers({now})
})
afterEach(() => {
  jest.useRealTimers()
})

/** Some JavaScript engines put a narrow no-break space before "PM". */
const plain = (text: string) => text.replaceAll('\u202f', ' ')

describe('times', () => {
  const [london, newYork] = ['Europe/London', 'America/New_York']
  const evening = Date.parse('2026-12-15T19:00:00Z')

  it.each([
    ['no zone for an event in the same one', [london, london], 'Tue, Dec 15, 7:00 PM'],
    ['the zone if requested', [london, london, true], 'Tue, Dec 15, 7:00 PM GMT'],
    [
      'the viewer’s zone for an event in another one',
      [newYork, london],
      'Tue, Dec 15, 2:00 PM EST',
    ],
  ] as const)('show %s', (_, [viewer, event, always], expected) => {
    const text = Rules.HumanReadableDateAndTime(evening, viewer, event, always)
    expect(plain(text)).toBe(expected)
  })

  it('ignore an unknown zone', () => {
    const unknown = Rules.HumanReadableDateAndTime(evening, undefined, 'Etc/')
    expect(unknown).toBe(Rules.HumanReadableDateAndTime(evening))
  })

  it.each([
    ['one evening', 4 * HOUR, newYork, 'Tue, Dec 15, 2:00 PM - 6:00 PM'],
    ['past midnight', 4 * HOUR, 'Europe/Berlin', 'Tue, Dec 15, 8:00 PM - Wed, Dec 16, 12:00 AM'],
    ['no end', null, newYork, 'Tue, Dec 15, 2:00 PM'],
  ])('cover %s', (_, length, zone, expected) => {
    const end = length === null ? 0 : evening + length
    expect(plain(Rules.HumanReadableDateAndTimeRange(evening, end, zone, zone))).toBe(expected)
  })

  it('label days in the app’s language, with the year unless it is the current one', async () => {
    // Noon in the device's time zone.
    const thisYear = new Date(2026, 11, 15, 12).getTime()
    const nextYear = new Date(2027, 5, 10, 12).getTime()
    expect(Rules.EventListViewLabel(thisYear)).toBe('Tuesday, Dec 15')
    expect(Rules.EventListViewLabel(nextYear)).toBe('Thursday, Jun 10, 2027')
    await TranslationEngine.changeLanguage('ja')
    expect(Rules.EventListViewLabel(thisYear)).toBe('12月15日火曜日')
    await TranslationEngine.changeLanguage('en')
  })
})

it.each([
  ['12 hours before by default', {}, undefined, 12],
  ['at the group’s cutoff', {}, 24, 24],
  ['at the event’s cutoff', {billingCutoffHours: 2}, 24, 2],
  ['12 hours before if the event’s cutoff is 0', {billingCutoffHours: 0}, 48, 12],
])('charges %s', (_, event, paidEventCutoffInHours, hoursBefore) => {
  const timestamp = now + 5 * DAY
  const date = Rules.BillingDate({...event, timestamp}, {paidEventCutoffInHours})
  expect(date.getTime()).toBe(timestamp - hoursBefore * HOUR)
})

it('charges immediately if the event’s cutoff is -1', () =>
  expect(Rules.BillingDate({billingCutoffHours: -1, timestamp: now + DAY}).getTime()).toBeLessThan(
    now,
  ))

it.each([
  ['without an end lasts three hours', {timestamp: now - 3 * HOUR}, false],
  ['without an end is over after three hours', {timestamp: now - 3 * HOUR - 1}, true],
  ['is over after its end', {timestamp: now - HOUR, timestampEnd: now - 1}, true],
  ['is not over before it has a date', {}, false],
])('an event %s', (_, event, hasEnded) => expect(Rules.HasEventEnded(event)).toBe(hasEnded))

it('opens check-in half an hour before the start', () => {
  const opensFor = (timestamp: number) => Rules.IsCheckInWindowOpen({timestamp})
  expect([opensFor(now + 31 * 60_000), opensFor(now + 29 * 60_000)]).toEqual([false, true])
  expect(eventEnd({timestamp: now})).toBe(now + 3 * HOUR)
})

describe('prices', () => {
  const event: EventRecord = {
    registrationTypes: {
      paid: {guestSettings: {max: 2, priceInCents: 500}, priceInCents: 800},
      plain: {priceInCents: 1200},
    },
  }
  const guests = {ann: {fullName: 'Ann'}, ben: {fullName: 'Ben'}, gone: null}
  const adjusted: EventPaymentRecord = {priceInCents: 1500}

  it.each<[string, object, number]>([
    ['the discount of a role', {eventDiscountPercent: 0.25}, 600],
    ['a discount of at most 100%', {eventDiscountPercent: 1.5}, 0],
    ['no surcharge for a negative discount', {eventDiscountPercent: -0.2}, 800],
    [
      'no discount on a price that a host has set',
      {eventDiscountPercent: 0.5, eventPayment: {...adjusted, priceWasAdjusted: true}},
      1500,
    ],
    [
      'no discount on a price that was paid',
      {eventDiscountPercent: 0.5, eventPayment: {...adjusted, status: 'paid'}},
      1500,
    ],
    [
      'the discount on a scheduled payment',
      {eventDiscountPercent: 0.5, eventPayment: {...adjusted, status: 'scheduled'}},
      750,
    ],
    [
      'the discount at the time of registration',
      {eventPayment: {...adjusted, discountPercent: 0.2, status: 'scheduled'}},
      1200,
    ],
    [
      'guests in full, each at their own price',
      {
        eventDiscountPercent: 0.5,
        eventPayment: {guestPrices: {ann: {priceInCents: 0}}},
        guests,
      },
      900,
    ],
    [
      'nothing once the event has become free',
      {eventPayment: {...adjusted, status: 'scheduled'}, registrationTypeId: 'free'},
      0,
    ],
    ['guests at the attendee price by default', {guests, registrationTypeId: 'plain'}, 3600],
  ])('include %s', (_, party, expected) =>
    expect(Rules.PriceForUser({event, registrationTypeId: 'paid', ...party})).toBe(expected),
  )

  it('round the total, half a cent up', () =>
    expect(Rules.PriceForUser({event: {priceInCents: 999}, eventDiscountPercent: 0.5})).toBe(500))

  it.each([
    ['Free - $5', [0, 500], -1],
    ['$5', [500, 500], -1],
    ['', [], -1],
    ['$5', [0, 500], 0],
    ['Free', [0], 0],
  ])('read "%s"', (text, prices, closedAt) => {
    const types = prices.map((priceInCents, id) => ({
      closed: id === closedAt,
      goingStatus: 'yes' as const,
      id: String(id),
      priceInCents,
    }))
    const registrationTypes = [
      ...types,
      {goingStatus: 'maybe' as const, id: 'interested', priceInCents: 9900},
    ]
    expect(Rules.EventPriceStringFromRegistrationTypes({currency: 'usd', registrationTypes})).toBe(
      text,
    )
  })

  it('name a range for each currency of the tickets', () => {
    const ticket = (priceInCents: number, currency = '') => ({
      currency,
      goingStatus: 'yes' as const,
      id: String(priceInCents),
      priceInCents,
    })
    const registrationTypes = [
      ticket(0),
      ticket(3500, 'usd'),
      ticket(2500, 'eur'),
      ticket(4000, 'eur'),
    ]
    expect(Rules.EventPriceStringFromRegistrationTypes({currency: 'eur', registrationTypes})).toBe(
      'Free - $35 | €25 - €40',
    )
  })

  it.each<[number | null, EventRecord]>([
    [105, {registrationTypes: {one: {guestSettings: {priceInCents: 1}}}}],
    [83, {absorbFees: false, registrationTypes: {one: {priceInCents: 1}}}],
    [78, {absorbFees: false, registrationTypes: {one: {}, two: {}}}],
    [77, {registrationTypes: {one: {}, two: {}}}],
    [null, {priceInCents: 500}],
  ])('require code version %p', (version, priced) =>
    expect(Rules.ResolveMinCodeVersion(priced)).toBe(version),
  )
})

describe('an event is for', () => {
  const forRoles = {communityId: 'run', roleIds: {captain: true, treasurer: false}}

  it.each<[string, EventRecord, object | undefined, string[], string[], boolean]>([
    ['a holder of its role, in any group', forRoles, undefined, [], ['captain'], true],
    ['no other member of the group, even a host', forRoles, {hosting: true}, ['run'], [], false],
    ['no holder of an unselected role', forRoles, undefined, ['run'], ['treasurer'], false],
    [
      'members of a group that is invited to co-host',
      {collaborators: {bike: {status: 'invited'}}, communityId: 'run'},
      undefined,
      ['bike'],
      [],
      true,
    ],
    ['an invitee who has declined a personal event', {}, {going: 'no'}, [], [], true],
    ['nobody without an invitation to a personal event', {}, undefined, ['run'], [], false],
  ])('%s', (_, event, attendance, groups, roles, isFor) =>
    expect(Rules.HasReadPermissions(event, attendance, groups, new Set(roles))).toBe(isFor),
  )
})

it('closes a registration type when attendees and guests have taken all places', () => {
  const attendance = {
    ann: {going: 'yes', guests: {one: {}, two: {}}, registrationTypeId: 'ticket'},
    ben: {going: 'maybe', registrationTypeId: 'ticket'},
  } as const
  const isClosed = (cap: number) =>
    Rules.IsRegistrationClosed({registrationTypes: {ticket: {cap}}}, attendance, 'ticket')
  expect([0, 3, 4].map(isClosed)).toEqual([false, true, false])
})
