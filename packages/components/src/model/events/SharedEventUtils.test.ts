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

/** Phones write a narrow blank before "PM". */
const plain = (text: string) => text.replaceAll('\u202f', ' ')

describe('times', () => {
  const [london, newYork] = ['Europe/London', 'America/New_York']
  const evening = Date.parse('2026-12-15T19:00:00Z')

  it.each([
    ['an event of the same zone', [london, london], 'Tue, Dec 15, 7:00 PM'],
    ['the zone when asked for', [london, london, true], 'Tue, Dec 15, 7:00 PM GMT'],
    ['the viewer’s zone for an event elsewhere', [newYork, london], 'Tue, Dec 15, 2:00 PM EST'],
  ] as const)('say %s', (_, [viewer, event, always], expected) => {
    const text = Rules.HumanReadableDateAndTime(evening, viewer, event, always)
    expect(plain(text)).toBe(expected)
  })

  it('leave out a zone that nobody knows', () => {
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

  it('label days, with the year only when it is another, in the language of the app', async () => {
    // The device's own noon, whatever its zone.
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
  ['12 hours before, as nobody says otherwise', {}, undefined, 12],
  ['as long before as the group says', {}, 24, 24],
  ['as long before as the event says', {billingCutoffHours: 2}, 24, 2],
  ['12 hours before for the event’s zero', {billingCutoffHours: 0}, 48, 12],
])('charges %s', (_, event, paidEventCutoffInHours, hoursBefore) => {
  const timestamp = now + 5 * DAY
  const date = Rules.BillingDate({...event, timestamp}, {paidEventCutoffInHours})
  expect(date.getTime()).toBe(timestamp - hoursBefore * HOUR)
})

it('charges at once where the event says so', () =>
  expect(Rules.BillingDate({billingCutoffHours: -1, timestamp: now + DAY}).getTime()).toBeLessThan(
    now,
  ))

it.each([
  ['runs for three hours without an end', {timestamp: now - 3 * HOUR}, false],
  ['is over after them', {timestamp: now - 3 * HOUR - 1}, true],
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
    ['at most all of it', {eventDiscountPercent: 1.5}, 0],
    ['and never a surcharge', {eventDiscountPercent: -0.2}, 800],
    [
      'no discount on a price set by hand',
      {eventDiscountPercent: 0.5, eventPayment: {...adjusted, priceWasAdjusted: true}},
      1500,
    ],
    [
      'none on what was paid',
      {eventDiscountPercent: 0.5, eventPayment: {...adjusted, status: 'paid'}},
      1500,
    ],
    [
      'the discount on what will be charged',
      {eventDiscountPercent: 0.5, eventPayment: {...adjusted, status: 'scheduled'}},
      750,
    ],
    [
      'the discount of the day of the registration',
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
      'nothing for what has become free to everybody',
      {eventPayment: {...adjusted, status: 'scheduled'}, registrationTypeId: 'free'},
      0,
    ],
    [
      'guests as much as attendees where nothing else is said',
      {guests, registrationTypeId: 'plain'},
      3600,
    ],
  ])('include %s', (_, party, expected) =>
    expect(Rules.PriceForUser({event, registrationTypeId: 'paid', ...party})).toBe(expected),
  )

  it('round half a cent up, once', () =>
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

  it.each<[number | null, EventRecord]>([
    [105, {registrationTypes: {one: {guestSettings: {priceInCents: 1}}}}],
    [83, {absorbFees: false, registrationTypes: {one: {priceInCents: 1}}}],
    [78, {absorbFees: false, registrationTypes: {one: {}, two: {}}}],
    [77, {registrationTypes: {one: {}, two: {}}}],
    [null, {priceInCents: 500}],
  ])('need version %p of the code', (version, priced) =>
    expect(Rules.ResolveMinCodeVersion(priced)).toBe(version),
  )
})

describe('an event is for', () => {
  const forRoles = {communityId: 'run', roleIds: {captain: true, treasurer: false}}

  it.each<[string, EventRecord, object | undefined, string[], string[], boolean]>([
    ['a holder of its role, in whatever group', forRoles, undefined, [], ['captain'], true],
    ['nobody else in the group', forRoles, {hosting: true}, ['run'], [], false],
    ['no holder of a role that was unticked', forRoles, undefined, ['run'], ['treasurer'], false],
    [
      'members of a group that was asked to hold it',
      {collaborators: {bike: {status: 'invited'}}, communityId: 'run'},
      undefined,
      ['bike'],
      [],
      true,
    ],
    ['whoever declined a personal one', {}, {going: 'no'}, [], [], true],
    ['no stranger to a personal one', {}, undefined, ['run'], [], false],
  ])('%s', (_, event, attendance, groups, roles, isFor) =>
    expect(Rules.HasReadPermissions(event, attendance, groups, new Set(roles))).toBe(isFor),
  )
})

it('closes a type when guests and all have taken its places', () => {
  const attendance = {
    ann: {going: 'yes', guests: {one: {}, two: {}}, registrationTypeId: 'ticket'},
    ben: {going: 'maybe', registrationTypeId: 'ticket'},
  } as const
  const isClosed = (cap: number) =>
    Rules.IsRegistrationClosed({registrationTypes: {ticket: {cap}}}, attendance, 'ticket')
  expect([0, 3, 4].map(isClosed)).toEqual([false, true, false])
})
