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
  /** From the user's role in the event's group, between 0 and 1. */
  eventDiscountPercent: number
  eventPayment?: EventPaymentRecord
  pendingGuests?: Record<string, EventGuest | null>
  pendingTypeId: string
  registrationTypes: ListedRegistrationType[]
}

/** The event's full price, and what the user pays. Amounts are in the currency's smallest unit. */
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
  // A price that a host has set for a walk-in has no registration type, so it applies to all of them.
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
    // Registrations that cost nothing can still be changed.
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
  const typesWithOwnPrice = registrationTypes
    .filter(({goingStatus}) => goingStatus === RsvpStatus.GOING)
    .map(type => ({...type, priceInCents: priceOfType(type.id)}))
  return {
    ...shared,
    fullPriceString: EventPriceStringFromRegistrationTypes({currency, registrationTypes}),
    userSpecificEventPriceString: EventPriceStringFromRegistrationTypes({
      currency,
      registrationTypes: typesWithOwnPrice,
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
    userSpecificPriceInCentsByRegistrationType: typesWithOwnPrice,
  }
}

const noTypes: ListedRegistrationType[] = []
