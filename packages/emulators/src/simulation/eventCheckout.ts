import {HOUR} from '../durations.ts'
import {authenticateIntent, readIntent} from '../payments/provider/provider.ts'
import type {Attendance} from '../events/eventRecords.ts'
import type {Checkout, EventState, Quote} from './EventState.ts'
import {clock} from './findViolations.ts'
import type {Card} from './SimulatedWorld.ts'

/** The app's requests when users register for a paid event, change their additional guests or cancel. */

type AuthenticationResult = 'later' | 'no' | 'yes'
type ChosenCard = Card | 'the saved card'
type Party = Checkout['party']

export type Purchase = {card: ChosenCard; count: number; type: string}

type PaymentOffer = {
  eventPrice: {
    applicationFeeInCents: number
    basePriceInCents: number
    currency: string
    guestsPriceInCents: number
  }
  intentId?: string
  paymentIntentClientSecret?: string
  setupIntentClientSecret?: string
}

/** The deadline that a new checkout shows. */
export const getCancelDeadline = ({event}: EventState) => {
  const {billingCutoffHours: hours, timestamp = 0} = event ?? {}
  return hours === -1 ? 0 : timestamp - (hours || 12) * HOUR
}

const createParty = (state: EventState, name: string, {count, type}: Purchase): Party => {
  const former = Object.keys(state.getAttendance(name).guests ?? {})
  // Uses the time to make the ids unique.
  const added = Array.from({length: count}, (_, index) => `g${clock.time}-${index}`)
  const coming = [...former, ...added].slice(0, count)
  const guests = [...former.map(id => [id, null]), ...coming.map(id => [id, {fullName: 'Guest'}])]
  return {guests: Object.fromEntries(guests), registrationTypeId: type}
}

/** Known guests keep their quoted price; new ones have the current price. */
function getGuestPrices(state: EventState, name: string, party: Party) {
  const {registrationTypeId: typeId} = party
  const {guests = {}, registrationTypeId} = state.getAttendance(name)
  const {guestSettings, priceInCents = 0} = state.event?.registrationTypes?.[typeId] ?? {}
  const currentPrice = guestSettings?.priceInCents ?? priceInCents
  const {quote} = state.guest(name)
  const getQuoted = (id: string) => quote?.guests[id] ?? (id in guests ? 0 : currentPrice)
  const isForType = state.isGoing(name) && registrationTypeId === typeId
  const getPrice = (id: string) => (isForType && currentPrice > 0 ? getQuoted(id) : currentPrice)
  // Includes guests that were added elsewhere since the phone loaded the party.
  const coming = Object.entries({...guests, ...party.guests}).filter(([, guest]) => guest)
  return Object.fromEntries(coming.map(([id]) => [id, getPrice(id)]))
}

const getPaymentMethodId = (state: EventState, name: string, card: ChosenCard) =>
  card === 'the saved card' ? state.getSavedCardId(name) : state.createCard(card)

/** Loads the total for a card. If there is nothing to pay, registers the user immediately. */
async function loadCheckout(
  state: EventState,
  name: string,
  party: Party,
  paymentMethodId: string,
) {
  // The simulation has no registrations for past events, which the app asks to confirm.
  if (state.isOver() || !state.event) return undefined
  state.buyer = name
  const {registrationTypeId: type} = party
  const attendance = state.getAttendance(name)
  const {result: offer} = await state.callAs<PaymentOffer>(
    name,
    'stripe-createEventPaymentIntent',
    {
      ...party,
      paymentMethodId,
    },
  )
  if (!offer) return undefined
  const secret = offer.paymentIntentClientSecret || offer.setupIntentClientSecret
  const guest = state.guest(name)
  if (!secret) {
    guest.lastShownIntentId = ''
    const {error} = await state.sendRsvp(name, 'yes', party)
    if (error || (attendance.going === 'yes' && attendance.registrationTypeId === type))
      return undefined
    const isFree = !state.event.registrationTypes?.[type]?.priceInCents
    Object.assign(guest, {isFree: isFree || state.hasFreePlace(name), quote: undefined})
    return undefined
  }
  const {applicationFeeInCents, basePriceInCents, currency, guestsPriceInCents} = offer.eventPrice
  const guests = getGuestPrices(state, name, party)
  const sum = Object.values(guests).reduce((total, price) => total + price, 0)
  state.check(
    'known guests keep their quoted price',
    sum === guestsPriceInCents,
    `${name} sees ${guestsPriceInCents}, expected ${sum}`,
  )
  const isQuoted =
    guest.quote && guest.quote.ticketPrice > 0 && attendance.registrationTypeId === type
  state.check(
    'a quoted price keeps its currency',
    !isQuoted || currency === guest.quote?.currency,
    `${name}: ${guest.quote?.currency} became ${currency}`,
  )
  const quotedPrice = isQuoted ? guest.quote?.ticketPrice : undefined
  state.check(
    'a quoted price doesn’t rise',
    quotedPrice === undefined || basePriceInCents <= quotedPrice,
    `${name} sees ${basePriceInCents}, quoted ${quotedPrice}`,
  )
  const intentId = secret.split('_secret_', 1)[0] ?? ''
  guest.lastShownIntentId = intentId
  const quote: Quote = {
    currency,
    fee: applicationFeeInCents,
    originalCancelUntil: getCancelDeadline(state),
    guests,
    ticketPrice: basePriceInCents,
    ticket: state.event.registrationTypes?.[type],
    typeId: type,
    cancelUntil: getCancelDeadline(state),
  }
  const isSetup = Boolean(offer.setupIntentClientSecret)
  return {intentId, isSetup, party, paymentMethodId, secret, quote} satisfies Checkout
}

