import type {TypedCard} from './paymentService'

const emptyCard: TypedCard = {cvc: '', expiry: '', number: ''}

/**
 * The card data entered in the form. As in Stripe's SDK, all card forms share it, and each clears it when it
 * unmounts. It is never persisted, logged or sent to anything but the payment service.
 */
let typed = emptyCard

export const readTypedCard = () => typed
export const storeTypedCard = (card: TypedCard) => {
  typed = card
}
export const clearTypedCard = () => {
  typed = emptyCard
}
