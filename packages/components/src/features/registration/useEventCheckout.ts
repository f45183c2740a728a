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
} from './checkoutStates'
import {useRegistrationFlow} from './RegistrationFlowContext'

const {ADD_CARD_PRESSED, CHECK_PENDING, PURCHASE_PENDING} = EventPaymentMenuUiState

/** Places are kept for ten minutes: a price that is half as old is asked for again. */
const freshness = 5 * MINUTE

type IntentAnswer = {
  eventPrice?: EventPriceBreakdown
  intentId?: string
  paymentIntentClientSecret?: string
  /** what was agreed already, maybe on another phone */
  registeredPrice?: EventPriceBreakdown
  setupIntentClientSecret?: string
}

/** Opens the sheet's door: it needs both the customer and a key to their cards. */
const useSheet = (choose: (card: PaymentMethodRecord) => void) => {
  const logger = useLoggingService()
  const [{customerEphemeralKeySecret, price}, updatePayment] = useStripePaymentContext()
  const customerId = useSelector(selectStripeUser)?.customerId
  const {event} = useRegistrationFlow().state
  const {initPaymentFlow} = useStripeSdk()
  const [sheet, setSheet] = useState<'failed' | 'preparing' | 'ready'>('preparing')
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
      (error: unknown) => fail(error, 'fetching the customer’s key'),
    )
  })
  const isPreparing = sheet === 'preparing'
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
    hasFailed: sheet === 'failed',
    isReady: sheet === 'ready',
    retry: () => setSheet('preparing'),
  }
}