/** Presses “Purchase”. */
async function submitCheckout(
  state: EventState,
  name: string,
  checkout: Checkout,
  authentication: AuthenticationResult,
) {
  state.buyer = name
  const {intentId, isSetup, paymentMethodId, secret} = checkout
  const guest = state.guest(name)
  if (guest.hasDeletedAccount) return
  const before = readHeldIntentId(state, name)
  const isSaved = isSetup && paymentMethodId === state.getSavedCardId(name)
  const intent = isSaved ? null : state.confirm(secret, paymentMethodId)
  // A pending 3-D Secure confirmation ends when the same intent is paid with another card.
  if (guest.pendingAuthentication?.intentId === intentId) guest.pendingAuthentication = undefined
  if (intent?.status === 'requires_action') {
    guest.pendingAuthentication = checkout
    if (authentication !== 'later') await completeAuthentication(state, name, authentication)
  } else if (!intent || isSuccessful(intent.status))
    await completeRegistration(state, {before, name, checkout})
}

const isSuccessful = (status: string) => status === 'requires_capture' || status === 'succeeded'

export async function buy(
  state: EventState,
  name: string,
  {authentication, ...purchase}: Purchase & {authentication: AuthenticationResult},
) {
  const party = createParty(state, name, purchase)
  const checkout = await loadCheckout(
    state,
    name,
    party,
    getPaymentMethodId(state, name, purchase.card),
  )
  if (checkout) await submitCheckout(state, name, checkout, authentication)
}

/** Leaves a checkout open on one of two phones. */
export async function openCheckout(
  state: EventState,
  name: string,
  {phone, ...purchase}: Purchase & {phone: number},
) {
  const party = createParty(state, name, purchase)
  const cardId = getPaymentMethodId(state, name, purchase.card)
  state.guest(name).checkouts[phone] = await loadCheckout(state, name, party, cardId)
}

/** The app reloads an open checkout when a price changes, and every few minutes. */
export async function reloadCheckout(state: EventState, name: string, phone: number) {
  const {checkouts} = state.guest(name)
  const checkout = checkouts[phone]
  if (checkout)
    checkouts[phone] = await loadCheckout(state, name, checkout.party, checkout.paymentMethodId)
}

export async function submitOpenCheckout(
  state: EventState,
  name: string,
  phone: number,
  authentication: AuthenticationResult,
) {
  const {checkouts} = state.guest(name)
  const checkout = checkouts[phone]
  checkouts[phone] = undefined
  if (checkout && !state.isOver()) await submitCheckout(state, name, checkout, authentication)
}

export async function completeAuthentication(
  state: EventState,
  name: string,
  authentication: AuthenticationResult,
) {
  const guest = state.guest(name)
  const {database} = state.world
  const {pendingAuthentication} = guest
  const intent = pendingAuthentication && readIntent(database, pendingAuthentication.intentId)
  if (!pendingAuthentication || !intent) return
  state.buyer = name
  guest.pendingAuthentication = undefined
  const before = readHeldIntentId(state, name)
  const {status} = authenticateIntent(database, intent, authentication === 'yes')
  // Otherwise the purchase was declined, or canceled in the meantime.
  if (isSuccessful(status))
    await completeRegistration(state, {before, name, checkout: pendingAuthentication})
}

const readHeldIntentId = (state: EventState, name: string) =>
  state.read<string>(`eventHolds/${state.eventId}/${name}/intentId`)

const sumQuote = ({fee, guests, ticketPrice}: Quote) =>
  Object.values(guests).reduce((total, price) => total + price, ticketPrice + fee)

/**
 * The quoted price of the guests who are still registered. Without the others, the service fee is lower too, so
 * it is left out.
 */
function sumRemaining(quote: Quote, {guests = {}}: Attendance) {
  const remaining = Object.entries(quote.guests).filter(([id]) => id in guests)
  const isComplete = remaining.length === Object.keys(quote.guests).length
  const fee = isComplete ? quote.fee : 0
  return sumQuote({...quote, fee, guests: Object.fromEntries(remaining)})
}

type CompletedCheckout = {before: string | null; name: string; checkout: Checkout}

