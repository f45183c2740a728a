import CircleAlert from 'lucide-react-native/icons/circle-alert'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import CircleX from 'lucide-react-native/icons/circle-x'
import {useEffect, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {StripeFirebase} from '@/model/payments/StripeFirebase'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const DisputeUiState = {
  DISPUTE_ERROR: 3,
  DISPUTE_SUBMITTED: 2,
  DISPUTE_SUCCESS: 4,
  IDLE: 0,
  MODAL_VISIBLE: 1,
} as const

/** Lets the user dispute a payment. */
export function DisputePaymentButton({paymentId, testID}: {paymentId: string; testID?: string}) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [uiState, setUiState] = useState<number>(DisputeUiState.IDLE)
  const [rationale, setRationale] = useState('')
  const isAsking = uiState === DisputeUiState.MODAL_VISIBLE
  const hasFailed = uiState === DisputeUiState.DISPUTE_ERROR

  useEffect(() => {
    if (isAsking) void WarmUpFunction('stripe-saveDisputedPayment', logger)
  }, [isAsking, logger])

  const cancel = () => {
    setUiState(DisputeUiState.IDLE)
    logger.logEvent(AnalyticsEvent.INCOMPLETE_PAYMENT_DISPUTE_CANCEL)
    Keyboard.dismiss()
    setRationale('')
  }
  const submit = async () => {
    setUiState(DisputeUiState.DISPUTE_SUBMITTED)
    logger.logEvent(AnalyticsEvent.INCOMPLETE_PAYMENT_DISPUTE_SUBMIT, {paymentId})
    Keyboard.dismiss()
    try {
      await StripeFirebase.SaveDisputedPayment({paymentId, rationale})
      setRationale('')
      setUiState(DisputeUiState.DISPUTE_SUCCESS)
    } catch (error) {
      logger.logError(error, 'failed to dispute payment', {paymentId})
      setUiState(DisputeUiState.DISPUTE_ERROR)
    }
  }
  return (
    <>
      <LeaveGuard
        hasSaveFailed={hasFailed}
        hasUnsavedChanges={rationale !== ''}
        isSaving={uiState === DisputeUiState.DISPUTE_SUBMITTED}
      />
      <NewZorviButton
        IconLeft={CircleX}
        busy={uiState !== DisputeUiState.IDLE}
        color={NewPalette.grey[500]}
        label={t('payments:dispute')}
        mode="outlined"
        onPress={() => {
          setUiState(DisputeUiState.MODAL_VISIBLE)
          logger.logEvent(AnalyticsEvent.INCOMPLETE_PAYMENT_DISPUTE_START, {paymentId})
        }}
        size="medium"
        testID={testID}
      />
      <ZorviModal
        accessibilityLabel={t('payments:disputePayment')}
        dismissable={false}
        onDismiss={cancel}
        repositionForKeyboard
        style={styles.modal}
        visible={isAsking}
      >
        <View style={styles.question}>
          <ZorviTypography role="heading" variant="title2-semibold">
            {t('payments:disputePayment')}
          </ZorviTypography>
          <ZorviTypography>{t('payments:disputePaymentMessage')}</ZorviTypography>
          <NewZorviTextInput
            accessibilityLabel={t('payments:disputePaymentMessage')}
            multiline
            numberOfLines={4}
            onChangeText={setRationale}
            style={styles.rationale}
            value={rationale}
          />
          <View style={styles.buttons}>
            <NewZorviButton
              color={NewPalette.grey[500]}
              label={t('shared:cancel')}
              mode="text"
              onPress={cancel}
            />
            <NewZorviButton
              color={NewPalette.error.base}
              label={t('payments:submitDispute')}
              onPress={() => void submit()}
            />
          </View>
        </View>
      </ZorviModal>
      <FullScreenToast
        Icon={hasFailed ? CircleAlert : CircleCheck}
        autoDismiss={false}
        onDismiss={() => setUiState(DisputeUiState.IDLE)}
        subtext={hasFailed ? t('shared:contactToSupport') : undefined}
        text={t(hasFailed ? 'shared:genericErrorShort' : 'payments:disputeSubmitSuccess')}
        visible={hasFailed || uiState === DisputeUiState.DISPUTE_SUCCESS}
      />
    </>
  )
}

const styles = StyleSheet.create({
  buttons: {flexDirection: 'row', flexWrap: 'wrap', gap: 8, justifyContent: 'flex-end'},
  modal: {width: '90%'},
  rationale: {minHeight: 80},
  question: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
