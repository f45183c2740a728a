import {HOUR} from '../durations.ts'
import {authenticateIntent, readIntent} from '../payments/provider/provider.ts'
import type {Attendance} from '../events/eventRecords.ts'
import type {EventScene, Reading, Told} from './EventScene.ts'
import {clock} from './histories.ts'
import type {Card} from './SimulatedWorld.ts'

/** What people do with the app to pay for a place, to change their party and to give it up. */

type BankAnswer = 'later' | 'no' | 'yes'
type ChosenCard = Card | 'the saved card'
type Party = Reading['party']

export type Purchase = {card: ChosenCard; count: number; type: string}

type Offer = {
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

/** The day that a checkout names now. */
export const findLastDay = ({event}: EventScene) => {
  const {billingCutoffHours: hours, timestamp = 0} = event ?? {}
  return hours === -1 ? 0 : timestamp - (hours || 12) * HOUR
}

const listParty = (scene: EventScene, name: string, {count, type}: Purchase): Party => {
  const former = Object.keys(scene.answerOf(name).guests ?? {})
  // Ids are never used twice.
  const added = Array.from({length: count}, (_, index) => `g${clock.time}-${index}`)
  const coming = [...former, ...added].slice(0, count)
  const guests = [...former.map(id => [id, null]), ...coming.map(id => [id, {fullName: 'Guest'}])]
  return {guests: Object.fromEntries(guests), registrationTypeId: type}
}

/** Each guest has the price that was agreed for them; who is new has the present one. */
function priceGuests(scene: EventScene, name: string, party: Party) {
  const {registrationTypeId: typeId} = party
  const {guests = {}, registrationTypeId} = scene.answerOf(name)
  const {guestSettings, priceInCents = 0} = scene.event?.registrationTypes?.[typeId] ?? {}
  const present = guestSettings?.priceInCents ?? priceInCents
  const {told} = scene.guest(name)
  const agreed = (id: string) => told?.guests[id] ?? (id in guests ? 0 : present)
  const isForType = scene.isComing(name) && registrationTypeId === typeId
  const priceOf = (id: string) => (isForType && present > 0 ? agreed(id) : present)
  // Whom the phone doesn't know of comes along as well.
  const coming = Object.entries({...guests, ...party.guests}).filter(([, guest]) => guest)
  return Object.fromEntries(coming.map(([id]) => [id, priceOf(id)]))
}

const chooseCard = (scene: EventScene, name: string, card: ChosenCard) =>
  card === 'the saved card' ? scene.savedCardId(name) : scene.newCard(card)

/** Reads the total for a card; what costs nothing is registered by that. */
async function read(scene: EventScene, name: string, party: Party, paymentMethodId: string) {
  // Whoever registers for an event that is over is asked whether they mean it: not played here.
  if (scene.isOver() || !scene.event) return undefined
  scene.buyer = name
  const {registrationTypeId: type} = party
  const known = scene.answerOf(name)
  const {answer: offer} = await scene.act<Offer>(name, 'stripe-createEventPaymentIntent', {
    ...party,
    paymentMethodId,
  })
  if (!offer) return undefined
  const secret = offer.paymentIntentClientSecret || offer.setupIntentClientSecret
  const guest = scene.guest(name)
  if (!secret) {
    guest.lastRead = ''
    const {refused} = await scene.answer(name, 'yes', party)
    if (refused || (known.going === 'yes' && known.registrationTypeId === type)) return undefined
    const isFree = !scene.event.registrationTypes?.[type]?.priceInCents
    Object.assign(guest, {isFree: isFree || scene.isSpared(name), told: undefined})
    return undefined
  }
  const {applicationFeeInCents, basePriceInCents, currency, guestsPriceInCents} = offer.eventPrice
  const guests = priceGuests(scene, name, party)
  const sum = Object.values(guests).reduce((total, price) => total + price, 0)
  scene.promise(
    'each guest costs what was agreed for them',
    sum === guestsPriceInCents,
    `${name} reads ${guestsPriceInCents}, not ${sum}`,
  )
  const isAgreed = guest.told && guest.told.own > 0 && known.registrationTypeId === type
  scene.promise(
    'an agreed price stays in its money',
    !isAgreed || currency === guest.told?.currency,
    `${name}: ${guest.told?.currency} became ${currency}`,
  )
  const own = isAgreed ? guest.told?.own : undefined
  scene.promise(
    'an agreed price rises for nobody',
    own === undefined || basePriceInCents <= own,
    `${name} reads ${basePriceInCents}, not ${own}`,
  )
  const intentId = secret.split('_secret_', 1)[0] ?? ''
  guest.lastRead = intentId
  const told: Told = {
    currency,
    fee: applicationFeeInCents,
    firstUntil: findLastDay(scene),
    guests,
    own: basePriceInCents,
    ticket: scene.event.registrationTypes?.[type],
    typeId: type,
    until: findLastDay(scene),
  }
  const isSetup = Boolean(offer.setupIntentClientSecret)
  return {intentId, isSetup, party, paymentMethodId, secret, told} satisfies Reading
}

/** Presses “Purchase” below a total. */
async function press(scene: EventScene, name: string, reading: Reading, bank: BankAnswer) {
  scene.buyer = name
  const {intentId, isSetup, paymentMethodId, secret} = reading
  const guest = scene.guest(name)
  if (guest.isGone) return
  const before = heldBy(scene, name)
  const isSaved = isSetup && paymentMethodId === scene.savedCardId(name)
  const intent = isSaved ? null : scene.confirm(secret, paymentMethodId)
  // Paid by another card, the bank's question is answered.
  if (guest.asked?.intentId === intentId) guest.asked = undefined
  if (intent?.status === 'requires_action') {
    guest.asked = reading
    if (bank !== 'later') await answerBank(scene, name, bank)
  } else if (!intent || isGood(intent.status)) await finish(scene, {before, name, reading})
}

const isGood = (status: string) => status === 'requires_capture' || status === 'succeeded'

export async function buy(
  scene: EventScene,
  name: string,
  {bank, ...purchase}: Purchase & {bank: BankAnswer},
) {
  const party = listParty(scene, name, purchase)
  const reading = await read(scene, name, party, chooseCard(scene, name, purchase.card))
  if (reading) await press(scene, name, reading, bank)
}

/** Reads a total, and leaves it open on one of two phones. */
export async function openCheckout(
  scene: EventScene,
  name: string,
  {phone, ...purchase}: Purchase & {phone: number},
) {
  const party = listParty(scene, name, purchase)
  const cardId = chooseCard(scene, name, purchase.card)
  scene.guest(name).phones[phone] = await read(scene, name, party, cardId)
}

/** What the app does when a price changes, and every few minutes. */
export async function readAgain(scene: EventScene, name: string, phone: number) {
  const {phones} = scene.guest(name)
  const reading = phones[phone]
  if (reading) phones[phone] = await read(scene, name, reading.party, reading.paymentMethodId)
}

export async function pressLater(scene: EventScene, name: string, phone: number, bank: BankAnswer) {
  const {phones} = scene.guest(name)
  const reading = phones[phone]
  phones[phone] = undefined
  if (reading && !scene.isOver()) await press(scene, name, reading, bank)
}

export async function answerBank(scene: EventScene, name: string, answer: BankAnswer) {
  const guest = scene.guest(name)
  const {database} = scene.world
  const {asked} = guest
  const intent = asked && readIntent(database, asked.intentId)
  if (!asked || !intent) return
  scene.buyer = name
  guest.asked = undefined
  const before = heldBy(scene, name)
  const {status} = authenticateIntent(database, intent, answer === 'yes')
  // The device reads of a purchase that was given up meanwhile.
  if (isGood(status)) await finish(scene, {before, name, reading: asked})
}

const heldBy = (scene: EventScene, name: string) =>
  scene.read<string>(`eventHolds/${scene.eventId}/${name}/intentId`)

const totalOf = ({fee, guests, own}: Told) =>
  Object.values(guests).reduce((total, price) => total + price, own + fee)

type Press = {before: string | null; name: string; reading: Reading}

/** Only this answer says that somebody is registered. */
async function finish(scene: EventScene, {before, name, reading}: Press) {
  const {intentId, party, told} = reading
  const guest = scene.guest(name)
  const {refused} = await scene.act(name, 'events-saveEventPayment', {...party, intentId})
  if (refused) return
  scene.promise('who reads that they are registered is', scene.isComing(name), name)
  const held = heldBy(scene, name)
  // They had paid for the same party on their other phone.
  if (held === before) {
    const known = guest.told && totalOf(guest.told)
    const isRead = !known || known <= totalOf(told)
    scene.promise('nobody is thanked for less than they pay', isRead, `${name}: ${known}`)
    return
  }
  const isFree = held === null || held === 'none'
  if (isFree) {
    Object.assign(guest, {isFree, told: undefined})
    return
  }
  const isCharge = readIntent(scene.world.database, held)?.purpose?.isCharge === true
  scene.promise('a press pays the total above it', held === intentId || isCharge, name)
  scene.promise('only the total that was read last is paid', guest.lastRead === intentId, name)
  Object.assign(guest, {
    hostedAt: undefined,
    isFree: false,
    isLate: false,
    outsideSince: undefined,
    redatedAt: undefined,
    told: {
      ...told,
      // Who waits is told no day.
      until: scene.listPlaced().includes(name) ? told.until : 0,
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

/** “Edit registration”: whoever has to pay for the new party reads what it costs. */
export async function changeParty(
  scene: EventScene,
  name: string,
  {card, change}: {card: ChosenCard; change: PartyChange},
) {
  const known = scene.answerOf(name)
  if (!scene.isComing(name) || !known.registrationTypeId || scene.isOver()) return
  const party = {
    guests: changeGuests(known, change),
    registrationTypeId: known.registrationTypeId,
  }
  const hadPlace = scene.listPlaced().includes(name)
  const prices = Object.entries(priceGuests(scene, name, party))
  const isKnown = (id: string) => known.guests?.[id] !== undefined
  const {refused} = await scene.answer(name, 'yes', party)
  const isDue = refused === 'payment-required'
  if (isDue) {
    const reading = await read(scene, name, party, chooseCard(scene, name, card))
    if (reading) await press(scene, name, reading, 'yes')
  } else if (!refused) {
    const isPaidFor = scene.isHost(name) || prices.every(([id, price]) => !price || isKnown(id))
    scene.promise('a new guest is paid for', isPaidFor, name)
  }
  const isLarger = scene.countGuests(name) > Object.keys(known.guests ?? {}).length
  const {closed} = scene.event?.registrationTypes?.[known.registrationTypeId] ?? {}
  const isTakenIn = isLarger && closed === true && !scene.isHost(name)
  scene.promise('a closed ticket takes nobody new', !isTakenIn, name)
  const keepsPlace =
    !hadPlace || isLarger || scene.isHost(name) || scene.listPlaced().includes(name)
  scene.promise('a party that is no larger keeps its place', keepsPlace, name)
  const isSame = change === 'renames a guest' && Object.keys(known.guests ?? {}).length > 0
  scene.promise('a renamed guest stays the same', !isDue || !isSame, name)
}

export async function cancel(scene: EventScene, name: string) {
  const {isFree, isGone, placedSince, told} = scene.guest(name)
  const isUsed = isGone || scene.answerOf(name).checkedIn || scene.isOver() || scene.event?.canceled
  const isInTime = !placedSince || clock.time < (told?.until ?? 0)
  const mayCancel = scene.isComing(name) && !isFree && !isUsed && isInTime
  const owed = scene.debtsOf(name).length
  const {checkedIn} = scene.answerOf(name)
  const {refused} = await scene.answer(name, '')
  const isKept = !refused || !mayCancel
  scene.promise('people can cancel as long as they were told', isKept, `${name}: ${refused}`)
  // Hosts may take anybody off, themselves too.
  const isBound = owed > 0 && checkedIn === true && !scene.isHost(name)
  const isLetOff = isBound && scene.debtsOf(name).length === 0
  scene.promise('who was there still owes it', !isLetOff, name)
}
