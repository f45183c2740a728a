import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ZorviCard} from '../../../ui/cards/ZorviCard'
import {HorizontalSeparator} from '../../../ui/layout/HorizontalSeparator'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {useLinkedStripeAccount} from '../../payments/account/useLinkedStripeAccount'
import {selectActiveGroupActiveMembershipPlans} from '../../payments/plans/planSelectors'
import {AggregationPeriodContextProvider} from './AggregationPeriodContext'
import {AggregationPeriod} from './aggregationPeriods'
import {PaidMembersMetricCard, PaymentsSummaryCard} from './MetricCards'
import {useGroupFigures} from './useGroupFigures'

/** How a group does that can be paid. */
export function MetricSection() {
  const {account, externalAccount} = useLinkedStripeAccount()
  const hasPlans = useSelector(selectActiveGroupActiveMembershipPlans).length > 0
  const hasPayments = useGroupFigures().payments.length > 0
  const {t} = useTranslation()
  const showsMembers = externalAccount !== null || hasPlans
  if (!account || !(showsMembers || hasPayments)) return null
  return (
    <View style={styles.section}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('adminSettings:metrics')}
      </ZorviTypography>
      <ZorviCard>
        <AggregationPeriodContextProvider initialPeriod={AggregationPeriod.PAST_28_DAYS}>
          {showsMembers && (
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
