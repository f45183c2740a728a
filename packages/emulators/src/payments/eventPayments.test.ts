import {DAY, HOUR, MINUTE} from '../durations.ts'
import type {Attendance, EventRecord} from '../events/eventRecords.ts'
import type {EventPayment} from '../events/prices.ts'
import {saveEvent} from '../events/saveEvent.ts'
import {openTestWorld} from '../testWorld.ts'
import {processEventPayments} from './eventPayments.ts'
import {
  cancelIntent,
  confirmIntent,
  createPaymentMethod,
  findIntents,
  refundIntent,
} from './provider/provider.ts'
import {findTestCard} from './provider/testCards.ts'

const group = 'sample-runners'
const [leader, member, other] = ['sample-leader', 'sample-member', 'sample-neighbour-07']

let {call: callFunction, printed, world} = openTestWorld()
beforeEach(() => {
  ;({call: callFunction, printed, world} = openTestWorld())
})
afterEach(() => jest.restoreAllMocks())

type Answer = {
  intentId?: string
  eventPrice?: {basePriceInCents: number; priceInCents: number}
  paymentIntentClientSecret?: string
  setupIntentClientSecret?: string
}
type Paid = {amountInCents: number; eventId?: string}

const call = (userId: string, name: string, data: object) =>
  callFunction<Answer>(userId, name, {eventId: 'event', registrationTypeId: 'ticket', ...data})

const discountOfMember = `communityRoles/${group}/sample-captains/benefits/eventDiscountPercent`

const storeEvent = (fields: EventRecord = {}) =>
  saveEvent(world.database, 'event', {
    billingCutoffHours: -1,
    communityId: group,
    currency: 'usd',
    hostUserIds: {[leader]: true},
    name: 'Event',
    registrationTypes: {
      free: {order: 2},
      ticket: {cap: 3, guestSettings: {max: 2, priceInCents: 500}, order: 1, priceInCents: 1000},
    },
    timestamp: Date.now() + 30 * DAY,
    ...fields,
  })

const newCard = (number = '4242424242424242') =>
  createPaymentMethod(world.database, {
    ...findTestCard(number)!,
    expiresMonth: 12,
    expiresYear: 2040,
    last4: number.slice(-4),
  }).id

const startCheckout = (userId: string, data: object = {}) =>
  call(userId, 'stripe-createEventPaymentIntent', {paymentMethodId: newCard(), ...data})

/** Confirms an intent with its client secret, as the app does. */
const confirm = (answer: Answer, paymentMethodId = newCard()) => {
  const secret = answer.paymentIntentClientSecret ?? answer.setupIntentClientSecret
  const [intent] = findIntents(world.database, each => each.secret === secret)
  return confirmIntent(world.database, intent!, {paymentMethodId})
}
const register = async (userId: string, data: object = {}, card = newCard()) => {
  confirm(await startCheckout(userId, data), card)
  return call(userId, 'events-saveEventPayment', data)
}
const leave = (userId: string, by = userId) =>
  call(by, 'events-updateOneRsvp', {registrationTypeId: '', rsvpStatus: '', userId})

const read = <T>(path: string) => world.database.read<T>(path)
const goingOf = (userId: string) => read<Attendance>(`eventAttendance/v2/event/${userId}`)?.going
const paymentOf = (userId: string) =>
  read<EventPayment>(`stripe/eventPayments/${group}/event/${userId}`)
const amounts = (userId: string) =>
  Object.values(read<Record<string, Paid>>(`stripe/userPayments/${userId}`) ?? {})
    .filter(({eventId}) => eventId === 'event')
    .map(({amountInCents}) => amountInCents)

it('registers and charges a party once, even if requests are repeated', async () => {
  storeEvent()
  const guests = {ann: {fullName: 'Ann', order: 1}}
  const first = await startCheckout(member, {guests})
  expect(first.eventPrice).toMatchObject({basePriceInCents: 1000, priceInCents: 1500})
  expect(await startCheckout(member, {guests})).toEqual(first)
  expect(goingOf(member)).toBeUndefined()
  confirm(first)
  confirm(first)
  expect(goingOf(member)).toBe('yes')
  expect(amounts(member)).toEqual([1500])
  expect(paymentOf(member)).toMatchObject({priceInCents: 1000, status: 'paid'})
  const again = await startCheckout(member, {guests})
  expect(again.paymentIntentClientSecret ?? again.setupIntentClientSecret).toBeUndefined()
  expect(again.eventPrice?.priceInCents).toBe(0)
  // After the charge, only hosts can change the registration, with a refund.
  expect(await leave(member)).toEqual({error: 'already-paid'})
  const removeGuest = {guests: {ann: null}, rsvpStatus: 'yes', userId: member}
  expect(await call(member, 'events-updateOneRsvp', removeGuest)).toEqual({error: 'already-paid'})
  await leave(member, leader)
  expect(printed.join()).toContain('Your payment is refunded')
  expect(amounts(member).toSorted()).toEqual([-1500, 1500])
  expect(paymentOf(member)).toBeNull()
})

it('registers a user whose payment Stripe hasn’t reported yet, and charges them once', async () => {
  storeEvent()
  const {intentId = ''} = await startCheckout(member)
  // Changes the payment without calling the triggers, which stand for webhooks.
  const intent = read<object>(`paymentProvider/intents/${intentId}`)!
  Object.assign(intent, {paymentMethodId: newCard(), status: 'requires_capture'})
  for (const _ of [1, 2]) await call(member, 'events-saveEventPayment', {intentId})
  expect([goingOf(member), amounts(member)]).toEqual(['yes', [1000]])
})

it('keeps the paid place of a user whom a host checked in during the checkout, if that is undone', async () => {
  storeEvent({timestamp: Date.now()})
  const checkout = await startCheckout(member)
  const checkIn = (checkedIn: boolean) =>
    call(leader, 'events-checkInAttendee', {checkedIn, userId: member})
  await checkIn(true)
  confirm(checkout)
  await checkIn(false)
  expect([goingOf(member), amounts(member)]).toEqual(['yes', [1000]])
})

it('charges the other guests if one record is invalid', async () => {
  storeEvent({billingCutoffHours: 24})
  for (const userId of [member, other]) await register(userId)
  world.database.write({[`eventHolds/event/${member}/intentId`]: 'not an id.'})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29 * DAY + HOUR)
  expect(() => processEventPayments(world)).toThrow('Invalid path')
  expect(amounts(other)).toEqual([1000])
})

