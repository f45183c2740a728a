import {useContext} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {PaymentMethod} from '@/features/payments/card/PaymentMethod'
import type {EventPriceBreakdown} from '@/features/payments/card/StripePaymentContext'
import {useHasJustChanged} from '@/features/payments/useHasJustChanged'
import {HumanReadableDateAndTime} from '@/model/events/rules/eventTexts'
import {BillingDate} from '@/model/events/rules/eventTimes'
import {useClock, useDeviceTimezone} from '@/model/time/useClock'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {
  getPartyPrice,
  getPendingType,
  getWaitlistInfo,
  listGuests,
} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StepIntro} from '@/ui/flow/StepIntro'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EventPaymentMenuUiState} from './checkoutStates'
import {PlaceLossWarning} from './PlaceLossWarning'
import {PlatformPayButton} from './PlatformPayButton'
import {useRegistrationFlow} from './RegistrationFlowContext'
import {RegistrationNavContainer} from './RegistrationNavContainer'
import {useEventCheckout} from './useEventCheckout'

type EventPaymentMenuProps = {onBack: () => void; onSuccess: () => void; screenName: string}

/** The checkout: the event, its price, the card and when it is charged. */
export function EventPaymentMenu({onBack, onSuccess, screenName}: EventPaymentMenuProps) {
  const {t} = useTranslation()
  const checkout = useEventCheckout({onSuccess})
  const {isFree, price, uiState} = checkout
  const card = isFree ? null : checkout.card
  const isPriceLoading = uiState === EventPaymentMenuUiState.ADD_CARD_PRESSED
  // The user may have paid with another card, on another device.
  const isCardCharged = uiState !== EventPaymentMenuUiState.REGISTERED
  const hasPriceLines = card !== null && !isPriceLoading
  return (
    <RegistrationNavContainer
      bottomElement={<CheckoutButtons checkout={checkout} onBack={onBack} />}
      buttonLabel={null}
      screen={screenName}
    >
      <StepIntro title={t('payments:checkout')} />
      <ZorviTypography variant="body1-semibold">{t('payments:paymentSummary')}</ZorviTypography>
      <Summary hasGuestsPrice={!hasPriceLines} />
      {card && (
        <>
          {isCardCharged && (
            <>
              <ZorviTypography variant="body1-semibold">
                {t('payments:paymentMethod')}
              </ZorviTypography>
              <PaymentMethod paymentMethod={card} />
              <Divider />
            </>
          )}
          {hasPriceLines && <PriceLines price={price} />}
        </>
      )}
    </RegistrationNavContainer>
  )
}

export const Divider = () => <View style={styles.divider} />

const usePriceFormat = (currency: string) => {
  const {i18n} = useTranslation()
  return (amount: number) => CurrencyUtils.Format(amount, i18n.language, currency)
}

/** The event's price is the user's own. Guests are listed separately until the price lines are shown. */
function Summary({hasGuestsPrice}: {hasGuestsPrice: boolean}) {
  const {t} = useTranslation()
  const {state} = useRegistrationFlow()
  const {event} = state
  const {ofGuests, own} = getPartyPrice(state)
  const guestCount = listGuests(state.pendingGuests).length
  const viewerZone = useDeviceTimezone()
  const formatPrice = usePriceFormat(getPendingType(state)?.currency || event.currency || 'usd')
  return (
    <View style={styles.summary}>
      <View style={styles.line}>
        <ZorviTypography numberOfLines={1} style={styles.name}>
          {event.name}
        </ZorviTypography>
        <View style={styles.rule} />
        <ZorviTypography style={styles.amount} testID={TestId.Event_PaymentSummary_Price}>
          {formatPrice(own)}
        </ZorviTypography>
      </View>
      <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
        {HumanReadableDateAndTime(event.timestamp ?? 0, viewerZone, event.timezone)}
      </ZorviTypography>
      {hasGuestsPrice && ofGuests > 0 && (
        <View style={styles.price}>
          <ZorviTypography style={styles.name}>
            {t('payments:times', {name: t('events:guests'), number: guestCount})}
          </ZorviTypography>
          <ZorviTypography style={styles.amount}>{formatPrice(ofGuests)}</ZorviTypography>
        </View>
      )}
    </View>
  )
}

