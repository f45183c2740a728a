import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {useContext, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {describeMinimumPrice} from '@/features/eventEditor/eventForm'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {PriceInput} from '@/features/payments/money/PriceInput'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {
  type EventAttendanceRecord,
  type EventPaymentRecord,
  EventPaymentStatus,
} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {agreedPrice, EventGuestPrice, EventPrice} from '@/model/events/rules/eventPrices'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {readCents} from '@/model/payments/money/priceText'
import {selectStripeEventPayments} from '@/model/payments/stripeSelectors'
import {t} from '@/translations/translate'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ErrorMessage} from '@/ui/inputs/ErrorMessage'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {useIfStillOpen, useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type EditableEventPriceProps = {
  rsvp: EventAttendanceRecord | undefined
  /** Omitted for the attendee's own price. */
  guestId?: string
  userId: string
}

const noPayment: EventPaymentRecord = {}

const describeFailure = () => [
  t('eventAttendances:attendeePaymentFailed'),
  t('eventAttendances:attendeePaymentFailedBody'),
]

/** The price to show. Prices set by a host or already paid don't get the role's discount. */
const findShownPrice = (
  payment: EventPaymentRecord,
  fullPrices: {guest: number; own: number},
  guestId?: string,
) => {
  if (guestId)
    return agreedPrice(payment, payment.guestPrices?.[guestId]?.priceInCents, fullPrices.guest)
  const own = agreedPrice(payment, payment.priceInCents, fullPrices.own)
  const isFixed = payment.priceWasAdjusted || payment.status === EventPaymentStatus.PAID
  return isFixed ? own : Math.round(own * (1 - (payment.discountPercent ?? 0)))
}

/** Shows editors what an attendee or guest pays. They can change the price until it is paid. */
export function EditableEventPrice({rsvp, guestId, userId}: EditableEventPriceProps) {
  const [{event, eventId}] = useContext(ActiveEventContext)
  const payment = useSelector(selectStripeEventPayments)[eventId]?.[userId] ?? noPayment
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [isEditing, edit, close] = useZorviDialogState()
  const type = {event, registrationTypeId: rsvp?.registrationTypeId}
  const fullPrices = {guest: EventGuestPrice(type), own: EventPrice(type)}
  if (!fullPrices.own && !(guestId && fullPrices.guest)) return null

  const currency = payment.currency || event?.currency || 'usd'
  const formatPrice = (amount: number) =>
    CurrencyUtils.Format(amount, TranslationEngine.language, currency)
  const price = findShownPrice(payment, fullPrices, guestId)
  const hasFailed = payment.status === EventPaymentStatus.ERROR
  const isPaid = payment.status === EventPaymentStatus.PAID
  const color = hasFailed
    ? NewPalette.error.base
    : isPaid
      ? NewPalette.grey[500]
      : NewPalette.secondary.base
  const text = isPaid
    ? t('eventAttendances:pricePaid', {price: formatPrice(price)})
    : formatPrice(price)
  const description = t(hasFailed ? 'eventAttendances:attendeePaymentFailed' : 'events:customPrice')
  return (
    <>
      <FadingPressable
        accessibilityLabel={isPaid ? text : `${description}: ${text}`}
        disabled={isPaid}
        hitSlop={10}
        onPress={() => (hasFailed ? setAlert(describeFailure()) : edit())}
        role="button"
        style={styles.price}
      >
        {hasFailed && <CircleAlert color={color} size={20} />}
        <ZorviTypography color={color} variant="body2-medium">
          {text}
        </ZorviTypography>
        {!guestId && !isPaid && !hasFailed && price < fullPrices.own && (
          <ZorviTypography
            color={NewPalette.grey[500]}
            style={styles.former}
            variant="body2-regular"
          >
            {formatPrice(fullPrices.own)}
          </ZorviTypography>
        )}
      </FadingPressable>
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
      <PriceOverrideModal
        currency={currency}
        guestId={guestId}
        onDismiss={close}
        priceInCents={price}
        userId={userId}
        visible={isEditing}
      />
    </>
  )
}

type PriceOverrideModalProps = {
  currency: string
  guestId?: string
  onDismiss: () => void
  priceInCents: number
  userId: string
  visible: boolean
}

function PriceOverrideModal({onDismiss, visible, ...price}: PriceOverrideModalProps) {
  const {t} = useTranslation()
  return (
    <NewZorviDialog
      actions={null}
      body={t('events:customPriceBody')}
      onDismiss={onDismiss}
      title={t('events:customPrice')}
      visible={visible}
    >
      {visible && <PriceForm {...price} onDone={onDismiss} />}
    </NewZorviDialog>
  )
}

type PriceFormProps = Omit<PriceOverrideModalProps, 'onDismiss' | 'visible'> & {onDone: () => void}

function PriceForm({currency, guestId, onDone, priceInCents, userId}: PriceFormProps) {
  const logger = useLoggingService()
  const [{event, eventId}] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  /** Undefined until the user types. */
  const [text, setText] = useState<string>()
  const [error, setError] = useState('')
  const [isBusy, setIsBusy] = useState(false)
  useMarkSending(isBusy)
  const closeIfOpen = useIfStillOpen(onDone)
  useEffect(() => void WarmUpFunction('events-updatePriceForAttendee', logger), [logger])
  const cents = text === undefined ? priceInCents : readCents(text, currency)

  const save = async () => {
    if (text !== undefined && !/\d/.test(text.normalize('NFKC'))) {
      setError(t('events:enterPrice'))
      return
    }
    if (cents === priceInCents) return closeIfOpen()
    setIsBusy(true)
    setError('')
    try {
      await EventsFirebase.UpdatePriceForAttendee({
        eventId,
        guestId,
        priceInCentsOverride: cents,
        userId,
      })
      closeIfOpen()
    } catch (failed) {
      logger.logError(failed, 'error adjusting price with params', {eventId, guestId, userId})
      const isTooLow = cents > 0 && cents < CurrencyUtils.MinimumChargeInCents(currency)
      setError(
        isTooLow ? describeMinimumPrice(currency) : t(refusalKey(failed) ?? 'shared:genericError'),
      )
    }
    setIsBusy(false)
  }
  return (
    <View style={styles.form}>
      <MemberListItemCompact
        action={
          <View style={styles.field}>
            <PriceInput
              communityId={event?.communityId}
              context="attendee"
              currency={currency}
              onChange={setText}
              showFeeBreakdown={false}
              testID="EventPrice_Input"
              value={CurrencyUtils.ConvertToBasicUnit(cents, currency)}
            />
          </View>
        }
        userId={userId}
      />
      {error !== '' && <ErrorMessage text={error} />}
      <View style={styles.buttons}>
        <NewZorviButton
          color={NewPalette.grey[500]}
          disabled={isBusy}
          label={t('shared:cancel')}
          mode="text"
          onPress={onDone}
          size="medium"
        />
        <NewZorviButton
          busy={isBusy}
          label={t('shared:save')}
          onPress={() => void save()}
          size="medium"
        />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  buttons: {flexDirection: 'row', gap: 8, justifyContent: 'flex-end'},
  field: {width: 120},
  form: {gap: 12, marginTop: StyleConstants.SPACING},
  former: {textDecorationLine: 'line-through'},
  price: {alignItems: 'center', flexDirection: 'row', gap: 4},
})