it.each([
  ['immediately', -1],
  ['on the billing day', 24],
])('charges the agreed price %s, even if it has changed', async (_, cutoff) => {
  storeEvent({billingCutoffHours: cutoff})
  world.database.write({[discountOfMember]: 0.2})
  const first = await startCheckout(member)
  world.database.write({
    'events/v2/event/registrationTypes/ticket/priceInCents': 2000,
    [discountOfMember]: 0.5,
  })
  confirm(first)
  expect(paymentOf(member)).toMatchObject({discountPercent: 0.2})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect(amounts(member)).toEqual([800])
  expect(paymentOf(member)).toMatchObject({priceInCents: 800, status: 'paid'})
  expect((await startCheckout(other)).eventPrice?.priceInCents).toBe(2000)
})

it('asks the user to agree to new prices, even if the total is the same', async () => {
  storeEvent()
  const guests = {ann: {fullName: 'Ann', order: 1}}
  const first = await startCheckout(member, {guests})
  const ticket = 'events/v2/event/registrationTypes/ticket'
  world.database.write({
    [`${ticket}/guestSettings/priceInCents`]: 1000,
    [`${ticket}/priceInCents`]: 500,
  })
  const second = await startCheckout(member, {guests})
  expect(second.eventPrice?.priceInCents).toBe(first.eventPrice?.priceInCents)
  confirm(second)
  expect(paymentOf(member)).toMatchObject({
    guestPrices: {ann: {priceInCents: 1000}},
    priceInCents: 500,
  })
})

it('accepts only the confirmation of the latest total', async () => {
  storeEvent({billingCutoffHours: 24})
  await saveCard(member)
  const paymentMethodId = read<string>(`stripe/users/${member}/paymentMethod/id`)
  const first = await startCheckout(member, {paymentMethodId})
  world.database.write({'events/v2/event/registrationTypes/ticket/priceInCents': 400})
  const second = await startCheckout(member, {paymentMethodId})
  const confirmRegistration = ({intentId}: Answer) =>
    call(member, 'events-saveEventPayment', {intentId})
  const refusal = {details: {reason: 'total-outdated'}}
  await expect(confirmRegistration(first)).rejects.toMatchObject(refusal)
  // A payment sheet or a bank's page may still be open for it.
  expect(confirm(first).status).toBe('canceled')
  expect(goingOf(member)).toBeUndefined()
  await confirmRegistration(second)
  advanceToBillingDay()
  expect(amounts(member)).toEqual([400])
})

it.each([
  ['before', 24],
  ['after', -1],
])('confirms only the registered total, %s the card is charged', async (_, cutoff) => {
  storeEvent({billingCutoffHours: cutoff})
  const alone = await startCheckout(member)
  const together = await startCheckout(member, ann)
  confirm(together)
  const confirmRegistration = ({intentId}: Answer) =>
    call(member, 'events-saveEventPayment', {intentId})
  await expect(confirmRegistration(alone)).rejects.toMatchObject({
    details: {reason: 'total-outdated'},
  })
  expect(await startCheckout(member)).toMatchObject({registeredPrice: {priceInCents: 1500}})
  // The request is repeated after a lost response.
  expect(await confirmRegistration(together)).toEqual({})
})

it('applies a price set by a host only to the same ticket type', async () => {
  storeEvent({billingCutoffHours: 24})
  world.database.write({
    'events/v2/event/registrationTypes/vip': {guestSettings: {max: 2}, priceInCents: 3000},
    [discountOfMember]: 0.5,
  })
  await register(member)
  const price = {priceInCentsOverride: 400, userId: member}
  await call(leader, 'events-updatePriceForAttendee', price)
  expect((await startCheckout(member, ann)).eventPrice?.basePriceInCents).toBe(400)
  await register(member, {registrationTypeId: 'vip'})
  const together = await startCheckout(member, {...ann, registrationTypeId: 'vip'})
  expect(together.eventPrice?.basePriceInCents).toBe(1500)
})

it('applies a price that a host has set for an interested user', async () => {
  storeEvent({priceInCents: 2000, registrationTypes: undefined})
  const interested = {registrationTypeId: 'interested', rsvpStatus: 'maybe', userId: member}
  await call(member, 'events-updateOneRsvp', interested)
  const price = {priceInCentsOverride: 500, userId: member}
  await call(leader, 'events-updatePriceForAttendee', price)
  const checkout = await startCheckout(member, {registrationTypeId: 'going'})
  expect(checkout.eventPrice?.priceInCents).toBe(500)
})

it('requires payment for new guests, except those added by hosts', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member, ann)
  const answer = (by: string, guests: object) =>
    call(by, 'events-updateOneRsvp', {guests, rsvpStatus: 'yes', userId: member})
  const readPlaceSince = () => read(`eventAttendance/v2/event/${member}/timestampLastModified`)
  const placeSince = readPlaceSince()
  const replaced = {ann: null, ben: {fullName: 'Ben'}}
  expect(await answer(member, {ann: {fullName: 'Anna'}})).toEqual({})
  expect(await answer(member, replaced)).toEqual({error: 'payment-required'})
  expect((await startCheckout(member, {guests: replaced})).eventPrice?.priceInCents).toBe(1500)
  expect(await answer(leader, replaced)).toEqual({})
  expect(readPlaceSince()).toBe(placeSince)
  advanceToBillingDay()
  expect(amounts(member)).toEqual([1000])
})

it('charges no service fee that hosts started passing on after the user agreed', async () => {
  storeEvent({absorbFees: true, billingCutoffHours: 24})
  await register(member, ann)
  storeEvent({absorbFees: false, billingCutoffHours: 24})
  await removeGuest()
  advanceToBillingDay()
  expect(amounts(member)).toEqual([1000])
})

it('doesn’t change the currency after a user has seen a price', async () => {
  storeEvent({billingCutoffHours: 24})
  const sellIn = (currency: string) =>
    call(leader, 'api-update', {type: 'event', updates: {currency}})
  await sellIn('eur')
  // The user can still pay the total that they see.
  expect((await startCheckout(member)).eventPrice).toMatchObject({currency: 'eur'})
  await expect(sellIn('jpy')).rejects.toMatchObject({details: {reason: 'currency-agreed'}})
})

it('lets a sold ticket become free if the other tickets have another currency', async () => {
  const euro = {currency: 'eur', order: 2, priceInCents: 2000}
  const registrationTypes = {euro, ticket: {currency: 'usd', order: 1, priceInCents: 1000}}
  storeEvent({billingCutoffHours: 24, registrationTypes})
  await register(member)
  const free = {euro, ticket: {currency: '', order: 1, priceInCents: 0}}
  await call(leader, 'api-update', {
    type: 'event',
    updates: {currency: 'eur', registrationTypes: free},
  })
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect([goingOf(member), amounts(member)]).toEqual(['yes', []])
})