/** One purchase, from the choice of a card to the place in the event. */
export const useEventCheckout = ({onSuccess}: {onSuccess: () => void}) => {
  const logger = useLoggingService()
  const dispatchSnackbar = useSnackbarDispatch()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const {giveUp, setIsPaying, state, updateRsvp} = useRegistrationFlow()
  const [payment, updatePayment] = useStripePaymentContext()
  const savedCard = useSelector(selectStripeUserPaymentMethod)
  const {confirmPayment, confirmPaymentMethod, confirmSetup} = useStripeSdk()
  const [checkout, tell] = useReducer(checkoutReducer, initialCheckout)
  const {asked, card, uiState} = checkout
  const {ofGuests, own} = getPartyPrice(state)
  const listPrice = own + ofGuests

  const {event, invite, pendingGuests, pendingNewRegistrationTypeId: registrationTypeId} = state
  const {absorbFees, billingCutoffHours, communityId = '', currency, eventId = ''} = event
  // A host may change them meanwhile: what is charged, and when, is what stands on the page.
  const terms = [listPrice, currency, absorbFees, billingCutoffHours, event.timestamp].join()
  const place = {communityId, eventId}
  const party = {
    eventId,
    guests: pendingGuests,
    inviteId: invite?.inviteId ?? '',
    registrationTypeId,
  }
  const logStart = useEffectEvent(() => logger.logEvent(AnalyticsEvent.EVENT_PAYMENT_START, place))
  useEffect(() => logStart(), [])

  const fail = (error: unknown, message: string) => {
    // No card helps who comes too late, or may not come at all.
    if (getRefusalTextKey(error)) return giveUp(error)
    logger.logError(error, message, place)
    tell({type: 'failed'})
  }

  const succeed = () => {
    dispatchSnackbar({type: 'clear'})
    // Whoever was let in by this payment can see only now who else comes, and whether they wait.
    void dispatch(AttachListenersForEvent(eventId))
    if (invite) LogInviteSuccess(logger, invite)
    logger.logEvent(AnalyticsEvent.EVENT_PAYMENT_SUCCESS, place)
    onSuccess()
  }

  const choose = (chosen: PaymentMethodRecord) => {
    if (!chosen.id) return
    // The last card's refusal says nothing about this one.
    dispatchSnackbar({type: 'clear'})
    tell({card: chosen, type: 'cardChosen'})
  }

  /** Keeps the party's places and learns what they cost. */
  const askForPrice = useEffectEvent(async (isAwaited: () => boolean) => {
    const {card: details, id = ''} = card ?? {}
    const noSecrets = {paymentIntentClientSecret: '', setupIntentClientSecret: ''}
    updatePayment(held => ({...held, ...noSecrets, paymentMethodId: ''}))
    try {
      const {data} = await FirebaseFunctionsCallable<IntentAnswer | null>({
        logger,
        name: 'stripe-createEventPaymentIntent',
        payload: {...party, paymentMethodCountry: details?.country ?? '', paymentMethodId: id},
      })
      if (!isAwaited()) return
      const {intentId = '', registeredPrice} = data ?? {}
      const isRegistered =
        registeredPrice !== undefined && registeredPrice.priceInCents !== payment.price.priceInCents
      updatePayment(held => ({
        ...held,
        paymentIntentClientSecret: data?.paymentIntentClientSecret ?? '',
        paymentMethodId: id,
        price: registeredPrice ?? data?.eventPrice ?? held.price,
        setupIntentClientSecret: data?.setupIntentClientSecret ?? '',
      }))
      // Others may have taken the last places since the flow was opened.
      void queryClient.invalidateQueries({queryKey: EventRegistrationTypesQueryKey(eventId)})
      if (data?.eventPrice?.priceInCents === 0 && !isRegistered) {
        // An earlier purchase went through after all, or a host has made the place free.
        await updateRsvp(state)
        if (isAwaited()) succeed()
      } else {
        tell({asked: {at: Date.now(), intentId, terms}, isRegistered, type: 'priceArrived'})
      }
    } catch (error) {
      if (isAwaited()) fail(error, 'asking for an event payment')
    }
  })
  useEffect(() => {
    if (uiState !== ADD_CARD_PRESSED) return undefined
    let isAwaited = true
    void askForPrice(() => isAwaited)
    return () => {
      isAwaited = false
    }
  }, [card, uiState])

  const isOpen = !isInProgress(checkout)
  const isGone = isOpen && isChoiceUnavailable(state)
  const leaveGone = useEffectEvent(() => giveUp(new Error('registration-closed')))
  useEffect(() => {
    if (isGone) leaveGone()
  }, [isGone])

  // A host may make the place free meanwhile: no card is asked for then, nor anybody registered unasked.
  const isFree = isOpen && listPrice === 0
  const end = useIfStillOpen(onSuccess)
  const register = () => updateRsvp(state).then(end, giveUp)

  const canPay = isPayable(checkout) && !isFree
  useEffect(() => {
    if (!canPay || !asked) return undefined
    const wait = asked.terms === terms ? asked.at + freshness - Date.now() : 0
    const timer = setTimeout(() => tell({type: 'priceOutdated'}), wait)
    return () => clearTimeout(timer)
  }, [asked, canPay, terms])

  const showNewPrice = () => {
    showSnackbar({position: 'top', text: t('payments:totalOutdated'), variant: 'danger'})
    tell({type: 'priceRefused'})
  }

  /** Answers whether the card is good. The saved one was good before, unless its bank asks each time. */
  const sendCard = async (isAskedAgain = false) => {
    const refusals: PaymentError[] = []
    const onDeclined = (error: PaymentError) => void refusals.push(error)
    try {
      const isGood = payment.paymentIntentClientSecret
        ? await confirmPayment(onDeclined)
        : (savedCard?.id === payment.paymentMethodId && !isAskedAgain) ||
          (await confirmSetup(undefined, onDeclined))
      if (isGood) return true
    } catch (error) {
      logger.logError(error, 'event payment refused', place)
    }
    const [refusal] = refusals
    // Why the card was refused stands at the top by now.
    if (refusal && hasUnexpectedIntentState(refusal)) showNewPrice()
    else if (refusal) tell({type: isConnectionError(refusal) ? 'notSent' : 'cardRefused'})
    else {
      logger.logEvent(AnalyticsEvent.EventPayment_Cancel, place)
      tell({type: 'canceled'})
    }
    return false
  }

  /** A good card is no place yet: only the back end says that there is one. */
  const takePlace = async () => {
    await EventsFirebase.SaveEventPayment({...party, intentId: asked?.intentId})
    return true
  }

  const purchase = useEffectEvent(async () => {
    dispatchSnackbar({type: 'clear'})
    setIsPaying(true)
    logger.logEvent(AnalyticsEvent.EVENT_PAYMENT_SUBMIT, place)
    if (invite) LogInviteAccepted(logger, invite)
    let isDone = false
    try {
      if (uiState === CHECK_PENDING || (await sendCard())) {
        isDone = await takePlace().catch(async (error: unknown) => {
          if (!isAuthenticationRequired(error)) throw error
          return (await sendCard(true)) && takePlace()
        })
      }
    } catch (error) {
      if (isResponseLost(error)) {
        logger.logError(error, 'error saving event payment', place)
        tell({type: 'answerLost'})
      } else if (refusalKey(error) === 'payments:totalOutdated') showNewPrice()
      else fail(error, 'error saving event payment')
    }
    setIsPaying(false)
    if (isDone) succeed()
  })
  const isPaying = uiState === PURCHASE_PENDING || uiState === CHECK_PENDING
  useEffect(() => {
    if (isPaying) void purchase()
  }, [isPaying])

  return {
    ...useSheet(choose),
    card,
    choose,
    chooseCard: confirmPaymentMethod,
    hasSecret: Boolean(payment.paymentIntentClientSecret || payment.setupIntentClientSecret),
    isFree,
    price: payment.price,
    purchase: () => tell({type: 'purchasePressed'}),
    register,
    succeed,
    uiState,
  }
}
