import {type ReactElement, useContext, useEffect, useMemo} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectPayerName} from '@/model/members/memberNames'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {type PaymentRecord, PaymentType} from '@/model/payments/paymentRecords'
import {StripeFirebase} from '@/model/payments/StripeFirebase'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useClock} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Avatar} from '@/ui/people/Avatar'
import {useDeletedAccountName} from '@/ui/people/useDeletedAccountName'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AggregationPeriodContext} from './AggregationPeriodContext'
import {describeAge} from './describeAge'

type PaymentsListProps = {
  /** the group that was paid */
  communityId: string
  emptyListElement?: ReactElement
  headerElement?: ReactElement
  payments: readonly PaymentRecord[]
  /** False inside another scroll view. */
  scrollEnabled?: boolean
  style?: StyleProp<ViewStyle>
}

/** Payments to a group in the period of AggregationPeriodContext, newest first. */
export function PaymentsList({
  communityId,
  emptyListElement,
  headerElement,
  payments,
  scrollEnabled = true,
  style,
}: PaymentsListProps) {
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(StripeFirebase.CommunityPaymentsListener(communityId))
  }, [communityId, dispatch])
  const [{periodEnd, periodStart}] = useContext(AggregationPeriodContext)
  const rows = useMemo(() => {
    const isInPeriod = ({timestampPayment: time = 0}: PaymentRecord) =>
      time > periodStart && time < periodEnd
    return payments
      .filter(isInPeriod)
      .reverse()
      .sort(({timestampPayment: one = 0}, {timestampPayment: other = 0}) => other - one)
  }, [payments, periodEnd, periodStart])
  return (
    <FlatList
      ListEmptyComponent={emptyListElement}
      ListHeaderComponent={headerElement}
      contentContainerStyle={style}
      data={rows}
      keyExtractor={({id = '', type = ''}) => id + type}
      renderItem={({item}) => <PaymentRow communityId={communityId} payment={item} />}
      scrollEnabled={scrollEnabled}
    />
  )
}

function PaymentRow({communityId, payment}: {communityId: string; payment: PaymentRecord}) {
  const {amountInCents = 0, currency = '', id, payerUserId: userId = ''} = payment
  const logger = useLoggingService()
  const deletedName = useDeletedAccountName(userId)
  const name = useSelector((state: RootState) => selectPayerName(state, userId)) || deletedName
  const navigation = useZorviNavigation()
  const age = useClock(now => describeAge(now, payment.timestampPayment))
  const {i18n, t} = useTranslation()
  if (!id) return null

  const describe = () => {
    switch (payment.type) {
      case PaymentType.GROUP_MEMBERSHIP:
        return t('payments:viaMembership')
      case PaymentType.EVENT_PAYMENT:
        return t('payments:eventPayment', {eventName: payment.eventName ?? ''})
      case PaymentType.REFUND:
        return t('payments:refunded')
      default:
        return t('payments:viaDonation')
    }
  }
  const openProfile = () => {
    logger.logEvent(AnalyticsEvent.MEMBER_PROFILE_TAPPED, {context: 'payments'})
    navigation.goToUserProfile({contextCommunityId: communityId, userId})
  }
  const color = amountInCents > 0 ? NewPalette.primary.base : NewPalette.error.base
  return (
    <FadingPressable onPress={openProfile} role="button" style={styles.row}>
      <Avatar size={60} userId={userId} />
      <View style={styles.texts}>
        <ZorviTypography numberOfLines={1}>
          <ZorviTypography color={color} style={TextStyles.bold}>
            {CurrencyUtils.Format(Math.abs(amountInCents), i18n.language, currency)}
          </ZorviTypography>
          {describe()}
        </ZorviTypography>
        <ZorviTypography color={NewPalette.grey[500]} numberOfLines={1} variant="body2-regular">
          {`${name} •\u00a0${age}`}
        </ZorviTypography>
      </View>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  row: {...ViewStyles.Row, gap: 12, paddingVertical: 8},
  texts: {flex: 1, gap: 2},
})