it('charges each user in the currency of their ticket, also if a host lowers the price', async () => {
  const guestSettings = {priceInCents: 700}
  const registrationTypes = {
    euro: {currency: 'eur', guestSettings, priceInCents: 2000},
    ticket: {currency: 'mxn', priceInCents: 20_000},
  }
  storeEvent({billingCutoffHours: 24, currency: 'mxn', registrationTypes})
  const guests = {ann: {fullName: 'Ann', order: 1}}
  await register(member, {guests, registrationTypeId: 'euro'})
  await register(other)
  await call(leader, 'events-updatePriceForAttendee', {priceInCentsOverride: 500, userId: member})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect([amounts(member), amounts(other)]).toEqual([[1200], [20_000]])
  expect([paymentOf(member)?.currency, paymentOf(other)?.currency]).toEqual(['eur', 'mxn'])
})

it('doesn’t charge a user who becomes a host, until they stop hosting', async () => {
  const event = {billingCutoffHours: 24, timestamp: Date.now() + 30 * DAY}
  storeEvent(event)
  confirm(await startCheckout(member))
  storeEvent({...event, hostUserIds: {[leader]: true, [member]: true}})
  jest.spyOn(Date, 'now').mockReturnValue(event.timestamp - MINUTE)
  processEventPayments(world)
  storeEvent(event)
  expect(printed.join()).toContain('You no longer host this event, and keep your place')
  expect(amounts(member)).toEqual([])
  jest.spyOn(Date, 'now').mockReturnValue(event.timestamp + DAY)
  processEventPayments(world)
  expect(amounts(member)).toEqual([1000])
})

it('charges the agreed fee, even if the group’s currency has changed', async () => {
  const currency = `communityProfiles/${group}/presentmentCurrency`
  storeEvent({absorbFees: false, billingCutoffHours: 24})
  world.database.write({[currency]: 'usd'})
  const first = await startCheckout(member)
  expect(first.eventPrice?.priceInCents).toBe(1148)
  confirm(first)
  world.database.write({[currency]: 'cop'})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect(amounts(member)).toEqual([first.eventPrice?.priceInCents])
})

it('shows hosts the charged prices, fee and guests', async () => {
  storeEvent({absorbFees: false, billingCutoffHours: 24})
  const guests = {ann: {fullName: 'Ann', order: 1}, bo: {fullName: 'Bo', order: 2}}
  await register(member, {guests})
  const without = {guests: {ann: null}, rsvpStatus: 'yes', userId: member}
  expect(await call(member, 'events-updateOneRsvp', without)).toEqual({})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  const {feeInCents = 0, guestPrices, priceInCents} = paymentOf(member) ?? {}
  expect([guestPrices, priceInCents]).toEqual([{bo: {priceInCents: 500}}, 1000])
  expect(amounts(member)).toEqual([feeInCents + 1500])
})

it('keeps a place free if the user had a full discount, even after they lose the role', async () => {
  storeEvent()
  world.database.write({[discountOfMember]: 1})
  const join = () => call(member, 'events-updateOneRsvp', {rsvpStatus: 'yes', userId: member})
  await join()
  expect(paymentOf(member)).toMatchObject({discountPercent: 1, priceInCents: 1000})
  world.database.write({[discountOfMember]: null})
  const guests = {ann: {fullName: 'Ann', order: 1}}
  expect((await startCheckout(member, {guests})).eventPrice?.priceInCents).toBe(500)
  await leave(member)
  expect(paymentOf(member)).toBeNull()
  expect((await startCheckout(member)).eventPrice?.priceInCents).toBe(1000)
  expect(amounts(member)).toEqual([])
})

it('keeps sold ticket types and their payments when the ticket types change', async () => {
  storeEvent({billingCutoffHours: 24, priceInCents: 2000, registrationTypes: undefined})
  await register(member, {registrationTypeId: 'going'})
  const sell = (registrationTypes: object) =>
    call(leader, 'api-update', {type: 'event', updates: {registrationTypes}})
  await sell({vip: {name: 'VIP', order: 1, priceInCents: 3000}})
  // Another host's form was opened before this change.
  await sell({child: {name: 'Child', order: 1}})
  const typeId = read<Attendance>(`eventAttendance/v2/event/${member}`)?.registrationTypeId
  expect(read('events/v2/event/registrationTypes')).toMatchObject({
    child: {},
    [String(typeId)]: {closed: true, name: 'Going'},
    vip: {},
  })
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect(amounts(member)).toEqual([2000])
})

it('doesn’t let a user leave after their guests were charged', async () => {
  storeEvent()
  world.database.write({[discountOfMember]: 1})
  await register(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  expect(amounts(member)).toEqual([500])
  expect(await leave(member)).toEqual({error: 'already-paid'})
})

it('reserves places for ten minutes during checkout', async () => {
  storeEvent()
  const guests = {ann: {fullName: 'Ann'}, ben: {fullName: 'Ben'}}
  const first = await startCheckout(member, {guests})
  await expect(startCheckout(other)).rejects.toMatchObject({message: 'registration-closed'})
  const later = Date.now() + 11 * MINUTE
  jest.spyOn(Date, 'now').mockReturnValue(later)
  processEventPayments(world)
  await register(other)
  expect(goingOf(other)).toBe('yes')
  expect(confirm(first).status).toBe('canceled')
  await expect(call(member, 'events-saveEventPayment', {guests})).rejects.toMatchObject({
    code: 'failed-precondition',
  })
  expect(goingOf(member)).toBeUndefined()
})

it('reserves no places without a card, and doesn’t extend reservations', async () => {
  storeEvent()
  const guests = {ann: {fullName: 'Ann'}, ben: {fullName: 'Ben'}}
  await expect(startCheckout(member, {guests, paymentMethodId: 'none'})).rejects.toThrow(
    'Choose a card',
  )
  expect(await startCheckout(other)).toHaveProperty('paymentIntentClientSecret')
  const now = Date.now()
  jest.spyOn(Date, 'now').mockReturnValue(now + 9 * MINUTE)
  await startCheckout(other, {guests})
  jest.spyOn(Date, 'now').mockReturnValue(now + 11 * MINUTE)
  expect(await startCheckout(member, {guests})).toHaveProperty('paymentIntentClientSecret')
})

it('charges on the billing day, except users who left before', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member)
  world.database.write({[`userSettings/${other}/email`]: 'other@example.com'})
  await register(other, {}, newCard('4000000000000341'))
  expect(paymentOf(member)).toMatchObject({registrationTypeId: 'ticket', status: 'scheduled'})
  await leave(member)
  expect(paymentOf(member)).toBeNull()
  await register(member)
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  processEventPayments(world)
  expect(amounts(member)).toEqual([1000])
  // A declined charge stays as a debt, which can be paid with another card.
  expect(paymentOf(other)?.status).toBe('error')
  expect(printed.join()).toMatch(/E-mail to [^:]*: Event: Your payment .* is past due/)
  const [paymentId] = Object.keys(read<object>(`stripe/incompletePayments/${other}`) ?? {})
  const [charge] = findIntents(world.database, ({purpose}) => purpose?.paymentId === paymentId)
  confirmIntent(world.database, charge!, {paymentMethodId: newCard()})
  expect(paymentOf(other)?.status).toBe('paid')
  expect(amounts(other)).toEqual([1000])
})

