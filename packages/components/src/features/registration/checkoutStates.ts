import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'

/** The states of a purchase. */
export enum EventPaymentMenuUiState {
  /** No card is chosen, or the chosen one is ready to pay. */
  IDLE = 0,
  /** A card is chosen, and its price is loading. */
  ADD_CARD_PRESSED = 1,
  PURCHASE_PENDING = 2,
  /** The user has canceled, and can try the card again. */
  CANCELED = 3,
  ERROR = 4,
  /** The response was lost: the registration may have been saved. */
  UNCLEAR = 5,
  CHECK_PENDING = 6,
  /** The user has registered on another device, and sees the price. */
  REGISTERED = 7,
}
const {
  ADD_CARD_PRESSED,
  CANCELED,
  CHECK_PENDING,
  ERROR,
  IDLE,
  PURCHASE_PENDING,
  REGISTERED,
  UNCLEAR,
} = EventPaymentMenuUiState

/** When and for which terms the price was loaded. `intentId` ensures that only this price is charged. */
type Quote = {at: number; intentId: string; terms: string}

export type Checkout = {
  /** null until the card's price has loaded */
  quote: Quote | null
  card: PaymentMethodRecord | null
  uiState: EventPaymentMenuUiState
}

export type CheckoutEvent =
  | {quote: Quote; isRegistered?: boolean; type: 'priceLoaded'}
  | {card: PaymentMethodRecord; type: 'cardChosen'}
  | {
      type:
        | 'responseLost'
        | 'canceled'
        | 'cardDeclined'
        | 'failed'
        | 'connectionFailed'
        | 'priceOutdated'
        | 'priceRejected'
        | 'purchasePressed'
    }

export const initialCheckout: Checkout = {quote: null, card: null, uiState: IDLE}

const withoutCard = (uiState: EventPaymentMenuUiState): Checkout => ({...initialCheckout, uiState})

/** Whether the purchase is running. */
export const isPaying = ({uiState}: Checkout) =>
  uiState === PURCHASE_PENDING || uiState === CHECK_PENDING

/** Whether a request is running, or its result is unclear. */
export const isInProgress = (checkout: Checkout) =>
  isPaying(checkout) || checkout.uiState === ADD_CARD_PRESSED || checkout.uiState === UNCLEAR

/** Whether the user can pay: the price has loaded, and no request is running. */
export const isPayable = ({quote, uiState}: Checkout) =>
  quote !== null && (uiState === IDLE || uiState === CANCELED)

/** Ignores events that don't fit the current state, such as a second press. */
export const checkoutReducer = (checkout: Checkout, event: CheckoutEvent): Checkout => {
  switch (event.type) {
    case 'cardChosen':
      if (isPaying(checkout) || checkout.uiState === UNCLEAR) return checkout
      return {quote: null, card: event.card, uiState: ADD_CARD_PRESSED}
    case 'priceOutdated':
      return isPayable(checkout) ? {...checkout, uiState: ADD_CARD_PRESSED} : checkout
    // The price has expired, or was loaded again on another device.
    case 'priceRejected':
      return isPaying(checkout) ? {...checkout, uiState: ADD_CARD_PRESSED} : checkout
    case 'priceLoaded':
      if (checkout.uiState !== ADD_CARD_PRESSED) return checkout
      return {...checkout, quote: event.quote, uiState: event.isRegistered ? REGISTERED : IDLE}
    case 'purchasePressed':
      if (checkout.uiState === UNCLEAR) return {...checkout, uiState: CHECK_PENDING}
      return isPayable(checkout) ? {...checkout, uiState: PURCHASE_PENDING} : checkout
    case 'canceled':
      return isPaying(checkout) ? {...checkout, uiState: CANCELED} : checkout
    // Keeps the card after a connection error.
    case 'connectionFailed':
      return isPaying(checkout) ? {...checkout, uiState: IDLE} : checkout
    case 'responseLost':
      return isPaying(checkout) ? {...checkout, uiState: UNCLEAR} : checkout
    // Lets the user choose another card.
    case 'cardDeclined':
      return isPaying(checkout) ? withoutCard(IDLE) : checkout
    case 'failed':
      return isPaying(checkout) || checkout.uiState === ADD_CARD_PRESSED
        ? withoutCard(ERROR)
        : checkout
  }
}