/** Completes the registration. The app shows success only after this call. */
async function completeRegistration(
  state: EventState,
  {before, name, checkout}: CompletedCheckout,
) {
  const {intentId, party, quote} = checkout
  const guest = state.guest(name)
  const {error} = await state.callAs(name, 'events-saveEventPayment', {...party, intentId})
  if (error) return
  state.check('a confirmed registration is stored', state.isGoing(name), name)
  const held = readHeldIntentId(state, name)
  // The user had already paid for the same party on the other phone.
  if (held === before) {
    const quotedPrice = guest.quote && sumRemaining(guest.quote, state.getAttendance(name))
    const isShown = !quotedPrice || quotedPrice <= sumQuote(quote)
    state.check(
      'a confirmation doesn’t show less than the user pays',
      isShown,
      `${name}: ${quotedPrice}`,
    )
    return
  }
  const isFree = held === null || held === 'none'
  if (isFree) {
    Object.assign(guest, {isFree, quote: undefined})
    return
  }
  const isCharge = readIntent(state.world.database, held)?.purpose?.isCharge === true
  state.check(
    '“Purchase” pays the total that its checkout shows',
    held === intentId || isCharge,
    name,
  )
  state.check(
    'only the last loaded checkout can be paid',
    guest.lastShownIntentId === intentId,
    name,
  )
  Object.assign(guest, {
    lastHostedAt: undefined,
    isFree: false,
    isLate: false,
    leftGroupAt: undefined,
    rescheduledAt: undefined,
    quote: {
      ...quote,
      // The waitlist has no deadline.
      cancelUntil: state.listGuestsWithPlace().includes(name) ? quote.cancelUntil : 0,
    },
  })
}

export type PartyChange =
  'adds a guest' | 'removes a guest' | 'renames a guest' | 'replaces a guest'

const changeGuests = (
  {guests = {}}: Attendance,
  change: PartyChange,
): Record<string, object | null> => {
  const [first] = Object.keys(guests)
  const added = {[`n${clock.time}`]: {fullName: 'New'}}
  if (change === 'adds a guest' || !first) return {...guests, ...added}
  if (change === 'renames a guest') return {...guests, [first]: {fullName: 'Renamed'}}
  return {...guests, [first]: null, ...(change === 'replaces a guest' && added)}
}

/** Changes the additional guests with “Edit registration”, and pays if required. */
export async function changeParty(
  state: EventState,
  name: string,
  {card, change}: {card: ChosenCard; change: PartyChange},
) {
  const attendance = state.getAttendance(name)
  if (!state.isGoing(name) || !attendance.registrationTypeId || state.isOver()) return
  const party = {
    guests: changeGuests(attendance, change),
    registrationTypeId: attendance.registrationTypeId,
  }
  const hadPlace = state.listGuestsWithPlace().includes(name)
  const prices = Object.entries(getGuestPrices(state, name, party))
  const isKnown = (id: string) => attendance.guests?.[id] !== undefined
  const {error} = await state.sendRsvp(name, 'yes', party)
  const isDue = error === 'payment-required'
  if (isDue) {
    const checkout = await loadCheckout(state, name, party, getPaymentMethodId(state, name, card))
    if (checkout) await submitCheckout(state, name, checkout, 'yes')
  } else if (!error) {
    const isPaidFor = state.isHost(name) || prices.every(([id, price]) => !price || isKnown(id))
    state.check('a new guest has to be paid for', isPaidFor, name)
  }
  const isLarger = state.countGuests(name) > Object.keys(attendance.guests ?? {}).length
  const {closed} = state.event?.registrationTypes?.[attendance.registrationTypeId] ?? {}
  const isAddedToClosed = isLarger && closed === true && !state.isHost(name)
  state.check('a closed ticket accepts no new guests', !isAddedToClosed, name)
  const keepsPlace =
    !hadPlace || isLarger || state.isHost(name) || state.listGuestsWithPlace().includes(name)
  state.check('a party that doesn’t grow keeps its place', keepsPlace, name)
  const isRename = change === 'renames a guest' && Object.keys(attendance.guests ?? {}).length > 0
  state.check('renaming a guest costs nothing', !isDue || !isRename, name)
}

export async function cancelRegistration(state: EventState, name: string) {
  const {isFree, hasDeletedAccount, placedSince, quote} = state.guest(name)
  const isTooLate =
    hasDeletedAccount ||
    state.getAttendance(name).checkedIn ||
    state.isOver() ||
    state.event?.canceled
  const isInTime = !placedSince || clock.time < (quote?.cancelUntil ?? 0)
  const canCancel = state.isGoing(name) && !isFree && !isTooLate && isInTime
  const debtCount = state.listDebts(name).length
  const {checkedIn} = state.getAttendance(name)
  const {error} = await state.sendRsvp(name, '')
  const isExpected = !error || !canCancel
  state.check('a guest can cancel until the announced deadline', isExpected, `${name}: ${error}`)
  // Hosts can remove every guest, including themselves.
  const hasToPay = debtCount > 0 && checkedIn === true && !state.isHost(name)
  const isDebtRemoved = hasToPay && state.listDebts(name).length === 0
  state.check('canceling doesn’t remove the debt of a checked-in guest', !isDebtRemoved, name)
}
