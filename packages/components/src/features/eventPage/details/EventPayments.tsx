import {useContext, useMemo} from 'react'
import {useSelector} from 'react-redux'
import {HeaderToggle} from '../../../ui/inputs/HeaderToggle'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {TranslationEngine} from '../../../ui/translations/TranslationEngine'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {ActiveEventContext} from '../../events/activeEvent/ActiveEventContext'
import type {EventRecord} from '../../events/eventRecords'
import {IsPaidEvent} from '../../events/rules/eventPrices'
import {HumanReadableDateAndTime} from '../../events/rules/eventTexts'
import {BillingDate} from '../../events/rules/eventTimes'
import {useCommunityProfile} from '../../groups/useCommunityProfile'
import {CurrencyUtils} from '../../payments/money/CurrencyUtils'
import {PaymentsList} from '../../payments/PaymentsList'
import {selectStripeGroupPayments} from '../../payments/stripeSelectors'
import {useClock} from '../../events/useClock'
import {useEventViewer} from '../useEventViewer'

/** What an event has brought in, or when it will, for its editors. */
export function EventPayments({event}: {event: EventRecord}) {
  const [{isDraft}] = useContext(ActiveEventContext)
  const {isEventAdmin} = useEventViewer()
  const {t} = useTranslation()
  if (!isEventAdmin || isDraft || event.canceled || !IsPaidEvent(event)) return null
  return (
    <HeaderToggle title={t('events:paymentsCollected')}>
      <Total event={event} />
      <Payments event={event} />
    </HeaderToggle>
  )
}

const usePayments = ({communityId = '', eventId}: EventRecord) => {
  const payments = useSelector(selectStripeGroupPayments)[communityId]
  return useMemo(
    () => Object.values(payments ?? {}).filter(payment => payment.eventId === eventId),
    [eventId, payments],
  )
}

function Payments({event}: {event: EventRecord}) {
  // The page itself scrolls.
  return <PaymentsList payments={usePayments(event)} scrollEnabled={false} />
}

function Total({event}: {event: EventRecord}) {
  const {communityId = ''} = event
  const payments = usePayments(event)
  const profile = useCommunityProfile(communityId)
  const billedAt = BillingDate(event, profile).getTime()
  const now = useClock([billedAt])
  const {t} = useTranslation()
  if (now < billedAt) {
    const time = HumanReadableDateAndTime(billedAt, undefined, event.timezone)
    return <ZorviTypography>{t('events:paymentsCollectedLater', {time})}</ZorviTypography>
  }
  const total = payments.reduce((sum, {amountInCents = 0}) => sum + amountInCents, 0)
  const amount = CurrencyUtils.Format(total, TranslationEngine.language, event.currency || 'usd')
  return <ZorviTypography>{t('events:totalCollected', {amount})}</ZorviTypography>
}