it('charges nobody before the agreed cancellation deadline', async () => {
  const now = Date.now()
  const start = now + 30 * DAY
  storeEvent({billingCutoffHours: 24, timestamp: start})
  await register(member)
  const processAt = (time: number) => {
    jest.spyOn(Date, 'now').mockReturnValue(time)
    processEventPayments(world)
    return amounts(member)
  }
  // Even if the event was moved to an earlier day for a while.
  storeEvent({billingCutoffHours: 24, timestamp: now + DAY})
  storeEvent({billingCutoffHours: 29 * 24, timestamp: start})
  expect(processAt(start - DAY - MINUTE)).toEqual([])
  expect(processAt(start - DAY)).toEqual([1000])
})

it.each([
  ['until the start', 20, 20],
  ['for 12 hours if the start is sooner', 1, 12],
])(
  'notifies users who can cancel after an event was moved earlier: %s',
  async (_, startsIn, hours) => {
    const now = Date.now()
    const processAt = (time: number) => {
      jest.spyOn(Date, 'now').mockReturnValue(time)
      processEventPayments(world)
    }
    storeEvent({billingCutoffHours: 24})
    await register(member)
    await register(other)
    processAt(now)
    storeEvent({billingCutoffHours: 24, timestamp: now + startsIn * HOUR})
    expect(printed.at(-1)).toContain('You can cancel with a full refund before')
    const notices = printed.length
    processAt(now + hours * HOUR - MINUTE)
    expect(printed.length).toBe(notices)
    expect(await leave(member)).toEqual({})
    // Users who checked in can no longer cancel.
    world.database.write({[`eventAttendance/v2/event/${other}/checkedIn`]: true})
    expect(await leave(other)).toEqual({error: 'already-paid'})
    expect(amounts(other)).toEqual([])
    processAt(now + hours * HOUR)
    expect([amounts(member), amounts(other)]).toEqual([[], [1000]])
  },
)

it('charges nobody before a day that a notice has named, even if the event moves again', async () => {
  const now = Date.now()
  storeEvent({billingCutoffHours: 24})
  await register(member)
  storeEvent({billingCutoffHours: 24, timestamp: now + 20 * HOUR})
  const notices = printed.length
  storeEvent({billingCutoffHours: 24, timestamp: now + HOUR})
  expect(printed.slice(notices).join()).not.toContain('refund before')
  jest.spyOn(Date, 'now').mockReturnValue(now + 19 * HOUR)
  processEventPayments(world)
  expect(amounts(member)).toEqual([])
})

it('mails users once about an earlier date and their new deadline', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member)
  printed.length = 0
  const updates = {notificationMode: 'rsvpedOnly', timestamp: Date.now() + HOUR}
  await call(leader, 'api-update', {type: 'event', updates})
  expect(printed.filter(line => line.startsWith('E-mail'))).toEqual([
    expect.stringContaining('You can cancel with a full refund before'),
  ])
})

it('updates the deadline in the user’s Activity without a push when the event moves to a later day', async () => {
  const now = Date.now()
  storeEvent({billingCutoffHours: 24})
  await register(member)
  storeEvent({billingCutoffHours: 24, timestamp: now + 10 * DAY})
  const expectDay = (days: number) =>
    expect(read(`inbox/notifications/${member}/payment_event/body`)).toContain(
      new Date(now + days * DAY).toLocaleDateString('en-US', {
        day: 'numeric',
        month: 'short',
        timeZone: 'UTC',
      }),
    )
  expectDay(10)
  const notices = printed.length
  storeEvent({billingCutoffHours: 24, timestamp: now + 20 * DAY})
  expectDay(19)
  storeEvent({billingCutoffHours: 24, timestamp: now + 90 * DAY})
  expectDay(89)
  expect(printed.length).toBe(notices)
  // The latest deadline counts, even if the event moves to an earlier day again.
  storeEvent({billingCutoffHours: 24, timestamp: now + 60 * DAY})
  const push = printed.findLast(line => line.startsWith('Notice to'))
  // The second line contains the new start.
  expect(push).toMatch(/This event was moved to an earlier time.*\n\w+, \w+ \d+/)
})

it('notifies users who leave the group of upcoming charges', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member)
  await register(other)
  const remove = (memberId: string) =>
    call(memberId, 'api-remove', {communityId: group, type: 'communityMember'})
  await remove(member)
  expect(printed.join()).toMatch(/E-mail to [^:]*: Event: .*Your card is charged on/)
  const notices = printed.length
  await call(leader, 'members-banMember', {communityId: group, memberId: other})
  expect(printed.slice(notices).join()).not.toContain('charged')
})

it('announces no refund or charge to users whose place is free by now', async () => {
  const event = {billingCutoffHours: 24}
  const setPrice = (userId: string, priceInCentsOverride: number) =>
    call(leader, 'events-updatePriceForAttendee', {priceInCentsOverride, userId})
  storeEvent(event)
  for (const userId of [member, other]) {
    await register(userId)
    await setPrice(userId, 0)
  }
  printed.length = 0
  const timestamp = Date.now() + 2 * DAY
  storeEvent({...event, timestamp})
  await call(other, 'api-remove', {communityId: group, type: 'communityMember'})
  expect(printed.join()).not.toMatch(/refund|charged/)
  // Nobody was told about a charge, so a higher price doesn't apply to users who left, or after the start.
  await expect(setPrice(other, 1000)).rejects.toMatchObject({details: {reason: 'price-agreed'}})
  jest.spyOn(Date, 'now').mockReturnValue(timestamp + MINUTE)
  processEventPayments(world)
  await expect(setPrice(member, 1000)).rejects.toMatchObject({details: {reason: 'price-agreed'}})
})

it('notifies banned users of an upcoming charge for a past event', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member)
  // The event moved to before the deadline, which gives them time to cancel.
  storeEvent({billingCutoffHours: 24, timestamp: Date.now() - DAY / 2})
  await call(leader, 'members-banMember', {communityId: group, memberId: member})
  expect(printed.at(-1)).toContain(
    'You keep your place here, even if you are no longer in the group',
  )
})

it('never charges more than the agreed price, whatever hosts change', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  const setPrice = (priceInCentsOverride: number, guestId?: string) =>
    call(leader, 'events-updatePriceForAttendee', {guestId, priceInCentsOverride, userId: member})
  const refusal = {details: {reason: 'price-agreed'}}
  await expect(setPrice(1001)).rejects.toMatchObject(refusal)
  await expect(setPrice(501, 'ann')).rejects.toMatchObject(refusal)
  await setPrice(700)
  await setPrice(1000)
  storeEvent({absorbFees: false, billingCutoffHours: 24})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect(amounts(member)).toEqual([1500])
})

