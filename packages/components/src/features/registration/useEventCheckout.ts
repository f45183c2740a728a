import {useQueryClient} from '@tanstack/react-query'
import {useEffect, useEffectEvent, useReducer, useState} from 'react'
import {useSelector} from 'react-redux'
import {
  isAuthenticationRequired,
  hasUnexpectedIntentState,
  isConnectionError,
  type PaymentError,
} from '@/features/payments/card/PaymentSdk'
import {
  type EventPriceBreakdown,
  useStripePaymentContext,
} from '@/features/payments/card/StripePaymentContext'
import {useStripeSdk} from '@/features/payments/card/useStripeSdk'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {isResponseLost} from '@/model/data/calls/lostResponses'
import {refusalKey} from '@/model/data/calls/refusals'
import {useIsInForeground} from '@/model/device/useIsInForeground'
import {AttachListenersForEvent, EventsFirebase} from '@/model/events/EventsFirebase'
import {EventRegistrationTypesQueryKey} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {LogInviteAccepted, LogInviteSuccess} from '@/model/invites/inviteEvents'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {selectStripeUser, selectStripeUserPaymentMethod} from '@/model/payments/stripeSelectors'
import {
  getRefusalTextKey,
  getPartyPrice,
  isChoiceUnavailable,
} from '@/model/registration/registrationRules'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {MINUTE} from '@/model/time/durations'
import {useTranslation} from '@/translations/useTranslation'
import {useIfStillOpen} from '@/ui/overlays/layers/sendingOverlay'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {
  checkoutReducer,
  EventPaymentMenuUiState,
  initialCheckout,
  isPayable,
  isInProgress,
  isPaying,
} from './checkoutStates'
import {useRegistrationFlow} from './RegistrationFlowContext'

const {ADD_CARD_PRESSED, CHECK_PENDING} = EventPaymentMenuUiState

/** The back end reserves places for ten minutes. The price is reloaded after half of that. */
const maxPriceAge = 5 * MINUTE

type IntentResponse = {
  eventPrice?: EventPriceBreakdown
  intentId?: string
  paymentIntentClientSecret?: string
  /** the price of an existing registration, possibly from another device */
  registeredPrice?: EventPriceBreakdown
  setupIntentClientSecret?: string
}

/** Prepares the payment sheet, which needs the Stripe customer and an ephemeral key. */
const usePaymentSheet = (choose: (card: PaymentMethodRecord) => void, hasCard: boolean) => {
  const logger = useLoggingService()
  const [{customerEphemeralKeySecret, price}, updatePayment] = useStripePaymentContext()
  const customerId = useSelector(selectStripeUser)?.customerId
  const {event} = useRegistrationFlow().state
  const {confirmPaymentMethod, initPaymentFlow} = useStripeSdk()
  const [sheet, setSheet] = useState<'failed' | 'preparing' | 'ready' | 'used'>('preparing')
  const {communityId = '', eventId = ''} = event

  const fail = (error: unknown, message: string) => {
    logger.logError(error, message, {communityId, eventId})
    setSheet('failed')
  }
  const fetchKey = useEffectEvent(() => {
    FirebaseFunctionsCallable<{customerEphemeralKeySecret?: string} | null>({
      logger,
      name: 'api-create',
      payload: {communityId, type: 'stripeCustomerEphemeralKey'},
    }).then(
      ({data}) => {
        const key = data?.customerEphemeralKeySecret ?? ''
        updatePayment(state => ({...state, customerEphemeralKeySecret: key}))
      },
      (error: unknown) => fail(error, 'failed to fetch the ephemeral key'),
    )
  })
  // On iOS, a sheet can't be opened again after a card was chosen in it. If the card is declined, choosing
  // another one requires a new sheet.
  const isPreparing = sheet === 'preparing' || (sheet === 'used' && !hasCard)
  useEffect(() => {
    if (isPreparing) fetchKey()
  }, [isPreparing])

  const prepare = useEffectEvent(() => {
    initPaymentFlow({
      amount: price.priceInCents,
      currencyCode: price.currency,
      handlePaymentMethod: async ({paymentMethod}) => choose(paymentMethod),
    }).then(
      () => setSheet('ready'),
      (error: unknown) => fail(error, 'failed to init payment sheet'),
    )
  })
  const canPrepare = isPreparing && Boolean(customerEphemeralKeySecret && customerId)
  useEffect(() => {
    if (canPrepare) prepare()
  }, [canPrepare])

  return {
    chooseCard: async () => {
      if (await confirmPaymentMethod()) setSheet('used')
    },
    hasFailed: sheet === 'failed',
    isReady: sheet === 'ready',
    retry: () => setSheet('preparing'),
  }
}

