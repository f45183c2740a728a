import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {LineItem} from './LineItem'

const monthTexts: Readonly<Record<number, TextKey>> = {
  3: 'memberships:every3Months',
  6: 'memberships:every6Months',
}

const findIntervalText = ({interval, intervalCount = 1}: MembershipPlanRecord['price'] = {}) =>
  interval === 'month'
    ? (monthTexts[intervalCount] ?? 'memberships:monthly')
    : 'memberships:annually'

/** A plan's initiation fee, recurring price and billing interval. */
export function MembershipTierLineItems({plan}: {plan: MembershipPlanRecord | null | undefined}) {
  const {i18n, t} = useTranslation()
  if (!plan) return null
  const {amountInCents: price = 0, currency = 'usd'} = plan.price ?? {}
  const fee = plan.firstIntervalAdjustment?.amountInCents ?? 0
  const isOneTime = fee > 0 && price === 0
  const format = (amount: number) => CurrencyUtils.Format(amount, i18n.language, currency)
  return (
    <>
      {fee !== 0 && (
        <LineItem
          description={t(isOneTime ? 'memberships:oneTime' : 'memberships:initiationFeeTitle')}
          value={format(fee)}
        />
      )}
      {!isOneTime && (
        <LineItem
          description={t('memberships:rececurringRate')}
          value={price === 0 ? t('memberships:free') : format(price)}
        />
      )}
      {price !== 0 && (
        <LineItem
          description={t('memberships:billingInterval')}
          value={t(findIntervalText(plan.price))}
        />
      )}
    </>
  )
}