it('charges users on the waitlist when they get a place', async () => {
  storeEvent({attendanceCapacity: 1})
  await register(other)
  await register(member)
  expect([amounts(other), amounts(member)]).toEqual([[1000], []])
  await leave(other, leader)
  expect(amounts(member)).toEqual([1000])
})

it.each([
  ['doesn’t charge a user who got a place after the start', 'later', 30 * MINUTE, HOUR, []],
  ['charges a user who got a place before the start', 'earlier', -2 * DAY, -3 * DAY, [1000]],
])('%s, even if the event then moves to a %s day', async (_, _to, placeAt, moved, charged) => {
  const start = Date.now() + 30 * DAY
  const event = {attendanceCapacity: 1, billingCutoffHours: 24}
  storeEvent({...event, timestamp: start})
  await register(other)
  await register(member)
  const processAt = (time: number) => {
    jest.spyOn(Date, 'now').mockReturnValue(time)
    processEventPayments(world)
  }
  processAt(start + placeAt)
  storeEvent({...event, attendanceCapacity: 2, timestamp: start})
  const isNotifiedOfLatePlace = printed.join().includes('charged only if you are checked in')
  expect(isNotifiedOfLatePlace).toBe(charged.length === 0)
  storeEvent({...event, attendanceCapacity: 2, timestamp: start + moved})
  processAt(start + placeAt + DAY)
  expect(amounts(member)).toEqual(charged)
})

describe('users who got a place after the start', () => {
  const checkIn = (checkedIn: boolean) =>
    call(leader, 'events-checkInAttendee', {checkedIn, userId: member})

  const getLatePlace = async (cardNumber?: string) => {
    storeEvent({attendanceCapacity: 1, billingCutoffHours: 24})
    await register(other)
    await register(member, {}, newCard(cardNumber))
    const startedEvent = {
      attendanceCapacity: 2,
      timestamp: Date.now() - MINUTE,
      timestampEnd: Date.now() + HOUR,
    }
    storeEvent({...startedEvent, attendanceCapacity: 1})
    storeEvent(startedEvent)
    expect(printed.at(-1)).toContain('charged only if you are checked in')
  }

  it('are charged at check-in, even if the event was moved, unless a host undoes it', async () => {
    await getLatePlace()
    await checkIn(true)
    expect(amounts(member)).toEqual([1000])
    expect(printed.at(-1)).not.toContain('refund before')
    await checkIn(false)
    expect(amounts(member).toSorted()).toEqual([-1000, 1000])
    await checkIn(true)
    expect(amounts(member).toSorted()).toEqual([-1000, 1000, 1000])
  })

  it('owe nothing if their card was declined at a check-in that a host undoes', async () => {
    await getLatePlace('4000000000000341')
    await checkIn(true)
    expect(paymentOf(member)?.status).toBe('error')
    await checkIn(false)
    expect(paymentOf(member)?.status).toBe('scheduled')
  })
})

it.each([
  ['the day', 24, /card is charged on .*, unless you cancel before/],
  ['that it is now', -1, /You have a place now\. Your card is charged\.$/m],
])('tells a user who gets a place %s of the charge', async (_, billingCutoffHours, text) => {
  storeEvent({attendanceCapacity: 1, billingCutoffHours})
  await register(other)
  await register(member)
  // Doesn't apply to charges.
  world.database.write({
    [`userSettings/${member}/notificationSettings/eventsUpdated`]: {enabled: false},
  })
  await leave(other, leader)
  expect(printed.find(line => /^Notice.*You have a place now/.test(line))).toMatch(text)
})

it('announces no charge to a user on the waitlist who becomes a host', async () => {
  storeEvent({attendanceCapacity: 1})
  await register(other)
  await register(member)
  storeEvent({attendanceCapacity: 1, hostUserIds: {[leader]: true, [member]: true}})
  expect(printed.at(-1)).toMatch(/You have a place now$/m)
})

it('charges a user who gets a place no earlier than the announced day', async () => {
  const now = Date.now()
  storeEvent({attendanceCapacity: 1, timestamp: now + 2 * DAY})
  await register(other)
  // Registered while users were charged immediately.
  await register(member)
  storeEvent({attendanceCapacity: 2, billingCutoffHours: 24, timestamp: now + 2 * DAY})
  storeEvent({attendanceCapacity: 2, billingCutoffHours: 200, timestamp: now + 2 * DAY})
  expect(amounts(member)).toEqual([])
  jest.spyOn(Date, 'now').mockReturnValue(now + DAY)
  processEventPayments(world)
  expect(amounts(member)).toEqual([1000])
})

it.each<[string, EventRecord]>([
  ['leave the waitlist', {attendanceCapacity: 1}],
  ['no longer host the event', {hostUserIds: {[leader]: true, [member]: true}}],
])(
  'charges users who %s by its start, even if an earlier notice has named a later day',
  async (_, fields) => {
    const now = Date.now()
    const move = (hours: number, changes: EventRecord = {}) =>
      storeEvent({
        attendanceCapacity: 2,
        billingCutoffHours: 24,
        timestamp: now + hours * HOUR,
        ...changes,
      })
    move(200)
    await register(other)
    await register(member)
    move(20)
    move(20, fields)
    move(13, fields)
    move(13)
    jest.spyOn(Date, 'now').mockReturnValue(now + 13 * HOUR)
    processEventPayments(world)
    expect(amounts(member)).toEqual([1000])
  },
)

it('doesn’t notify a free guest who was checked in of a lost place', async () => {
  storeEvent({attendanceCapacity: 2, timestamp: Date.now() - MINUTE})
  for (const userId of [other, member]) {
    await call(leader, 'events-updateOneRsvp', {rsvpStatus: 'yes', userId})
    world.database.write({[`eventAttendance/v2/event/${userId}/checkedIn`]: true})
  }
  printed.length = 0
  storeEvent({attendanceCapacity: 1, timestamp: Date.now() - MINUTE})
  expect(printed.join()).not.toContain('waitlist')
})

it('authorizes no payment for a user who loses the last place during checkout', async () => {
  storeEvent({attendanceCapacity: 1})
  const [first, second] = [await startCheckout(other), await startCheckout(member)]
  confirm(first)
  confirm(second)
  const held = findIntents(world.database, ({status}) => status === 'requires_capture')
  expect([held, amounts(member), paymentOf(member)?.status]).toEqual([[], [], 'scheduled'])
  await leave(other, leader)
  expect(amounts(member)).toEqual([1000])
})

