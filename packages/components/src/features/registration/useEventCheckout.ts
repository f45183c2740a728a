import {useQueryClient} from '@tanstack/react-query'
import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {
  type EventPriceBreakdown,
  useStripePaymentContext,
} from '@/features/payments/card/StripePaymentContext'
import {useStripeSdk} from '@/features/payments/card/useStripeSdk'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {askUntilAnswered, isAnswerLost} from '@/model/data/calls/lostAnswers'
import {AttachListenersForEvent, EventsFirebase} from '@/model/events/EventsFirebase'
import {EventRegistrationTypesQueryKey} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {LogInviteAccepted, LogInviteSuccess} from '@/model/invites/inviteEvents'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {selectStripeUser, selectStripeUserPaymentMethod} from '@/model/payments/stripeSelectors'
import {explainRefusal, findPartyPrice} from '@/model/registration/registrationRules'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {MINUTE} from '@/model/time/durations'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useRegistrationFlow} from './RegistrationFlowContext'

/** How far one purchase has come. */
export enum EventPaymentMenuUiState {
  IDLE = 0,
  /** A card was chosen, and the price is on its way. */
  ADD_CARD_PRESSED = 1,
  PURCHASE_PENDING = 2,
  CANCELED = 3,
  ERROR = 4,
}
const {ADD_CARD_PRESSED, CANCELED, ERROR, IDLE, PURCHASE_PENDING} = EventPaymentMenuUiState

/** Places are kept for ten minutes: a price that is half as old is asked for again. */
const freshness = 5 * MINUTE

type IntentAnswer = {
  eventPrice?: EventPriceBreakdown
  paymentIntentClientSecret?: string
  setupIntentClientSecret?: string
}

