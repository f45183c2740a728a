import CircleAlert from 'lucide-react-native/icons/circle-alert'
import CirclePlus from 'lucide-react-native/icons/circle-plus'
import Pencil from 'lucide-react-native/icons/pencil'
import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {
  selectStripeUserLoaded,
  selectStripeUserPaymentMethod,
} from '@/model/payments/stripeSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {useDemo} from '@/ui/demo/DemoContext'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {createSetupIntent} from './createSetupIntent'
import {CardForm} from './paymentLibrary'
import {PaymentMethod} from './PaymentMethod'
import {useStripePaymentContext} from './StripePaymentContext'
import {useStripeSdk} from './useStripeSdk'

type AddPaymentMethodFormProps = {
  context: 'myPayments' | 'paywall'
  /** Called instead of saving the card. Resolves to whether it succeeded. */
  onDeferPaymentMethodConfirmation?: () => Promise<boolean>
  /** Shown instead of the saved card. */
  paymentMethod?: PaymentMethodRecord | null
  saveButton?: boolean
}

/** Shows the saved card, and lets the user replace it. */
export function AddPaymentMethodForm({
  context,
  onDeferPaymentMethodConfirmation,
  paymentMethod,
  saveButton = false,
}: AddPaymentMethodFormProps) {
  const savedCard = useSelector(selectStripeUserPaymentMethod)
  const card = paymentMethod ?? savedCard
  const cardId = card?.id ?? ''
  const isKnown = useSelector(selectStripeUserLoaded) || cardId !== ''
  const [isTyping, setIsTyping] = useState(cardId === '')
  const [shownId, setShownId] = useState(cardId)
  if (cardId !== shownId) {
    setShownId(cardId)
    setIsTyping(cardId === '')
  }

  const [, updatePayment] = useStripePaymentContext()
  // False while the card is loading, because true hides the paywall's buttons.
  const isAdding = isKnown && isTyping
  useEffect(() => {
    updatePayment(state => ({...state, addingNewPaymentMethod: isAdding}))
  }, [isAdding, updatePayment])

  if (!isKnown) {
    return (
      <View style={styles.loading}>
        <Spinner />
      </View>
    )
  }
  return (
    <>
      {isTyping ? (
        <NewCard
          onCancel={() => setIsTyping(false)}
          onDeferConfirmation={onDeferPaymentMethodConfirmation}
          saveButton={saveButton}
        />
      ) : (
        <SavedCard card={card} context={context} onEdit={() => setIsTyping(true)} />
      )}
      <Spacer size={8} />
    </>
  )
}

function SavedCard({
  card,
  context,
  onEdit,
}: {
  card: PaymentMethodRecord | null
  context: string
  onEdit: () => void
}) {
  const {isDemo, showFeatureDisabledAlert} = useDemo()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const edit = () => {
    if (isDemo) return showFeatureDisabledAlert()
    logger.logEvent(AnalyticsEvent.PaymentMethod_Edit, {context})
    onEdit()
  }
  return (
    <View style={styles.savedCardRow}>
      <PaymentMethod paymentMethod={card} />
      <NewZorviButton
        IconLeft={card ? Pencil : CirclePlus}
        color={NewPalette.fg}
        label={t(card ? 'shared:edit' : 'shared:add').toUpperCase()}
        mode="text"
        onPress={edit}
        size="tiny"
        testID={TestId.PaymentMethod_Edit}
      />
    </View>
  )
}

type NewCardProps = {
  onCancel: () => void
  onDeferConfirmation?: () => Promise<boolean>
  saveButton: boolean
}

function NewCard({onCancel, onDeferConfirmation, saveButton}: NewCardProps) {
  const {t} = useTranslation()
  const {save, step} = useSaveCard(onDeferConfirmation)
  return (
    <View style={styles.newCard} testID={TestId.PaymentMethod_AddForm}>
      <CardForm />
      {saveButton && (
        <View style={styles.buttons}>
          <NewZorviButton
            color={NewPalette.fg}
            disabled={step === 'saving'}
            label={t('shared:cancel')}
            mode="text"
            onPress={onCancel}
            size="medium"
            style={styles.cancel}
          />
          <NewZorviButton
            busy={step !== 'typing'}
            label={t('shared:save')}
            onPress={() => void save()}
            size="medium"
            style={styles.save}
            testID={TestId.PaymentMethod_Save}
          />
        </View>
      )}
    </View>
  )
}

const useSaveCard = (onDeferConfirmation: NewCardProps['onDeferConfirmation']) => {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const {confirmSetup} = useStripeSdk()
  const [{setupIntentClientSecret}, updatePayment] = useStripePaymentContext()
  // The form stays open until the saved card's record arrives. Its button is busy, to prevent a second save.
  const [step, setStep] = useState<'saved' | 'saving' | 'typing'>('typing')

  const confirm = async () => {
    if (onDeferConfirmation) {
      if (await onDeferConfirmation()) return true
      throw new Error('Payment method confirmation failed')
    }
    const secret =
      setupIntentClientSecret || (await createSetupIntent(logger)).setupIntentClientSecret
    // confirmSetup shows its errors itself.
    if (!(await confirmSetup(secret))) return false
    updatePayment(state => ({...state, setupIntentClientSecret: ''}))
    return true
  }

  const save = async () => {
    setStep('saving')
    logger.logEvent(AnalyticsEvent.PaymentMethod_Save)
    try {
      setStep((await confirm()) ? 'saved' : 'typing')
    } catch (error) {
      logger.logError(error, 'saving paying method')
      showSnackbar({
        Icon: CircleAlert,
        header: t('shared:genericErrorShort'),
        text: t('payments:paymentMethodError'),
        variant: 'danger',
      })
      setStep('typing')
    }
  }
  return {save, step}
}

const styles = StyleSheet.create({
  buttons: {flexDirection: 'row', gap: 8},
  // `flexGrow` instead of `flex`: each button is at least as wide as its label, so that labels don't wrap.
  cancel: {flexGrow: 1},
  savedCardRow: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 8,
    padding: 8,
  },
  loading: {height: 50, justifyContent: 'center'},
  newCard: {gap: StyleConstants.SPACING},
  save: {flexGrow: 2},
})