it('refunds users who lose their place, and charges them again when they get another one', async () => {
  storeEvent({attendanceCapacity: 2, ownerId: leader})
  const discount = `communityRoles/${group}/sample-captains/benefits/eventDiscountPercent`
  const captain = `communityRoleMembers/${group}/sample-captains/${member}`
  world.database.write({[discount]: 0.5, [captain]: true})
  await register(other)
  await register(member)
  expect([amounts(other), amounts(member)]).toEqual([[1000], [500]])
  const changeCapacity = (attendanceCapacity: number) =>
    world.journal.runTransaction(() => storeEvent({attendanceCapacity, ownerId: leader}), leader)
  // The limit of notifications doesn't apply to payments.
  world.rateLimiter.consume('notificationsToOnePerson', `${leader} ${leader} ${member}`, 60)
  changeCapacity(1)
  expect(amounts(member).toSorted()).toEqual([-500, 500])
  expect(paymentOf(member)).toMatchObject({priceInCents: 1000, status: 'scheduled'})
  expect(printed.at(-1)).toContain('You are on the waitlist now')
  changeCapacity(2)
  processEventPayments(world)
  expect(amounts(member).toSorted()).toEqual([-500, 500, 500])
  expect(printed.at(-1)).toContain('You have a place now')
  storeEvent({attendanceCapacity: 1})
  expect(await leave(member)).toEqual({})
  expect(amounts(member).reduce((sum, amount) => sum + amount, 0)).toBe(0)
})

it('notifies users of a new place that they pay for, whatever else the host has sent them that day', async () => {
  storeEvent({ownerId: leader})
  await register(member)
  world.rateLimiter.consume('notificationsToOnePerson', `${leader} ${leader} ${member}`, 60)
  const updates = {location: 'Pier 7', notificationMode: 'rsvpedOnly'}
  await call(leader, 'api-update', {type: 'event', updates})
  expect(printed.join()).toMatch(/Notice to Kenji.*New place: Pier 7/)
})

it('lists refunds made in Stripe’s dashboard, and doesn’t charge a fully refunded place again', async () => {
  storeEvent()
  await register(member)
  const refund = (part?: number) => {
    const [charge] = findIntents(world.database, ({purpose}) => purpose?.eventId === 'event')
    refundIntent(world.database, charge!, part)
  }
  refund(300)
  expect([amounts(member), paymentOf(member)?.status]).toEqual([[1000, -300], 'paid'])
  refund()
  for (const attendanceCapacity of [0, 1]) {
    world.database.write({'events/v2/event/attendanceCapacity': attendanceCapacity})
  }
  expect([amounts(member), paymentOf(member)?.priceInCents]).toEqual([[1000, -300, -700], 0])
  expect(await leave(member)).toEqual({})
})

it('doesn’t show the refunded place of a deleted account as paid', async () => {
  storeEvent()
  await register(member)
  await callFunction(member, 'user-deleteAccount')
  const [charge] = findIntents(world.database, ({purpose}) => purpose?.eventId === 'event')
  refundIntent(world.database, charge!)
  expect(paymentOf(member)).toMatchObject({priceInCents: 0, status: 'scheduled'})
})

it('doesn’t charge users who are still on the waitlist after the event', async () => {
  storeEvent({attendanceCapacity: 1})
  await register(other)
  await register(member)
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * DAY)
  processEventPayments(world)
  await leave(other, leader)
  expect([amounts(member), paymentOf(member)]).toEqual([[], null])
})

it('refunds a canceled event, even if its date was in the past for a while', async () => {
  storeEvent({attendanceCapacity: 1})
  await register(other)
  await register(member)
  const waiting = paymentOf(member)
  storeEvent({attendanceCapacity: 1, timestamp: Date.now() - 335 * DAY})
  processEventPayments(world)
  storeEvent({attendanceCapacity: 1})
  expect(paymentOf(member)).toEqual(waiting)
  await call(leader, 'api-update', {type: 'event', updates: {canceled: true}})
  expect([amounts(other).toSorted(), amounts(member)]).toEqual([[-1000, 1000], []])
})

it('doesn’t refund an event that is over', async () => {
  storeEvent()
  await register(other)
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * DAY)
  processEventPayments(world)
  await leave(other, leader)
  expect(amounts(other)).toEqual([1000])
})

it.each([
  ['removed', () => leave(member, leader)],
  [
    'banned',
    () => callFunction(leader, 'members-banMember', {communityId: group, memberId: member}),
  ],
])('refunds a user who was %s after the event if it gets a new date', async (_, remove) => {
  storeEvent()
  await register(member)
  storeEvent({timestamp: Date.now() - DAY})
  processEventPayments(world)
  await remove()
  processEventPayments(world)
  expect(amounts(member)).toEqual([1000])
  printed.length = 0
  storeEvent({timestamp: Date.now() + 5 * DAY})
  expect(goingOf(member)).toBeUndefined()
  expect(amounts(member).toSorted()).toEqual([-1000, 1000])
  expect(printed.join().match(/Notice [^\n]*Your payment is refunded/g)).toHaveLength(1)
})

it('gives users time to cancel if they get a place only on the event’s new date', async () => {
  storeEvent({attendanceCapacity: 1})
  await register(other)
  await register(member)
  storeEvent({attendanceCapacity: 1, timestamp: Date.now() - DAY})
  processEventPayments(world)
  printed.length = 0
  const isCharged = (days: number) => {
    jest.spyOn(Date, 'now').mockReturnValue(Date.now() + days * DAY)
    processEventPayments(world)
    return amounts(member).length > 0
  }
  storeEvent({billingCutoffHours: 24, timestamp: Date.now() + 5 * DAY})
  expect(printed.join()).toContain('This event has a new date, and you keep your place')
  expect(isCharged(2)).toBe(false)
  // The announced day counts like the first one.
  storeEvent({billingCutoffHours: 24, timestamp: Date.now() + HOUR})
  expect(printed.join()).toContain('This event was moved to an earlier time')
  expect(isCharged(0.4)).toBe(false)
  expect(isCharged(0.1)).toBe(true)
})

it('refunds a banned user, and doesn’t charge a deleted account', async () => {
  storeEvent()
  await register(member)
  await call(leader, 'members-banMember', {communityId: group, memberId: member})
  expect([goingOf(member), amounts(member).toSorted()]).toEqual([undefined, [-1000, 1000]])
  expect(printed.join()).toContain('no longer registered for this event. Your payment is refunded')
  expect(read(`chatMembers/event/members/${member}`)).toBeNull()

  // A guest who isn't a member.
  storeEvent({requiresCommunitySignUp: false})
  const guest = 'sample-visitor'
  await register(guest)
  expect([goingOf(guest), read(`communityMembers/${group}/${guest}`)]).toEqual(['yes', null])
  await call(leader, 'members-banMember', {communityId: group, memberId: guest})
  expect([goingOf(guest), amounts(guest).toSorted()]).toEqual([undefined, [-1000, 1000]])

  storeEvent({billingCutoffHours: 24})
  await register(other)
  await call(other, 'user-deleteAccount', {})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect([goingOf(other), amounts(other)]).toEqual([undefined, []])
})

