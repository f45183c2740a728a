import type {TypedCard} from './paymentService'

const nothing: TypedCard = {cvc: '', expiry: '', number: ''}

/**
 * What stands in the card form. As in the provider's library there is one place for it, which any
 * card form empties when it goes. It is never stored, logged or sent elsewhere than to the service.
 */
let typed = nothing

export const readTypedCard = () => typed
export const storeTypedCard = (card: TypedCard) => {
  typed = card
}
export const clearTypedCard = () => {
  typed = nothing
}
