import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {
  AggregationPeriodContext,
  AggregationPeriodContextProvider,
} from '@/features/payments/AggregationPeriodContext'
import {PaymentsList} from '@/features/payments/PaymentsList'
import {AggregationPeriod} from '@/model/admin/metrics/aggregationPeriods'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import type {PaymentRecord} from '@/model/payments/paymentRecords'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {SkeletonText} from '@/ui/skeletons/skeletons'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AggregationPeriodPicker} from './AggregationPeriodPicker'
import {SumRevenueInPeriod} from './revenue'
import {useGroupPayments} from './useGroupMetricData'

export function PaymentsDashboardScreen() {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton testID="payments-back-button" />}
        title={t('adminSettings:payments')}
      />
      <PaymentsDashboard />
    </View>
  )
}

/** The active group's revenue in a period, and its payments. */
export function PaymentsDashboard() {
  const communityId = useSelector(selectActiveCommunityId)
  const {arePaymentsLoaded, currency, payments} = useGroupPayments()
  const {t} = useTranslation()
  const header = (
    <View style={styles.header}>
      <AggregationPeriodPicker />
      <ZorviCard style={styles.card}>
        {arePaymentsLoaded ? (
          <PaymentMetrics currency={currency} payments={payments} />
        ) : (
          <SkeletonText height={60} width={160} />
        )}
      </ZorviCard>
      <ZorviTypography role="heading" variant="body1-semibold">
        {t('adminMetrics:recentActivity').toUpperCase()}
      </ZorviTypography>
    </View>
  )
  return (
    <AggregationPeriodContextProvider initialPeriod={AggregationPeriod.PAST_28_DAYS}>
      <PaymentsList
        communityId={communityId}
        emptyListElement={
          arePaymentsLoaded ? (
            <ZorviTypography color={NewPalette.grey[500]}>
              {t('adminMetrics:paymentListZeroState')}
            </ZorviTypography>
          ) : undefined
        }
        headerElement={header}
        payments={payments}
        style={styles.content}
      />
    </AggregationPeriodContextProvider>
  )
}

export function PaymentMetrics({
  currency,
  payments,
}: {
  currency: string
  payments: readonly PaymentRecord[]
}) {
  const [{periodEnd, periodStart}] = useContext(AggregationPeriodContext)
  const {i18n, t} = useTranslation()
  const revenue = SumRevenueInPeriod(currency, payments, periodStart, periodEnd)
  return (
    <>
      <ZorviTypography
        adjustsFontSizeToFit
        numberOfLines={1}
        style={[TextStyles.h3, styles.revenue]}
        testID="revenue"
      >
        {CurrencyUtils.Format(revenue, i18n.language, currency)}
      </ZorviTypography>
      <ZorviTypography variant="body2-semibold">
        {t('adminSettings:payments').toUpperCase()}
      </ZorviTypography>
    </>
  )
}

const styles = StyleSheet.create({
  card: {alignItems: 'center', padding: StyleConstants.SPACING},
  content: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: StyleConstants.SPACING,
    paddingBottom: 100,
    width: '100%',
  },
  header: {gap: StyleConstants.SPACING, paddingBottom: 8},
  revenue: {color: NewPalette.primary.base, lineHeight: 60},
})