it('charges nothing for a canceled event', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member)
  storeEvent()
  await register(other)
  await call(leader, 'api-update', {type: 'event', updates: {canceled: true}})
  expect(amounts(other).reduce((sum, amount) => sum + amount, 0)).toBe(0)
  processEventPayments(world)
  expect([paymentOf(member), paymentOf(other)]).toEqual([null, null])
})

it.each([
  ['canceled', 'api-update', {updates: {canceled: true}}],
  ['deleted', 'api-remove', {}],
])('notifies users who paid of their refund when the event is %s', async (_, name, data) => {
  storeEvent()
  await register(member)
  await call(other, 'events-updateOneRsvp', {
    registrationTypeId: 'free',
    rsvpStatus: 'yes',
    userId: other,
  })
  await call(leader, name, {type: 'event', ...data})
  expect(amounts(member).toSorted()).toEqual([-1000, 1000])
  expect(printed.join()).toContain('This event was canceled. Your payment is refunded.')
  expect(printed.join()).toMatch(/This event was canceled\n/)
})

it.each([
  ['canceled', 'api-update', {updates: {canceled: true}}],
  ['deleted', 'api-remove', {}],
])(
  'tells users who would pay later that they pay nothing when the event is %s',
  async (_, name, data) => {
    storeEvent({billingCutoffHours: 24})
    await register(member)
    await call(leader, name, {type: 'event', ...data})
    expect(printed.join()).toContain('This event was canceled. You won’t be charged.')
    expect(amounts(member)).toEqual([])
  },
)

it.each([
  ['has begun', MINUTE],
  ['is over', DAY],
])('doesn’t let users leave with a debt once the event %s', async (_, later) => {
  storeEvent({billingCutoffHours: 1})
  await register(member, {}, newCard('4000000000000341'))
  const countDebts = () =>
    Object.values(read<object>(`stripe/incompletePayments/${member}`) ?? {}).length
  const before = countDebts()
  const start = Date.now() + 30 * DAY
  jest.spyOn(Date, 'now').mockReturnValue(start - 30 * MINUTE)
  processEventPayments(world)
  jest.spyOn(Date, 'now').mockReturnValue(start + later)
  processEventPayments(world)
  expect([paymentOf(member)?.status, countDebts()]).toEqual(['error', before + 1])
  const price = {priceInCentsOverride: 0, userId: member}
  await expect(call(leader, 'events-updatePriceForAttendee', price)).rejects.toThrow('declined')
  expect(await leave(member)).toEqual({error: 'already-paid'})
  expect(countDebts()).toBe(before + 1)
  // Hosts can remove them, which cancels the debt.
  await leave(member, leader)
  expect(countDebts()).toBe(before)
})

it('doesn’t let users leave with a debt after check-in, even before the start', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member, {}, newCard('4000000000000341'))
  advanceToBillingDay()
  await call(leader, 'events-checkInAttendee', {checkedIn: true, userId: member})
  expect(await leave(member)).toEqual({error: 'already-paid'})
  expect(paymentOf(member)?.status).toBe('error')
})

it.each([
  ['keeps', '4000000000000341', 'error'],
  ['charges', '4242424242424242', 'paid'],
])('%s a debt without a payment intent, depending on the saved card', async (_, number, status) => {
  storeEvent({billingCutoffHours: 24})
  await register(member)
  await call(member, 'stripe-createCustomer', {})
  const saved = await call(member, 'stripe-createSetupIntent', {})
  confirm(saved, newCard(number))
  const debts = `stripe/incompletePayments/${member}`
  const notificationPath = `inbox/notifications/${member}/payment_event`
  world.database.write({
    [`${debts}/old`]: {amountInCents: 1000, communityId: group, eventId: 'event', id: 'old'},
    [notificationPath]: {type: 'Payment_PendingPaymentCreated'},
    [`stripe/eventPayments/${group}/event/${member}/status`]: 'error',
  })
  const pay = () => call(member, 'stripe-processIncompletePayment', {paymentId: 'old'})
  const isPaid = status === 'paid'
  // The request is repeated after a lost response.
  const answers = await Promise.allSettled([pay(), pay()])
  expect(answers.map(answer => answer.status === 'fulfilled')).toEqual([isPaid, isPaid])
  expect(paymentOf(member)?.status).toBe(status)
  expect(amounts(member)).toEqual(isPaid ? [1000] : [])
  expect([read(`${debts}/old`), read(notificationPath)].every(value => value === null)).toBe(isPaid)
  await leave(member, leader)
  expect(amounts(member).reduce((sum, amount) => sum + amount, 0)).toBe(0)
  expect(read(`${debts}/old`)).toBeNull()
})

it('doesn’t register a user who deleted their account before the bank’s confirmation', async () => {
  storeEvent()
  const visitor = 'sample-visitor'
  const answer = await startCheckout(visitor)
  await callFunction(visitor, 'user-deleteAccount')
  confirm(answer)
  expect([goingOf(visitor), read(`userSettings/${visitor}`)]).toEqual([undefined, null])
})

const advanceToBillingDay = () => {
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
}
const saveCard = async (userId: string, number?: string) =>
  confirm(await call(userId, 'stripe-createSetupIntent', {}), newCard(number))

it.each([
  ['the card chosen for the event, even if another one is saved', '4242424242424242'],
  ['the saved card if the card chosen for the event is declined', '4000000000000341'],
])('charges %s', async (_, number) => {
  storeEvent({billingCutoffHours: 24})
  await saveCard(member, '4000000000009995')
  const readSavedCard = () => read(`stripe/users/${member}/paymentMethod`)
  const savedCard = readSavedCard()
  await register(member, {}, newCard(number))
  expect(readSavedCard()).toEqual(savedCard)
  await saveCard(member)
  advanceToBillingDay()
  expect([amounts(member), paymentOf(member)?.status]).toEqual([[1000], 'paid'])
  expect(printed.join()).not.toContain('past due')
})

