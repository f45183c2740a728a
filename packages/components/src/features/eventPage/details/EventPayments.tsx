import {useContext, useMemo} from 'react'
import {useSelector} from 'react-redux'
import {PaymentsList} from '@/features/payments/PaymentsList'
import {EventPaymentStatus, type EventRecord} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {HumanReadableDateAndTime} from '@/model/events/rules/eventTexts'
import {BillingDate} from '@/model/events/rules/eventTimes'
import {useClock, useDeviceTimezone} from '@/model/time/useClock'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {formatRevenue} from '@/model/payments/money/formatRevenue'
import {selectActiveUserIsAdminInCommunityId} from '@/model/members/memberSelectors'
import type {PaymentRecord} from '@/model/payments/paymentRecords'
import {
  selectStripeEventPayments,
  selectStripeGroupPayments,
} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {useTranslation} from '@/translations/useTranslation'
import {HeaderToggle} from '@/ui/layout/HeaderToggle'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The payments collected, or when they will be collected. For users who can edit the event. */
export function EventPayments({event}: {event: EventRecord}) {
  const [{isDraft}] = useContext(ActiveEventContext)
  const {isEventAdmin} = useEventViewer()
  const {t} = useTranslation()
  if (!isEventAdmin || isDraft || event.canceled || !IsPaidEvent(event)) return null
  return (
    <HeaderToggle headerStyle={upperCase} title={t('events:paymentsCollected')}>
      <Total event={event} />
      <Payments event={event} />
    </HeaderToggle>
  )
}

const upperCase = {textTransform: 'uppercase'} as const

/** Undefined for hosts who aren't group admins. Former admins still have outdated payments on their device. */
const usePayments = ({communityId = '', eventId}: EventRecord) => {
  const payments = useSelector((state: RootState) =>
    selectActiveUserIsAdminInCommunityId(state, communityId)
      ? selectStripeGroupPayments(state)[communityId]
      : undefined,
  )
  return useMemo(
    () => payments && Object.values(payments).filter(payment => payment.eventId === eventId),
    [eventId, payments],
  )
}

/**
 * Hosts who aren't group admins can't read the group's payments, so the total is summed up from the
 * attendees' prices.
 */
const usePricesOfAttendees = ({currency: eventCurrency, eventId = ''}: EventRecord) =>
  Object.values(useSelector(selectStripeEventPayments)[eventId] ?? {})
    .filter(({status}) => status === EventPaymentStatus.PAID)
    .flatMap(({currency = eventCurrency, feeInCents, guestPrices, priceInCents}) =>
      [
        feeInCents,
        priceInCents,
        ...Object.values(guestPrices ?? {}).map(guest => guest.priceInCents),
      ].map(amountInCents => ({amountInCents, currency})),
    )

const noPayments: PaymentRecord[] = []

function Payments({event}: {event: EventRecord}) {
  // Not scrollable, because the page scrolls.
  return (
    <PaymentsList
      communityId={event.communityId ?? ''}
      payments={usePayments(event) ?? noPayments}
      scrollEnabled={false}
    />
  )
}

function Total({event}: {event: EventRecord}) {
  const {communityId = ''} = event
  const pricesOfAttendees = usePricesOfAttendees(event)
  const payments = usePayments(event) ?? pricesOfAttendees
  const profile = useCommunityProfile(communityId)
  const billedAt = BillingDate(event, profile).getTime()
  const isBilledLater = useClock(now => now < billedAt)
  const viewerZone = useDeviceTimezone()
  const {t} = useTranslation()
  const total = payments.reduce((sum, {amountInCents = 0}) => sum + amountInCents, 0)
  const time = HumanReadableDateAndTime(billedAt, viewerZone, event.timezone)
  const amount = formatRevenue(payments, TranslationEngine.language, event.currency || 'usd')
  // An event that moves after its billing day keeps its payments, and later registrations are charged on the
  // new day.
  return (
    <>
      {(!isBilledLater || total !== 0) && (
        <ZorviTypography>{t('events:totalCollected', {amount})}</ZorviTypography>
      )}
      {isBilledLater && (
        <ZorviTypography>{t('events:paymentsCollectedLater', {time})}</ZorviTypography>
      )}
    </>
  )
}
