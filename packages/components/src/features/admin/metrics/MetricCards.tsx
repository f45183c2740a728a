import CircleDollarSign from 'lucide-react-native/icons/circle-dollar-sign'
import Users from 'lucide-react-native/icons/users'
import {useContext} from 'react'
import {Platform, Text} from 'react-native'
import {AggregationPeriodContext} from '@/features/payments/AggregationPeriodContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {MetricSummaryCard} from './MetricSummaryCard'
import {SumRevenueInPeriod} from './revenue'
import {useGroupMetricData, useGroupPayments} from './useGroupMetricData'
import {usePaidMemberMetrics} from './usePaidMemberMetrics'

const arrows = Platform.OS === 'web' ? {down: '▼', up: '▲'} : {down: '↓', up: '↑'}

/** Describes a change, once with an arrow and once in words, because screen readers skip arrows. */
const useChangeTexts = (change: number, format: (amount: number) => string) => {
  const {t} = useTranslation()
  const since = t('adminMetrics:inLast4Weeks')
  const amount = format(Math.abs(change))
  if (change === 0) {
    const text = t('adminMetrics:noChangeInLast4Weeks')
    return {element: text, label: text}
  }
  const isRise = change > 0
  const color = isRise ? NewPalette.primary.base : NewPalette.error.base
  return {
    element: (
      <>
        <Text style={{color}}>{`${isRise ? arrows.up : arrows.down} ${amount}`}</Text> {since}
      </>
    ),
    label: `${isRise ? '+' : '−'}${amount} ${since}`,
  }
}

/** The number of paying members, compared with four weeks ago. */
export function PaidMembersMetricCard() {
  const navigation = useZorviNavigation()
  const [period] = useContext(AggregationPeriodContext)
  const {areLoaded, events, payments} = useGroupMetricData()
  const {totalPaidAtPeriodEnd: count, totalPaidAtPeriodStart} = usePaidMemberMetrics({
    ...period,
    events,
    groupPayments: payments,
  })
  const {t} = useTranslation()
  const change = useChangeTexts(count - totalPaidAtPeriodStart, String)
  const line1 = t('adminMetrics:payingMembersCount', {count})
  return (
    <MetricSummaryCard
      accessibilityLabel={`${line1}, ${change.label}`}
      dataLoaded={areLoaded}
      icon={Users}
      line1={line1}
      line2={change.element}
      onPress={() => navigation.goToGroupAdmin_Dashboard_PaidMembers()}
      testID="paid-members-metric"
    />
  )
}

/** Revenue of the last four weeks, compared with the four weeks before. */
export function PaymentsSummaryCard() {
  const navigation = useZorviNavigation()
  const [{periodEnd, periodStart, previousPeriodStart}] = useContext(AggregationPeriodContext)
  const {arePaymentsLoaded, currency, payments} = useGroupPayments()
  const {i18n, t} = useTranslation()
  const revenue = SumRevenueInPeriod(currency, payments, periodStart, periodEnd)
  const previousRevenue = SumRevenueInPeriod(currency, payments, previousPeriodStart, periodStart)
  const format = (amount: number) => CurrencyUtils.Format(amount, i18n.language, currency)
  const change = useChangeTexts(revenue - previousRevenue, format)
  const line1 = t('adminMetrics:paymentsSum', {sum: format(revenue)})
  return (
    <MetricSummaryCard
      accessibilityLabel={`${line1}, ${change.label}`}
      dataLoaded={arePaymentsLoaded}
      icon={CircleDollarSign}
      line1={line1}
      line2={change.element}
      onPress={() => navigation.goToGroupAdmin_Dashboard_Revenue()}
      testID="payments-metric"
    />
  )
}