it.each([
  ['guests', {guestSettings: {max: 2}, priceInCents: 1000}, [1089]],
  ['a party', {guestSettings: {max: 2}}, []],
])('charges nothing for %s whose price has changed to 0', async (_, ticket, charged) => {
  const event = {absorbFees: false, billingCutoffHours: 24}
  storeEvent(event)
  await register(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  const free = {priceInCents: 0}
  const guestSettings = {...ticket.guestSettings, ...free}
  storeEvent({...event, registrationTypes: {ticket: {...free, ...ticket, guestSettings}}})
  advanceToBillingDay()
  expect(amounts(member)).toEqual(charged)
})

it('cancels the debt of a declined charge when the ticket becomes free', async () => {
  const event = {billingCutoffHours: 24}
  storeEvent(event)
  await register(member, {}, newCard('4000000000000341'))
  advanceToBillingDay()
  const isOwed = () =>
    Object.values(read<Record<string, Paid>>(`stripe/incompletePayments/${member}`) ?? {}).some(
      ({eventId}) => eventId === 'event',
    )
  expect(isOwed()).toBe(true)
  storeEvent({...event, registrationTypes: {ticket: {priceInCents: 0}}})
  expect(isOwed()).toBe(false)
})

const ann = {guests: {ann: {fullName: 'Ann', order: 1}}}
const removeGuest = () =>
  call(member, 'events-updateOneRsvp', {guests: {ann: null}, rsvpStatus: 'yes', userId: member})
const makeGuestsFree = () =>
  world.database.write({
    'events/v2/event/registrationTypes/ticket/guestSettings/priceInCents': 0,
  })

it.each([
  ['less after guests are removed', 0, removeGuest, 1000, undefined],
  ['less when guests become free', 0, makeGuestsFree, 1000, {ann: {priceInCents: 0}}],
  ['the same amount after the event', DAY, makeGuestsFree, 1500, {ann: {priceInCents: 500}}],
])('after a declined charge, the user owes %s', async (_, later, change, owed, guestPrices) => {
  storeEvent({billingCutoffHours: 24})
  await register(member, ann, newCard('4000000000000341'))
  advanceToBillingDay()
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + later)
  processEventPayments(world)
  await change()
  const debts = read<Record<string, Paid>>(`stripe/incompletePayments/${member}`) ?? {}
  const [paymentId] = Object.keys(debts).filter(id => debts[id]?.eventId === 'event')
  expect(debts[paymentId!]?.amountInCents).toBe(owed)
  await saveCard(member)
  await call(member, 'stripe-processIncompletePayment', {paymentId})
  expect(amounts(member)).toEqual([owed])
  expect(paymentOf(member)).toMatchObject({priceInCents: 1000, status: 'paid'})
  expect(paymentOf(member)).toMatchObject({...(guestPrices && {guestPrices})})
  expect(paymentOf(member)?.feeInCents).toBeUndefined()
})

it('removes a debt that is canceled in Stripe’s dashboard', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member, {}, newCard('4000000000000341'))
  advanceToBillingDay()
  const [debt] = findIntents(
    world.database,
    ({purpose}) => purpose?.eventId === 'event' && purpose.isCharge === true,
  )
  const record = `stripe/incompletePayments/${member}/${debt?.purpose?.paymentId}`
  expect(read(record)).not.toBeNull()
  cancelIntent(world.database, debt!)
  expect([read(record), paymentOf(member)?.priceInCents]).toEqual([null, 0])
})

it('removes a deleted account with a debt when the event gets a new date', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member, {}, newCard('4000000000000341'))
  advanceToBillingDay()
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + DAY)
  processEventPayments(world)
  await callFunction(member, 'user-deleteAccount')
  expect(goingOf(member)).toBe('yes')
  storeEvent({billingCutoffHours: 24})
  expect(goingOf(member)).toBeUndefined()
})

it('charges nothing for guests added by a host', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member)
  await call(leader, 'events-updateOneRsvp', {...ann, rsvpStatus: 'yes', userId: member})
  advanceToBillingDay()
  expect(amounts(member)).toEqual([1000])
})

it('keeps a price that a host sets while the event’s date is in the past', async () => {
  storeEvent({billingCutoffHours: 24})
  await register(member)
  storeEvent({attendanceCapacity: 0, billingCutoffHours: 24, timestamp: Date.now() - DAY})
  processEventPayments(world)
  await call(leader, 'events-updatePriceForAttendee', {priceInCentsOverride: 400, userId: member})
  storeEvent({billingCutoffHours: 24})
  advanceToBillingDay()
  expect(amounts(member)).toEqual([400])
})

it('doesn’t charge a host who leaves the group', async () => {
  const event = {billingCutoffHours: 24, timestamp: Date.now() + 30 * DAY}
  storeEvent(event)
  await register(member)
  storeEvent({...event, hostUserIds: {[leader]: true, [member]: true}})
  advanceToBillingDay()
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  expect([goingOf(member), amounts(member)]).toEqual([undefined, []])
  expect(printed.join()).toContain('no longer registered')
})

it('doesn’t charge a deleted account for another place', async () => {
  storeEvent()
  await register(other)
  await register(member)
  await call(member, 'user-deleteAccount', {})
  const sumGroupPayments = () =>
    Object.values(read<Record<string, Paid>>(`stripe/communityPayments/${group}`) ?? {})
      .filter(({eventId}) => eventId === 'event')
      .reduce((sum, {amountInCents}) => sum + amountInCents, 0)
  expect(sumGroupPayments()).toBe(2000)
  storeEvent({attendanceCapacity: 1})
  storeEvent()
  expect([goingOf(member), sumGroupPayments()]).toEqual([undefined, 1000])
})

it('notifies users who leave the group that they are still on the waitlist', async () => {
  storeEvent({attendanceCapacity: 1})
  await register(other)
  await register(member)
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  expect(printed.at(-1)).toContain('stay on the waitlist')
})

it('lets users leave if they weren’t charged because their guests were removed', async () => {
  storeEvent({billingCutoffHours: 24})
  world.database.write({[discountOfMember]: 1})
  await register(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  const alone = {guests: {ann: null}, rsvpStatus: 'yes', userId: member}
  await call(member, 'events-updateOneRsvp', alone)
  advanceToBillingDay()
  expect(paymentOf(member)).toMatchObject({priceInCents: 0, status: 'scheduled'})
  await leave(member, leader)
  expect(printed.at(-1)).not.toContain('refunded')
})

it('registers the user if the price drops to 0 during checkout', async () => {
  storeEvent()
  await startCheckout(member)
  world.database.write({'events/v2/event/registrationTypes/ticket/priceInCents': 0})
  expect(await call(member, 'events-saveEventPayment', {})).toEqual({})
  expect(goingOf(member)).toBe('yes')
})

it('shows hosts that users who registered for free owe nothing', async () => {
  storeEvent({registrationTypes: {ticket: {name: 'Ticket'}}})
  await call(member, 'events-updateOneRsvp', {rsvpStatus: 'yes', userId: member})
  expect(paymentOf(member)).toBeNull()
  storeEvent()
  expect(paymentOf(member)).toMatchObject({priceInCents: 0})
})

it('doesn’t remove a paid guest, because only the whole party can be refunded', async () => {
  storeEvent()
  await register(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  const alone = {guests: {ann: null}, rsvpStatus: 'yes', userId: member}
  expect(await call(leader, 'events-updateOneRsvp', alone)).toEqual({error: 'already-paid'})
})
