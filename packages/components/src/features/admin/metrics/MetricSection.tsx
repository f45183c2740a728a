import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AggregationPeriodContextProvider} from '@/features/payments/AggregationPeriodContext'
import {AggregationPeriod} from '@/model/admin/metrics/aggregationPeriods'
import {useLinkedStripeAccount} from '@/model/payments/account/useLinkedStripeAccount'
import {selectActiveGroupActiveMembershipPlans} from '@/model/payments/plans/planSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {findMetricCards, GroupAdminMetricCard} from './findMetricCards'
import {PaidMembersMetricCard, PaymentsSummaryCard} from './MetricCards'
import {useGroupMetricData} from './useGroupMetricData'

/** Summary of a group's paying members and revenue. */
export function MetricSection() {
  const cards = findMetricCards({
    ...useLinkedStripeAccount(),
    hasPayments: useGroupMetricData().payments.length > 0,
    hasPlans: useSelector(selectActiveGroupActiveMembershipPlans).length > 0,
  })
  const {t} = useTranslation()
  if (cards.length === 0) return null
  return (
    <View style={styles.section}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('adminSettings:metrics')}
      </ZorviTypography>
      <ZorviCard>
        <AggregationPeriodContextProvider initialPeriod={AggregationPeriod.PAST_28_DAYS}>
          {cards.includes(GroupAdminMetricCard.PAID_MEMBERS) && (
            <>
              <PaidMembersMetricCard />
              <HorizontalSeparator size={0} style={styles.line} />
            </>
          )}
          <PaymentsSummaryCard />
        </AggregationPeriodContextProvider>
      </ZorviCard>
    </View>
  )
}

const styles = StyleSheet.create({
  line: {marginHorizontal: StyleConstants.SPACING, width: 'auto'},
  section: {gap: StyleConstants.SPACING},
})
