import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'

/** How far one purchase has come. */
export enum EventPaymentMenuUiState {
  /** No card yet, or one that can be paid with. */
  IDLE = 0,
  /** A card was chosen, and the price is on its way. */
  ADD_CARD_PRESSED = 1,
  PURCHASE_PENDING = 2,
  /** The person gave up; the card may be tried again. */
  CANCELED = 3,
  ERROR = 4,
  /** The card is good, and the back end has not said yet what became of the party. */
  UNCLEAR = 5,
  CHECK_PENDING = 6,
  /** The person has registered on another phone, and reads for how much. */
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

/** When the price was asked for, and on which terms. The intent names it: a press pays that price alone. */
type Asked = {at: number; intentId: string; terms: string}

export type Checkout = {
  /** null until the card's price is known */
  asked: Asked | null
  card: PaymentMethodRecord | null
  uiState: EventPaymentMenuUiState
}

export type CheckoutEvent =
  | {asked: Asked; isRegistered?: boolean; type: 'priceArrived'}
  | {card: PaymentMethodRecord; type: 'cardChosen'}
  | {
      type:
        | 'answerLost'
        | 'canceled'
        | 'cardRefused'
        | 'failed'
        | 'notSent'
        | 'priceOutdated'
        | 'priceRefused'
        | 'purchasePressed'
    }

export const initialCheckout: Checkout = {asked: null, card: null, uiState: IDLE}

const withoutCard = (uiState: EventPaymentMenuUiState): Checkout => ({...initialCheckout, uiState})

const isPaying = ({uiState}: Checkout) => uiState === PURCHASE_PENDING || uiState === CHECK_PENDING

/** Whether something was asked for whose answer decides how it goes on. */
export const isInProgress = (checkout: Checkout) =>
  isPaying(checkout) || checkout.uiState === ADD_CARD_PRESSED || checkout.uiState === UNCLEAR

/** Whether the card can be paid with: it has a price, and nothing is under way. */
export const isPayable = ({asked, uiState}: Checkout) =>
  asked !== null && (uiState === IDLE || uiState === CANCELED)

/** What comes out of turn, such as a second press, changes nothing. */
export const checkoutReducer = (checkout: Checkout, event: CheckoutEvent): Checkout => {
  switch (event.type) {
    case 'cardChosen':
      if (isPaying(checkout) || checkout.uiState === UNCLEAR) return checkout
      return {asked: null, card: event.card, uiState: ADD_CARD_PRESSED}
    case 'priceOutdated':
      return isPayable(checkout) ? {...checkout, uiState: ADD_CARD_PRESSED} : checkout
    // It was read anew elsewhere meanwhile, or too long ago.
    case 'priceRefused':
      return isPaying(checkout) ? {...checkout, uiState: ADD_CARD_PRESSED} : checkout
    case 'priceArrived':
      if (checkout.uiState !== ADD_CARD_PRESSED) return checkout
      return {...checkout, asked: event.asked, uiState: event.isRegistered ? REGISTERED : IDLE}
    case 'purchasePressed':
      if (checkout.uiState === UNCLEAR) return {...checkout, uiState: CHECK_PENDING}
      return isPayable(checkout) ? {...checkout, uiState: PURCHASE_PENDING} : checkout
    case 'canceled':
      return isPaying(checkout) ? {...checkout, uiState: CANCELED} : checkout
    // No card is to blame for a line that broke.
    case 'notSent':
      return isPaying(checkout) ? {...checkout, uiState: IDLE} : checkout
    case 'answerLost':
      return isPaying(checkout) ? {...checkout, uiState: UNCLEAR} : checkout
    // Another card may do.
    case 'cardRefused':
      return isPaying(checkout) ? withoutCard(IDLE) : checkout
    case 'failed':
      return isPaying(checkout) || checkout.uiState === ADD_CARD_PRESSED
        ? withoutCard(ERROR)
        : checkout
  }
}
