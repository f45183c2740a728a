import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {formatOrdinalDay} from '@/model/payments/dayTexts'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {PaywallUiState} from '@/model/payments/PaywallUiState'
import {t} from '@/translations/translate'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AddPaymentMethodForm} from '../card/AddPaymentMethodForm'
import {useStripePaymentContext} from '../card/StripePaymentContext'
import {usePaywallState} from './PaywallContext'
import {isOneTimeCharge, PaywallAction} from './paywallDecision'

type PaywallPaymentProps = {
  action: PaywallAction
  /** 0 for today */
  billingStartsAt: number
  paymentMethod: PaymentMethodRecord | null
  selectedPlan: MembershipPlanRecord | undefined
}

/** The card that pays, and when it is charged. */
export function PaywallPayment(props: PaywallPaymentProps) {
  const [{addingNewPaymentMethod}] = useStripePaymentContext()
  const [{uiState}] = usePaywallState()
  const [hasSaveFailed, setHasSaveFailed] = useState(false)
  if (!hasSaveFailed && uiState === PaywallUiState.CHANGE_SUBSCRIPTION_PRICE_ERROR)
    setHasSaveFailed(true)
  const isUpgrade = props.action === PaywallAction.UPGRADE_SUBSCRIPTION
  // After a failed upgrade, the user is asked to check the card.
  const showsCard = !isUpgrade || hasSaveFailed || !props.paymentMethod
  return (
    <View style={styles.section}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('payments:paymentMethod')}
      </ZorviTypography>
      {isUpgrade && <ZorviTypography>{t('paywall:upgrade')}</ZorviTypography>}
      {showsCard && <AddPaymentMethodForm context="paywall" saveButton />}
      {!isUpgrade && !addingNewPaymentMethod && <FinePrint {...props} />}
    </View>
  )
}

function FinePrint({billingStartsAt, selectedPlan}: PaywallPaymentProps) {
  return (
    <ZorviTypography color={NewPalette.grey[950]} variant="caption-regular">
      {billingStartsAt ? t('paywall:billingStart', {day: formatOrdinalDay(billingStartsAt)}) : ''}
      {isOneTimeCharge(selectedPlan) ? t('paywall:billedAtOnce') : t('paywall:billedEachCycle')}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({
  section: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