/** Runs a purchase, from choosing a card to saving the registration. */
export const useEventCheckout = ({onSuccess}: {onSuccess: () => void}) => {
  const logger = useLoggingService()
  const dispatchSnackbar = useSnackbarDispatch()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const {closeWithError, markSaved, setIsPaying, state, updateRsvp} = useRegistrationFlow()
  const [payment, updatePayment] = useStripePaymentContext()
  const savedCard = useSelector(selectStripeUserPaymentMethod)
  const {confirmPayment, confirmSetup} = useStripeSdk()
  const [checkout, dispatchCheckout] = useReducer(checkoutReducer, initialCheckout)
  const {quote, card, uiState} = checkout
  const {ofGuests: guestsPrice, own: ownPrice} = getPartyPrice(state)
  const listPrice = ownPrice + guestsPrice

  const {event, invite, pendingGuests, pendingNewRegistrationTypeId: registrationTypeId} = state
  const {absorbFees, billingCutoffHours, communityId = '', currency, eventId = ''} = event
  // If a host changes any of these, the price is reloaded, so that the user pays what the page shows.
  const terms = [listPrice, currency, absorbFees, billingCutoffHours, event.timestamp].join()
  const eventIds = {communityId, eventId}
  const registration = {
    eventId,
    guests: pendingGuests,
    inviteId: invite?.inviteId ?? '',
    registrationTypeId,
  }
  const logStart = useEffectEvent(() =>
    logger.logEvent(AnalyticsEvent.EVENT_PAYMENT_START, eventIds),
  )
  useEffect(() => logStart(), [])

  const fail = (error: unknown, message: string) => {
    // The registration was rejected, so another card wouldn't help.
    if (getRefusalTextKey(error)) return closeWithError(error)
    logger.logError(error, message, eventIds)
    dispatchCheckout({type: 'failed'})
  }

  const succeed = () => {
    markSaved()
    dispatchSnackbar({type: 'clear'})
    // The user may only now have access to the list of attendees and the waitlist.
    void dispatch(AttachListenersForEvent(eventId))
    if (invite) LogInviteSuccess(logger, invite)
    logger.logEvent(AnalyticsEvent.EVENT_PAYMENT_SUCCESS, eventIds)
    onSuccess()
  }

  const choose = (chosen: PaymentMethodRecord) => {
    if (!chosen.id) return
    // Removes the previous card's error.
    dispatchSnackbar({type: 'clear'})
    dispatchCheckout({card: chosen, type: 'cardChosen'})
  }

  /** Reserves places for the user and their guests, and loads the price. */
  const loadPrice = useEffectEvent(async (isCurrent: () => boolean) => {
    const {card: details, id = ''} = card ?? {}
    const noSecrets = {paymentIntentClientSecret: '', setupIntentClientSecret: ''}
    updatePayment(previous => ({...previous, ...noSecrets, paymentMethodId: ''}))
    try {
      const {data} = await FirebaseFunctionsCallable<IntentResponse | null>({
        logger,
        name: 'stripe-createEventPaymentIntent',
        payload: {
          ...registration,
          paymentMethodCountry: details?.country ?? '',
          paymentMethodId: id,
        },
      })
      if (!isCurrent()) return
      const {intentId = '', registeredPrice} = data ?? {}
      const isRegistered =
        registeredPrice !== undefined && registeredPrice.priceInCents !== payment.price.priceInCents
      updatePayment(previous => ({
        ...previous,
        paymentIntentClientSecret: data?.paymentIntentClientSecret ?? '',
        paymentMethodId: id,
        price: registeredPrice ?? data?.eventPrice ?? previous.price,
        setupIntentClientSecret: data?.setupIntentClientSecret ?? '',
      }))
      // The last places may have been taken since the flow was opened.
      void queryClient.invalidateQueries({queryKey: EventRegistrationTypesQueryKey(eventId)})
      if (data?.eventPrice?.priceInCents === 0 && !isRegistered) {
        // An earlier purchase succeeded after all, or a host has made the event free.
        await updateRsvp(state)
        if (isCurrent()) succeed()
      } else {
        dispatchCheckout({
          quote: {at: Date.now(), intentId, terms},
          isRegistered,
          type: 'priceLoaded',
        })
      }
    } catch (error) {
      if (isCurrent()) fail(error, 'failed to create the event payment')
    }
  })
  useEffect(() => {
    if (uiState !== ADD_CARD_PRESSED) return undefined
    let isCurrent = true
    void loadPrice(() => isCurrent)
    return () => {
      isCurrent = false
    }
  }, [card, uiState])

  const isIdle = !isInProgress(checkout)
  const isUnavailable = isIdle && isChoiceUnavailable(state)
  const closeUnavailable = useEffectEvent(() => closeWithError(new Error('registration-closed')))
  useEffect(() => {
    if (isUnavailable) closeUnavailable()
  }, [isUnavailable])

  // If a host makes the event free meanwhile, the user confirms the registration without a card.
  const isFree = isIdle && listPrice === 0
  const continueIfOpen = useIfStillOpen(onSuccess)
  const register = () => updateRsvp(state).then(continueIfOpen, closeWithError)

  const canPay = isPayable(checkout) && !isFree
  // Loading the price reserves the places again, which a forgotten browser tab would do for days.
  const isInForeground = useIsInForeground()
  useEffect(() => {
    if (!canPay || !quote || !isInForeground) return undefined
    const delay = quote.terms === terms ? quote.at + maxPriceAge - Date.now() : 0
    const timer = setTimeout(() => dispatchCheckout({type: 'priceOutdated'}), delay)
    return () => clearTimeout(timer)
  }, [quote, canPay, isInForeground, terms])

  const showNewPrice = () => {
    showSnackbar({position: 'top', text: t('payments:totalOutdated'), variant: 'danger'})
    dispatchCheckout({type: 'priceRejected'})
  }

  /** Resolves to whether the card is confirmed. A saved card needs that only if its bank requires it. */
  const confirmCard = async (isAuthenticationRequested = false) => {
    const errors: PaymentError[] = []
    const onDeclined = (error: PaymentError) => void errors.push(error)
    try {
      const isConfirmed = payment.paymentIntentClientSecret
        ? await confirmPayment(onDeclined)
        : (savedCard?.id === payment.paymentMethodId && !isAuthenticationRequested) ||
          (await confirmSetup(undefined, onDeclined))
      if (isConfirmed) return true
    } catch (error) {
      logger.logError(error, 'event payment declined', eventIds)
    }
    const [cardError] = errors
    // useStripeSdk has already shown the reason.
    if (cardError && hasUnexpectedIntentState(cardError)) showNewPrice()
    else if (cardError)
      dispatchCheckout({type: isConnectionError(cardError) ? 'connectionFailed' : 'cardDeclined'})
    else {
      logger.logEvent(AnalyticsEvent.EventPayment_Cancel, eventIds)
      dispatchCheckout({type: 'canceled'})
    }
    return false
  }

  /** Saves the registration. A confirmed card alone doesn't register the user. */
  const saveRegistration = async () => {
    await EventsFirebase.SaveEventPayment({...registration, intentId: quote?.intentId})
    return true
  }

  const purchase = useEffectEvent(async () => {
    dispatchSnackbar({type: 'clear'})
    setIsPaying(true)
    logger.logEvent(AnalyticsEvent.EVENT_PAYMENT_SUBMIT, eventIds)
    if (invite) LogInviteAccepted(logger, invite)
    let isDone = false
    try {
      if (uiState === CHECK_PENDING || (await confirmCard())) {
        isDone = await saveRegistration().catch(async (error: unknown) => {
          if (!isAuthenticationRequired(error)) throw error
          return (await confirmCard(true)) && saveRegistration()
        })
      }
    } catch (error) {
      if (isResponseLost(error)) {
        logger.logError(error, 'error saving event payment', eventIds)
        dispatchCheckout({type: 'responseLost'})
      } else if (refusalKey(error) === 'payments:totalOutdated') showNewPrice()
      else fail(error, 'error saving event payment')
    }
    setIsPaying(false)
    if (isDone) succeed()
  })
  const isRunning = isPaying(checkout)
  useEffect(() => {
    if (isRunning) void purchase()
  }, [isRunning])

  return {
    ...usePaymentSheet(choose, card !== null),
    card,
    choose,
    hasSecret: Boolean(payment.paymentIntentClientSecret || payment.setupIntentClientSecret),
    isFree,
    price: payment.price,
    purchase: () => dispatchCheckout({type: 'purchasePressed'}),
    register,
    succeed,
    uiState,
  }
}
