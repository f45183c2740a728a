import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {t} from '@/translations/translate'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {
  type EventGuest,
  EventPaymentStatus,
  type EventPaymentRecord,
  type EventRecord,
  type ListedRegistrationType,
  RsvpStatus,
} from '../eventRecords'

type Maybe<Value> = Value | null | undefined

type TypeOfEvent = {event: Maybe<EventRecord>; registrationTypeId?: string}

type Party = TypeOfEvent & {
  eventPayment?: Maybe<EventPaymentRecord>
  guests?: Maybe<Record<string, Maybe<EventGuest>>>
}

const findType = ({event, registrationTypeId = ''}: TypeOfEvent) =>
  event?.registrationTypes?.[registrationTypeId]

/** Prices are in the smallest unit of the event's currency. */
export const EventPrice = (of: TypeOfEvent) =>
  findType(of)?.priceInCents ?? of.event?.priceInCents ?? 0

/** Guests pay the attendee price unless the registration type has a guest price. */
export const EventGuestPrice = (of: TypeOfEvent) =>
  findType(of)?.guestSettings?.priceInCents ?? EventPrice(of)

/** The price agreed at registration, or 0 if the event has become free before the user paid. */
export const agreedPrice = (
  payment: Maybe<EventPaymentRecord>,
  agreed: number | undefined,
  present: number,
) => (present === 0 && payment?.status !== EventPaymentStatus.PAID ? 0 : (agreed ?? present))

const sumGuestPrices = ({eventPayment, guests, ...of}: Party) => {
  const present = EventGuestPrice(of)
  return Object.entries(guests ?? {})
    .filter(([, guest]) => guest)
    .map(([id]) =>
      agreedPrice(eventPayment, eventPayment?.guestPrices?.[id]?.priceInCents, present),
    )
    .reduce((sum, price) => sum + price, 0)
}

export const PriceOfGuestsForUser = (party: Party) =>
  party.event ? Math.round(sumGuestPrices(party)) : 0

/**
 * The total for a user and their guests. A role's discount applies to the user only, at the rate that was
 * agreed when they registered.
 */
export const PriceForUser = ({
  eventDiscountPercent = 0,
  ...party
}: Party & {eventDiscountPercent?: number}) => {
  const {event, eventPayment} = party
  if (!event) return 0
  const price = agreedPrice(eventPayment, eventPayment?.priceInCents, EventPrice(party))
  const isFinal = eventPayment?.priceWasAdjusted || eventPayment?.status === EventPaymentStatus.PAID
  const discountAtRegistration = eventPayment?.discountPercent ?? eventDiscountPercent
  const discount = isFinal ? 0 : Math.min(1, Math.max(0, discountAtRegistration))
  return Math.round(price * (1 - discount) + sumGuestPrices(party))
}

const describeRange = (prices: readonly number[], currency: string) => {
  const toText = (price: number) =>
    CurrencyUtils.Format(price, TranslationEngine.language, currency)
  const [lowest, highest] = [Math.min(...prices), Math.max(...prices)]
  const low = lowest === 0 ? t('shared:free') : toText(lowest)
  return lowest === highest ? low : t('shared:range', {from: low, to: toText(highest)})
}

/**
 * The price range of the registration types for attending, such as "Free - $25". If they have several
 * currencies, there is a range for each. Ignores closed types, which only hosts receive, unless all are closed.
 */
export const EventPriceStringFromRegistrationTypes = ({
  currency: eventCurrency,
  registrationTypes,
}: {
  currency: string
  registrationTypes: readonly ListedRegistrationType[]
}) => {
  const tickets = registrationTypes.filter(({goingStatus}) => goingStatus === RsvpStatus.GOING)
  const open = tickets.filter(({closed}) => !closed)
  const offered = open.length ? open : tickets
  const firstCurrency = offered.find(type => type.priceInCents)?.currency || eventCurrency
  const prices = new Map<string, number[]>()
  for (const {currency, priceInCents = 0} of offered) {
    // Free types have no currency, and belong to the first range.
    const code = priceInCents > 0 ? currency || eventCurrency : firstCurrency
    prices.set(code, [...(prices.get(code) ?? []), priceInCents])
  }
  return [...prices].map(([currency, inCents]) => describeRange(inCents, currency)).join(' | ')
}

type Priced = Maybe<Pick<EventRecord, 'priceInCents' | 'registrationTypes'>>

const typesOf = (event: Priced) => Object.values(event?.registrationTypes ?? {})

const hasPaidGuests = (event: Priced) =>
  typesOf(event).some(({guestSettings}) => (guestSettings?.priceInCents ?? 0) > 0)

export const IsPaidEvent = (event: Priced) =>
  hasPaidGuests(event) || [event, ...typesOf(event)].some(priced => (priced?.priceInCents ?? 0) > 0)

/** Whether the user or a guest has a price above zero. */
export const hasNonZeroPrice = ({guestPrices, priceInCents}: EventPaymentRecord) =>
  [{priceInCents}, ...Object.values(guestPrices ?? {})].some(price => (price.priceInCents ?? 0) > 0)

/** A price of zero counts as paid. */
export const PaymentStatusForUser = (
  eventId: string,
  userId: string,
  payments: Maybe<Record<string, Record<string, EventPaymentRecord>>>,
): EventPaymentStatus => {
  const payment = payments?.[eventId]?.[userId]
  if (payment?.priceInCents === 0) return EventPaymentStatus.PAID
  return payment?.status ?? EventPaymentStatus.UNKNOWN
}

/** The minimum code version that supports the event's features; null if all do. */
export const ResolveMinCodeVersion = (event: EventRecord) => {
  const types = typesOf(event).length
  const forFees = event.absorbFees === false ? 78 : 0
  if (hasPaidGuests(event)) return 105
  if (types > 0 && IsPaidEvent(event)) return 83
  return Math.max(forFees, types > 1 ? 77 : 0) || null
}