/** In lower windows, the end of the list is outside its visible part. */
const minHeightForTotal = 800

/** Shows the total above the buttons if it would be outside the visible part of the list. */
const useHasTotalInBar = () => {
  const {fontScale, height} = useWindowDimensions()
  const {bottom, top} = useSafeAreaInsets()
  return fontScale > 1.2 || height - top - bottom < minHeightForTotal
}

function Total({price}: {price: EventPriceBreakdown}) {
  const {t} = useTranslation()
  const formatPrice = usePriceFormat(price.currency)
  return (
    <View style={styles.price} testID={TestId.Event_PriceTotal}>
      <ZorviTypography color={NewPalette.secondary.base} variant="body1-semibold">
        {t('payments:total')}
      </ZorviTypography>
      <ZorviTypography color={NewPalette.secondary.base} variant="body1-semibold">
        {formatPrice(price.priceInCents)}
      </ZorviTypography>
    </View>
  )
}

function PriceLines({price}: {price: EventPriceBreakdown}) {
  const {t} = useTranslation()
  const {state} = useRegistrationFlow()
  const formatPrice = usePriceFormat(price.currency)
  const hasTotalInBar = useHasTotalInBar()
  const {applicationFeeInCents: fee, guestsPriceInCents: guestsPrice} = price
  const name = getPendingType(state)?.name || t('payments:ticket')
  // The price includes guests that were added on another device.
  const stored = state.attendance?.[state.userId]?.guests
  const guestCount = listGuests({...stored, ...state.pendingGuests}).length
  const lines = [
    {
      amount: price.basePriceInCents,
      label: t('payments:times', {name, number: 1}),
      testID: TestId.Event_PriceBase,
    },
    {
      amount: guestsPrice,
      label: t('payments:times', {name: t('events:guests'), number: guestCount}),
      testID: TestId.Event_PriceFees,
    },
    {amount: fee, label: t('payments:serviceFees'), testID: TestId.Event_PriceFees},
    // The user's own ticket is listed even if it is free.
  ].filter(({amount, testID}) => amount > 0 || testID === TestId.Event_PriceBase)
  return (
    <>
      {fee + guestsPrice > 0 && (
        <>
          {lines.map(({amount, label, testID}) => (
            <View key={label} style={styles.price} testID={testID}>
              <ZorviTypography style={styles.name}>{label}</ZorviTypography>
              <ZorviTypography style={styles.amount}>{formatPrice(amount)}</ZorviTypography>
            </View>
          ))}
          <Divider />
        </>
      )}
      {!hasTotalInBar && <Total price={price} />}
    </>
  )
}

const useChargeCondition = () => {
  const {t} = useTranslation()
  const {state} = useRegistrationFlow()
  const {communityProfile} = useContext(CommunityContext)
  const {event} = state
  const billedAt = BillingDate(event, communityProfile).getTime()
  const isBilledNow = useClock(now => billedAt < now)
  const viewerZone = useDeviceTimezone()
  if (getWaitlistInfo(state)?.waits) return t('payments:waitlistChargeCondition')
  if (isBilledNow) return t('payments:eventChargeImmediately')
  return t('payments:eventChargeCondition', {
    date: HumanReadableDateAndTime(billedAt, viewerZone, event.timezone),
  })
}

const notes = {
  [EventPaymentMenuUiState.CANCELED]: 'payments:paymentCanceled',
  [EventPaymentMenuUiState.ERROR]: 'payments:paymentImcompleted',
  [EventPaymentMenuUiState.UNCLEAR]: 'payments:paymentUnclear',
} as const

type CheckoutButtonsProps = {checkout: ReturnType<typeof useEventCheckout>; onBack: () => void}

function CheckoutButtons(props: CheckoutButtonsProps) {
  const {isFree, register} = props.checkout
  const {isSaving, state} = useRegistrationFlow()
  const {t} = useTranslation()
  if (!isFree) return <PaymentButtons {...props} />
  return (
    <>
      <PlaceLossWarning />
      <NewZorviButton
        busy={isSaving}
        label={t(getWaitlistInfo(state)?.waits ? 'shared:joinWaitlist' : 'events:rsvpRegister')}
        onPress={() => void register()}
        size="large"
        testID={TestId.Event_Purchase}
        width="100%"
      />
    </>
  )
}

