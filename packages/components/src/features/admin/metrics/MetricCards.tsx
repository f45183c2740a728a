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
import {useGroupFigures, useGroupPayments} from './useGroupFigures'
import {usePaidMemberMetrics} from './usePaidMemberMetrics'

const arrows = Platform.OS === 'web' ? {down: '▼', up: '▲'} : {down: '↓', up: '↑'}

/** How a figure has changed, to be read and to be heard: a screen reader passes over arrows. */
const useChange = (change: number, format: (amount: number) => string) => {
  const {t} = useTranslation()
  const since = t('adminMetrics:inLast4Weeks')
  const amount = format(Math.abs(change))
  if (change === 0) {
    const text = t('adminMetrics:noChangeInLast4Weeks')
    return {drawn: text, spoken: text}
  }
  const isRise = change > 0
  const color = isRise ? NewPalette.primary.dark : NewPalette.error.base
  return {
    drawn: (
      <>
        <Text style={{color}}>{`${isRise ? arrows.up : arrows.down} ${amount}`}</Text> {since}
      </>
    ),
    spoken: `${isRise ? '+' : '−'}${amount} ${since}`,
  }
}

/** How many members pay now, against four weeks ago. */
export function PaidMembersMetricCard() {
  const navigation = useZorviNavigation()
  const [period] = useContext(AggregationPeriodContext)
  const {areLoaded, events, payments} = useGroupFigures()
  const {totalPaidAtPeriodEnd: count, totalPaidAtPeriodStart} = usePaidMemberMetrics({
    ...period,
    events,
    groupPayments: payments,
  })
  const {t} = useTranslation()
  const change = useChange(count - totalPaidAtPeriodStart, String)
  const line1 = t('adminMetrics:payingMembersCount', {count})
  return (
    <MetricSummaryCard
      accessibilityLabel={`${line1}, ${change.spoken}`}
      dataLoaded={areLoaded}
      icon={Users}
      line1={line1}
      line2={change.drawn}
      onPress={() => navigation.goToGroupAdmin_Dashboard_PaidMembers()}
      testID="paid-members-metric"
    />
  )
}

/** What came in during the last four weeks, against the four weeks before. */
export function PaymentsSummaryCard() {
  const navigation = useZorviNavigation()
  const [{periodEnd, periodStart, previousPeriodStart}] = useContext(AggregationPeriodContext)
  const {arePaymentsKnown, currency, payments} = useGroupPayments()
  const {i18n, t} = useTranslation()
  const revenue = SumRevenueInPeriod(currency, payments, periodStart, periodEnd)
  const former = SumRevenueInPeriod(currency, payments, previousPeriodStart, periodStart)
  const format = (amount: number) => CurrencyUtils.Format(amount, i18n.language, currency)
  const change = useChange(revenue - former, format)
  const line1 = t('adminMetrics:paymentsSum', {sum: format(revenue)})
  return (
    <MetricSummaryCard
      accessibilityLabel={`${line1}, ${change.spoken}`}
      dataLoaded={arePaymentsKnown}
      icon={CircleDollarSign}
      line1={line1}
      line2={change.drawn}
      onPress={() => navigation.goToGroupAdmin_Dashboard_Revenue()}
      testID="payments-metric"
    />
  )
}
