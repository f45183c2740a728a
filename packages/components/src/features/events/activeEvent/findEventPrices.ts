import {
  type EventGuest,
  EventPaymentStatus,
  type EventPaymentRecord,
  type EventRecord,
  type ListedRegistrationType,
  RsvpStatus,
} from '@/model/events/eventRecords'
import {
  EventPriceStringFromRegistrationTypes,
  PriceForUser,
  PriceOfGuestsForUser,
  hasNonZeroPrice,
} from '@/model/events/rules/eventPrices'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {TranslationEngine} from '@/translations/TranslationEngine'

type PriceInputs = {
  event: EventRecord | null
  /** of the person's role in the event's group, from 0 to 1 */
  eventDiscountPercent: number
  eventPayment?: EventPaymentRecord
  pendingGuests?: Record<string, EventGuest | null>
  pendingTypeId: string
  registrationTypes: ListedRegistrationType[]
}

/** What an event costs, and what it costs this person. Amounts are in the smallest unit. */
export const findEventPrices = ({
  event,
  eventDiscountPercent,
  eventPayment,
  pendingGuests,
  pendingTypeId,
  registrationTypes,
}: PriceInputs) => {
  const priced = registrationTypes.find(({currency}) => currency)
  const currency = event?.currency || priced?.currency || 'usd'
  // A price that a host has set by hand for a walk-in names no type.
  const paymentFor = (typeId: string) =>
    (eventPayment?.registrationTypeId ?? typeId) === typeId ? eventPayment : undefined
  const priceOfType = (registrationTypeId: string) =>
    PriceForUser({
      event,
      eventDiscountPercent,
      eventPayment: paymentFor(registrationTypeId),
      registrationTypeId,
    })
  const shared = {
    eventDiscountPercent,
    // Whoever paid nothing may still change their mind.
    hasAlreadyPaid:
      eventPayment?.status === EventPaymentStatus.PAID && hasNonZeroPrice(eventPayment),
    isBilledLater:
      eventPayment?.status === EventPaymentStatus.SCHEDULED &&
      hasNonZeroPrice(eventPayment) &&
      eventPayment.discountPercent !== 1,
  }

  if (event?.priceInCents) {
    const price = PriceForUser({event, eventDiscountPercent, eventPayment})
    const toText = (amount: number) =>
      CurrencyUtils.Format(amount, TranslationEngine.language, currency)
    return {
      ...shared,
      fullPriceString: toText(event.priceInCents),
      userSpecificEventPriceString: toText(price),
      userSpecificGuestsPriceInCents: 0,
      userSpecificPriceInCents: price,
      userSpecificPriceInCentsByRegistrationType: noTypes,
    }
  }
  const own = registrationTypes
    .filter(({goingStatus}) => goingStatus === RsvpStatus.GOING)
    .map(type => ({...type, priceInCents: priceOfType(type.id)}))
  return {
    ...shared,
    fullPriceString: EventPriceStringFromRegistrationTypes({currency, registrationTypes}),
    userSpecificEventPriceString: EventPriceStringFromRegistrationTypes({
      currency,
      registrationTypes: own,
    }),
    userSpecificGuestsPriceInCents: pendingTypeId
      ? PriceOfGuestsForUser({
          event,
          eventPayment: paymentFor(pendingTypeId),
          guests: pendingGuests,
          registrationTypeId: pendingTypeId,
        })
      : 0,
    userSpecificPriceInCents: pendingTypeId ? priceOfType(pendingTypeId) : 0,
    userSpecificPriceInCentsByRegistrationType: own,
  }
}

const noTypes: ListedRegistrationType[] = []