function PaymentButtons({checkout, onBack}: CheckoutButtonsProps) {
  const {card, choose, chooseCard, hasFailed, hasSecret, isReady, price} = checkout
  const {purchase, retry, succeed, uiState} = checkout
  const {t} = useTranslation()
  const {state} = useRegistrationFlow()
  const condition = useChargeCondition()
  const hasTotalInBar = useHasTotalInBar()
  const isChecking = uiState === EventPaymentMenuUiState.CHECK_PENDING
  const isPending = isChecking || uiState === EventPaymentMenuUiState.PURCHASE_PENDING
  const isUnclear = isChecking || uiState === EventPaymentMenuUiState.UNCLEAR
  const isPriceLoading = uiState === EventPaymentMenuUiState.ADD_CARD_PRESSED
  const haveTermsJustChanged = useHasJustChanged(
    card && !isPriceLoading ? JSON.stringify([price, condition]) : '',
  )
  const note = uiState in notes ? notes[uiState as keyof typeof notes] : undefined
  const isLoading = isPriceLoading || !hasSecret
  const purchaseLabel = getWaitlistInfo(state)?.waits ? 'shared:joinWaitlist' : 'payments:purchase'
  const label = isLoading ? 'shared:loading' : isUnclear ? 'payments:paymentCheck' : purchaseLabel
  if (hasFailed) return <RetryNote onRetry={retry} />
  if (uiState === EventPaymentMenuUiState.REGISTERED) {
    return (
      <>
        <ZorviTypography align="center" role="status">
          {t('events:rsvpYouAreGoing')}
        </ZorviTypography>
        <NewZorviButton
          key="continue"
          label={t('shared:continue')}
          onPress={succeed}
          size="large"
          width="100%"
        />
      </>
    )
  }
  return (
    <>
      {hasTotalInBar && card && !isPriceLoading && <Total price={price} />}
      {!isUnclear && (
        <>
          <PlaceLossWarning />
          <ZorviTypography
            color={NewPalette.grey[500]}
            // In a larger font, the bar would cover the prices above it.
            maxFontSizeMultiplier={1.4}
            variant="body2-regular"
          >
            {condition}
          </ZorviTypography>
        </>
      )}
      {note && (
        <ZorviTypography align="center" color={NewPalette.error.base} role="alert">
          {t(note)}
        </ZorviTypography>
      )}
      {card ? (
        <>
          <NewZorviButton
            busy={isPending}
            disabled={isLoading || haveTermsJustChanged}
            // Separate from the "Next" button, whose press would briefly block this one.
            key="purchase"
            label={t(label)}
            onPress={purchase}
            size="large"
            testID={TestId.Event_Purchase}
            width="100%"
          />
          <NewZorviButton
            disabled={isPending || isPriceLoading || isUnclear}
            label={t('shared:cancel')}
            mode="outlined"
            onPress={onBack}
            size="large"
            testID="event-payment-menu-close"
            width="100%"
          />
        </>
      ) : (
        <>
          <NewZorviButton
            busy={!isReady}
            label={t('shared:next')}
            onPress={() => void chooseCard()}
            size="large"
            testID={TestId.Event_AddCard}
            width="100%"
          />
          {isReady && (
            <PlatformPayButton
              amount={price.priceInCents}
              currency={price.currency}
              handlePaymentMethod={async ({paymentMethod}) => choose(paymentMethod)}
            />
          )}
        </>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  amount: {flexShrink: 0},
  divider: {backgroundColor: NewPalette.grey[200], height: 1},
  line: {alignItems: 'center', flexDirection: 'row', gap: 12},
  name: {flexShrink: 1},
  price: {flexDirection: 'row', gap: 12, justifyContent: 'space-between'},
  rule: {backgroundColor: NewPalette.grey[200], flex: 1, height: 1, minWidth: 20},
  summary: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 4,
    padding: StyleConstants.SPACING,
  },
})
