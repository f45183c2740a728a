import {
  type Checkout,
  type CheckoutEvent,
  checkoutReducer,
  EventPaymentMenuUiState,
  initialCheckout,
} from './checkoutStates'

const card = {id: 'visa'}
const asked = {at: 1, intentId: 'intent', terms: '900'}
const events = {
  answerLost: {type: 'answerLost'},
  canceled: {type: 'canceled'},
  cardChosen: {card, type: 'cardChosen'},
  cardRefused: {type: 'cardRefused'},
  failed: {type: 'failed'},
  notSent: {type: 'notSent'},
  priceArrived: {asked, type: 'priceArrived'},
  priceOutdated: {type: 'priceOutdated'},
  priceRefused: {type: 'priceRefused'},
  priceRegistered: {asked, isRegistered: true, type: 'priceArrived'},
  purchasePressed: {type: 'purchasePressed'},
} satisfies Record<string, CheckoutEvent>
type EventName = keyof typeof events

const play = (names: readonly EventName[]) =>
  names.reduce<Checkout>(
    (checkout, name) => checkoutReducer(checkout, events[name]),
    initialCheckout,
  )

const priced = ['cardChosen', 'priceArrived'] as const
const registered = ['cardChosen', 'priceRegistered'] as const
const paying = [...priced, 'purchasePressed'] as const
const unclear = [...paying, 'answerLost'] as const

it.each<[string, readonly EventName[], keyof typeof EventPaymentMenuUiState, boolean]>([
  ['a chosen card waits for its price', ['cardChosen'], 'ADD_CARD_PRESSED', true],
  ['a card with a price can pay', priced, 'IDLE', true],
  ['a price that can’t be had', ['cardChosen', 'failed'], 'ERROR', false],
  ['a price that was agreed elsewhere', registered, 'REGISTERED', true],
  ['can’t be paid again', [...registered, 'purchasePressed'], 'REGISTERED', true],
  ['an old price is asked for again', [...priced, 'priceOutdated'], 'ADD_CARD_PRESSED', true],
  ['a press before the price', ['cardChosen', 'purchasePressed'], 'ADD_CARD_PRESSED', true],
  ['a press without a card', ['purchasePressed'], 'IDLE', false],
  ['a purchase', paying, 'PURCHASE_PENDING', true],
  ['a second press', [...paying, 'purchasePressed'], 'PURCHASE_PENDING', true],
  ['a price that grows old meanwhile', [...paying, 'priceOutdated'], 'PURCHASE_PENDING', true],
  ['whoever gives up keeps the card', [...paying, 'canceled'], 'CANCELED', true],
  ['and pays after all', [...paying, 'canceled', 'purchasePressed'], 'PURCHASE_PENDING', true],
  ['a refused card makes room for another', [...paying, 'cardRefused'], 'IDLE', false],
  ['which is priced anew', [...paying, 'cardRefused', 'cardChosen'], 'ADD_CARD_PRESSED', true],
  ['a line that broke is no card’s fault', [...paying, 'notSent'], 'IDLE', true],
  ['an ended price is read anew', [...paying, 'priceRefused'], 'ADD_CARD_PRESSED', true],
  ['a refused party', [...paying, 'failed'], 'ERROR', false],
  ['a lost answer', unclear, 'UNCLEAR', true],
  ['is asked for, not paid again', [...unclear, 'purchasePressed'], 'CHECK_PENDING', true],
  ['and may get lost again', [...unclear, 'purchasePressed', 'answerLost'], 'UNCLEAR', true],
  ['or be a no', [...unclear, 'purchasePressed', 'failed'], 'ERROR', false],
  ['until then no price is asked for', [...unclear, 'priceOutdated'], 'UNCLEAR', true],
  ['and no other card taken', [...unclear, 'cardChosen'], 'UNCLEAR', true],
])('%s', (_, names, uiState, hasCard) => {
  const checkout = play(names)
  expect(EventPaymentMenuUiState[checkout.uiState]).toBe(uiState)
  expect(checkout.card).toBe(hasCard ? card : null)
})