/** Opens the sheet's door: it needs both the customer and a key to their cards. */
const useSheet = (choose: (card: PaymentMethodRecord) => Promise<void>) => {
  const logger = useLoggingService()
  const [{customerEphemeralKeySecret, price}, updatePayment] = useStripePaymentContext()
  const customerId = useSelector(selectStripeUser)?.customerId
  const {event} = useRegistrationFlow().state
  const {initPaymentFlow} = useStripeSdk()
  const [isReady, setIsReady] = useState(false)
  const [hasFailed, setHasFailed] = useState(false)
  const [attempt, setAttempt] = useState(0)
  const {communityId = '', eventId = ''} = event

  const fail = (error: unknown, message: string) => {
    logger.logError(error, message, {communityId, eventId})
    setHasFailed(true)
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
  useEffect(() => fetchKey(), [attempt])

  const prepare = useEffectEvent(() => {
    initPaymentFlow({
      amount: price.priceInCents,
      currencyCode: price.currency,
      handlePaymentMethod: ({paymentMethod}) => choose(paymentMethod),
    }).then(
      () => setIsReady(true),
      (error: unknown) => fail(error, 'failed to init payment sheet'),
    )
  })
  const canPrepare = Boolean(customerEphemeralKeySecret && customerId)
  useEffect(() => {
    if (canPrepare) prepare()
  }, [attempt, canPrepare])

  const retry = () => {
    setHasFailed(false)
    setAttempt(attempt + 1)
  }
  return {hasFailed, isReady, retry}
}

/** One purchase, from the choice of a card to the place in the event. */
export const useEventCheckout = ({onSuccess}: {onSuccess: () => void}) => {
  const logger = useLoggingService()
  const dispatchSnackbar = useSnackbarDispatch()
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const {giveUp, setIsPaying, state, updateRsvp} = useRegistrationFlow()
  const [payment, updatePayment] = useStripePaymentContext()
  const savedCard = useSelector(selectStripeUserPaymentMethod)
  const {confirmPayment, confirmPaymentMethod, confirmSetup} = useStripeSdk()
  const [card, setCard] = useState<PaymentMethodRecord | null>(null)
  const [uiState, setUiState] = useState<EventPaymentMenuUiState>(IDLE)
  const {ofGuests, own} = findPartyPrice(state)
  const listPrice = own + ofGuests
  const [asked, setAsked] = useState<{listPrice: number} | null>(null)
  /** The card is good, and the back end has not said yet what became of the party. */
  const [isUnclear, setIsUnclear] = useState(false)
  const isPaying = useRef(false)

  const {event, invite, pendingGuests, pendingNewRegistrationTypeId: registrationTypeId} = state
  const {communityId = '', eventId = ''} = event
  const place = {communityId, eventId}
  const party = {
    eventId,
    guests: pendingGuests,
    inviteId: invite?.inviteId ?? '',
    registrationTypeId,
  }
  const logStart = useEffectEvent(() => logger.logEvent(AnalyticsEvent.EVENT_PAYMENT_START, place))
  useEffect(() => logStart(), [])

  /** Keeps the party's places and learns what they cost; answers whether anything is left to pay. */
  const askForIntent = async ({card: details, id = ''}: PaymentMethodRecord) => {
    const noSecrets = {paymentIntentClientSecret: '', setupIntentClientSecret: ''}
    updatePayment(held => ({...held, ...noSecrets, paymentMethodId: ''}))
    const {data} = await FirebaseFunctionsCallable<IntentAnswer | null>({
      isRepeatable: true,
      logger,
      name: 'stripe-createEventPaymentIntent',
      payload: {...party, paymentMethodCountry: details?.country ?? '', paymentMethodId: id},
    })
    updatePayment(held => ({
      ...held,
      paymentIntentClientSecret: data?.paymentIntentClientSecret ?? '',
      paymentMethodId: id,
      price: data?.eventPrice ?? held.price,
      setupIntentClientSecret: data?.setupIntentClientSecret ?? '',
    }))
    setAsked({listPrice})
    // Others may have taken the last places since the flow was opened.
    void queryClient.invalidateQueries({queryKey: EventRegistrationTypesQueryKey(eventId)})
    return data?.eventPrice?.priceInCents !== 0
  }

  const fail = (error: unknown, message: string) => {
    // No card helps who comes too late, or may not come at all.
    if (explainRefusal(error)) giveUp(error)
    else {
      logger.logError(error, message, place)
      setUiState(ERROR)
    }
  }

  const succeed = () => {
    dispatchSnackbar({type: 'clear'})
    // Whoever was let in by this payment can see only now who else comes, and whether they wait.
    void dispatch(AttachListenersForEvent(eventId))
    if (invite) LogInviteSuccess(logger, invite)
    logger.logEvent(AnalyticsEvent.EVENT_PAYMENT_SUCCESS, place)
    onSuccess()
  }

  const choose = async (chosen: PaymentMethodRecord) => {
    if (!chosen.id) return
    // The last card's refusal says nothing about this one.
    dispatchSnackbar({type: 'clear'})
    setIsUnclear(false)
    setUiState(ADD_CARD_PRESSED)
    try {
      const isOpen = await askForIntent(chosen)
      setCard(chosen)
      setUiState(IDLE)
      if (isOpen) return
      // An earlier purchase went through after all, or a host has made the place free.
      await updateRsvp(state)
      succeed()
    } catch (error) {
      setCard(null)
      fail(error, 'asking for an event payment')
    }
  }

  const refresh = useEffectEvent(() => {
    if (card && uiState !== PURCHASE_PENDING) void choose(card)
  })
  useEffect(() => {
    if (!asked) return undefined
    // A host may change the price meanwhile: what is charged is what the summary says.
    const timer = setTimeout(refresh, asked.listPrice === listPrice ? freshness : 0)
    return () => clearTimeout(timer)
  }, [asked, listPrice])

  const sendCard = async (onRefused: () => void) => {
    if (payment.paymentIntentClientSecret) return confirmPayment()
    return savedCard?.id === payment.paymentMethodId || confirmSetup(undefined, onRefused)
  }

  const purchase = async () => {
    if (isPaying.current) return
    isPaying.current = true
    dispatchSnackbar({type: 'clear'})
    setUiState(PURCHASE_PENDING)
    setIsPaying(true)
    logger.logEvent(AnalyticsEvent.EVENT_PAYMENT_SUBMIT, place)
    if (invite) LogInviteAccepted(logger, invite)
    let isDone = false
    let isRefused = false
    try {
      isDone =
        isUnclear ||
        (await sendCard(() => {
          isRefused = true
        }))
      // A good card is no place yet: only the back end says that there is one.
      if (isDone) await askUntilAnswered(() => EventsFirebase.SaveEventPayment(party))
      else if (isRefused) {
        setUiState(IDLE)
        // Another card may do.
        setCard(null)
      } else {
        logger.logEvent(AnalyticsEvent.EventPayment_Cancel, place)
        setUiState(CANCELED)
      }
    } catch (error) {
      const isLost = isDone && isAnswerLost(error)
      setIsUnclear(isLost)
      if (isDone) fail(error, 'error saving event payment')
      else {
        // Why the card was refused stands at the top by now.
        logger.logError(error, 'event payment refused', place)
        setUiState(IDLE)
      }
      isDone = false
      // Another card may do, unless this one has paid already.
      if (!isLost) setCard(null)
    }
    isPaying.current = false
    setIsPaying(false)
    if (isDone) succeed()
  }

  return {
    ...useSheet(choose),
    card,
    choose,
    chooseCard: confirmPaymentMethod,
    hasSecret: Boolean(payment.paymentIntentClientSecret || payment.setupIntentClientSecret),
    isUnclear,
    price: payment.price,
    purchase,
    uiState,
  }
}
