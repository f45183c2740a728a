import type {ListedRegistrationType} from '@/model/events/eventRecords'
import {startTranslations} from '@/translations/startTranslations'
import {findEventPrices} from './findEventPrices'

beforeAll(() => startTranslations())

const prices = (inputs: Partial<Parameters<typeof findEventPrices>[0]>) =>
  findEventPrices({
    event: {},
    eventDiscountPercent: 0,
    pendingTypeId: '',
    registrationTypes: [],
    ...inputs,
  })

it('returns the full price and the user’s discounted price', () =>
  expect(
    prices({event: {currency: 'usd', priceInCents: 2000}, eventDiscountPercent: 0.25}),
  ).toMatchObject({
    fullPriceString: '$20',
    hasAlreadyPaid: false,
    userSpecificEventPriceString: '$15',
    userSpecificPriceInCents: 1500,
  }))

it('applies a price that a host has set for a walk-in', () =>
  expect(
    prices({
      event: {registrationTypes: {a: {priceInCents: 1000}}},
      eventPayment: {priceInCents: 500, priceWasAdjusted: true},
      registrationTypes: [{currency: 'usd', goingStatus: 'yes', id: 'a', priceInCents: 1000}],
    }).userSpecificEventPriceString,
  ).toBe('$5'))

it('applies a paid price only to its registration type', () => {
  const type = (id: string, priceInCents: number): ListedRegistrationType => ({
    currency: 'usd',
    goingStatus: 'yes',
    id,
    priceInCents,
  })
  const registrationTypes = [type('a', 1000), type('b', 3000)]
  const event = {registrationTypes: {a: {priceInCents: 1000}, b: {priceInCents: 3000}}}
  const found = prices({
    event,
    eventPayment: {priceInCents: 700, registrationTypeId: 'a', status: 'paid'},
    pendingGuests: {ann: {}, gone: null},
    pendingTypeId: 'b',
    registrationTypes,
  })
  expect(found).toMatchObject({
    fullPriceString: '$10 - $30',
    hasAlreadyPaid: true,
    userSpecificEventPriceString: '$7 - $30',
    userSpecificGuestsPriceInCents: 3000,
    userSpecificPriceInCents: 3000,
  })
})
