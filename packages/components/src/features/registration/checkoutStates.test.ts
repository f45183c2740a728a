import {
  type Checkout,
  type CheckoutEvent,
  checkoutReducer,
  EventPaymentMenuUiState,
  initialCheckout,
} from './checkoutStates'

const card = {id: 'visa'}
const quote = {at: 1, intentId: 'intent', terms: '900'}
const events = {
  responseLost: {type: 'responseLost'},
  canceled: {type: 'canceled'},
  cardChosen: {card, type: 'cardChosen'},
  cardDeclined: {type: 'cardDeclined'},
  failed: {type: 'failed'},
  connectionFailed: {type: 'connectionFailed'},
  priceLoaded: {quote, type: 'priceLoaded'},
  priceOutdated: {type: 'priceOutdated'},
  priceRejected: {type: 'priceRejected'},
  priceRegistered: {quote, isRegistered: true, type: 'priceLoaded'},
  purchasePressed: {type: 'purchasePressed'},
} satisfies Record<string, CheckoutEvent>
type EventName = keyof typeof events

const run = (names: readonly EventName[]) =>
  names.reduce<Checkout>(
    (checkout, name) => checkoutReducer(checkout, events[name]),
    initialCheckout,
  )

const priced = ['cardChosen', 'priceLoaded'] as const
const registered = ['cardChosen', 'priceRegistered'] as const
const paying = [...priced, 'purchasePressed'] as const
const unclear = [...paying, 'responseLost'] as const

it.each<[string, readonly EventName[], keyof typeof EventPaymentMenuUiState, boolean]>([
  ['loads the price for a chosen card', ['cardChosen'], 'ADD_CARD_PRESSED', true],
  ['is ready to pay once the price has loaded', priced, 'IDLE', true],
  ['fails if the price can’t be loaded', ['cardChosen', 'failed'], 'ERROR', false],
  ['shows a registration made on another device', registered, 'REGISTERED', true],
  [
    'doesn’t pay for that registration again',
    [...registered, 'purchasePressed'],
    'REGISTERED',
    true,
  ],
  ['reloads an outdated price', [...priced, 'priceOutdated'], 'ADD_CARD_PRESSED', true],
  [
    'ignores a press before the price has loaded',
    ['cardChosen', 'purchasePressed'],
    'ADD_CARD_PRESSED',
    true,
  ],
  ['ignores a press without a card', ['purchasePressed'], 'IDLE', false],
  ['starts a purchase', paying, 'PURCHASE_PENDING', true],
  ['ignores a second press', [...paying, 'purchasePressed'], 'PURCHASE_PENDING', true],
  [
    'ignores an outdated price during a purchase',
    [...paying, 'priceOutdated'],
    'PURCHASE_PENDING',
    true,
  ],
  ['keeps the card when the user cancels', [...paying, 'canceled'], 'CANCELED', true],
  ['can pay after canceling', [...paying, 'canceled', 'purchasePressed'], 'PURCHASE_PENDING', true],
  ['removes a declined card', [...paying, 'cardDeclined'], 'IDLE', false],
  [
    'loads the price for another card after a declined one',
    [...paying, 'cardDeclined', 'cardChosen'],
    'ADD_CARD_PRESSED',
    true,
  ],
  ['keeps the card after a connection error', [...paying, 'connectionFailed'], 'IDLE', true],
  [
    'reloads a price that the back end rejects',
    [...paying, 'priceRejected'],
    'ADD_CARD_PRESSED',
    true,
  ],
  ['fails if the registration is rejected', [...paying, 'failed'], 'ERROR', false],
  ['has an unclear result if the response is lost', unclear, 'UNCLEAR', true],
  [
    'checks an unclear result instead of paying again',
    [...unclear, 'purchasePressed'],
    'CHECK_PENDING',
    true,
  ],
  [
    'stays unclear if the response to the check is lost',
    [...unclear, 'purchasePressed', 'responseLost'],
    'UNCLEAR',
    true,
  ],
  [
    'fails if the check finds no registration',
    [...unclear, 'purchasePressed', 'failed'],
    'ERROR',
    false,
  ],
  [
    'doesn’t reload the price while the result is unclear',
    [...unclear, 'priceOutdated'],
    'UNCLEAR',
    true,
  ],
  ['ignores another card while the result is unclear', [...unclear, 'cardChosen'], 'UNCLEAR', true],
])('%s', (_, names, uiState, hasCard) => {
  const checkout = run(names)
  expect(EventPaymentMenuUiState[checkout.uiState]).toBe(uiState)
  expect(checkout.card).toBe(hasCard ? card : null)
})
