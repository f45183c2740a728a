import {DAY, HOUR, MINUTE} from '../durations.ts'
import type {Attendance, EventRecord} from '../events/eventRecords.ts'
import type {EventPayment} from '../events/prices.ts'
import {saveEvent} from '../events/saveEvent.ts'
import {openTestWorld} from '../testWorld.ts'
import {processEventPayments} from './eventPayments.ts'
import {confirmIntent, createPaymentMethod, findIntents} from './provider/provider.ts'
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

const add = (fields: EventRecord = {}) =>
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

const begin = (userId: string, data: object = {}) =>
  call(userId, 'stripe-createEventPaymentIntent', {paymentMethodId: newCard(), ...data})

/** What the person's device does with the secret that it got. */
const confirm = (answer: Answer, paymentMethodId = newCard()) => {
  const secret = answer.paymentIntentClientSecret ?? answer.setupIntentClientSecret
  const [intent] = findIntents(world.database, each => each.secret === secret)
  return confirmIntent(world.database, intent!, {paymentMethodId})
}
const buy = async (userId: string, data: object = {}, card = newCard()) => {
  confirm(await begin(userId, data), card)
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

it('registers and charges a party once, however often it asks', async () => {
  add()
  const guests = {ann: {fullName: 'Ann', order: 1}}
  const first = await begin(member, {guests})
  expect(first.eventPrice).toMatchObject({basePriceInCents: 1000, priceInCents: 1500})
  expect(await begin(member, {guests})).toEqual(first)
  expect(goingOf(member)).toBeUndefined()
  confirm(first)
  confirm(first)
  expect(goingOf(member)).toBe('yes')
  expect(amounts(member)).toEqual([1500])
  expect(paymentOf(member)).toMatchObject({priceInCents: 1000, status: 'paid'})
  const again = await begin(member, {guests})
  expect(again.paymentIntentClientSecret ?? again.setupIntentClientSecret).toBeUndefined()
  expect(again.eventPrice?.priceInCents).toBe(0)
  // What was charged is changed by hosts alone, who give the money back.
  expect(await leave(member)).toEqual({error: 'already-paid'})
  const comeAlone = {guests: {ann: null}, rsvpStatus: 'yes', userId: member}
  expect(await call(member, 'events-updateOneRsvp', comeAlone)).toEqual({error: 'already-paid'})
  await leave(member, leader)
  expect(printed.join()).toContain('Your payment is refunded')
  expect(amounts(member).toSorted()).toEqual([-1500, 1500])
  expect(paymentOf(member)).toBeNull()
})

it.each([
  ['at once', -1],
  ['on the day of billing', 24],
])('charges %s what the payer was told, whatever the price is by then', async (_, cutoff) => {
  add({billingCutoffHours: cutoff})
  world.database.write({[discountOfMember]: 0.2})
  const first = await begin(member)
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
  expect((await begin(other)).eventPrice?.priceInCents).toBe(2000)
})

it('agrees anew on each price, also where they add up to the same', async () => {
  add()
  const guests = {ann: {fullName: 'Ann', order: 1}}
  const first = await begin(member, {guests})
  const ticket = 'events/v2/event/registrationTypes/ticket'
  world.database.write({
    [`${ticket}/guestSettings/priceInCents`]: 1000,
    [`${ticket}/priceInCents`]: 500,
  })
  const second = await begin(member, {guests})
  expect(second.eventPrice?.priceInCents).toBe(first.eventPrice?.priceInCents)
  confirm(second)
  expect(paymentOf(member)).toMatchObject({
    guestPrices: {ann: {priceInCents: 1000}},
    priceInCents: 500,
  })
})

it('charges by the total that was read last, and by no other press', async () => {
  add({billingCutoffHours: 24})
  await saveCard(member)
  const paymentMethodId = read<string>(`stripe/users/${member}/paymentMethod/id`)
  const first = await begin(member, {paymentMethodId})
  world.database.write({'events/v2/event/registrationTypes/ticket/priceInCents': 400})
  const second = await begin(member, {paymentMethodId})
  const press = ({intentId}: Answer) => call(member, 'events-saveEventPayment', {intentId})
  const refusal = {details: {reason: 'total-outdated'}}
  await expect(press(first)).rejects.toMatchObject(refusal)
  // A sheet or a bank's page may still be open for it.
  expect(confirm(first).status).toBe('canceled')
  expect(goingOf(member)).toBeUndefined()
  await press(second)
  toLastDay()
  expect(amounts(member)).toEqual([400])
})

it.each([
  ['before', 24],
  ['after', -1],
])('thanks for no total but the registered one, %s the card is charged', async (_, cutoff) => {
  add({billingCutoffHours: cutoff})
  const alone = await begin(member)
  const together = await begin(member, ann)
  confirm(together)
  const press = ({intentId}: Answer) => call(member, 'events-saveEventPayment', {intentId})
  await expect(press(alone)).rejects.toMatchObject({details: {reason: 'total-outdated'}})
  expect(await begin(member)).toMatchObject({registeredPrice: {priceInCents: 1500}})
  // Its answer got lost.
  expect(await press(together)).toEqual({})
})

it('keeps a price that a host has set to the ticket that it was set for', async () => {
  add({billingCutoffHours: 24})
  world.database.write({
    'events/v2/event/registrationTypes/vip': {guestSettings: {max: 2}, priceInCents: 3000},
    [discountOfMember]: 0.5,
  })
  await buy(member)
  const price = {priceInCentsOverride: 400, userId: member}
  await call(leader, 'events-updatePriceForAttendee', price)
  expect((await begin(member, ann)).eventPrice?.basePriceInCents).toBe(400)
  await buy(member, {registrationTypeId: 'vip'})
  const together = await begin(member, {...ann, registrationTypeId: 'vip'})
  expect(together.eventPrice?.basePriceInCents).toBe(1500)
})

it('asks for money for each new guest, and for none whom hosts bring', async () => {
  add({billingCutoffHours: 24})
  await buy(member, ann)
  const answer = (by: string, guests: object) =>
    call(by, 'events-updateOneRsvp', {guests, rsvpStatus: 'yes', userId: member})
  const since = () => read(`eventAttendance/v2/event/${member}/timestampLastModified`)
  const place = since()
  const replaced = {ann: null, ben: {fullName: 'Ben'}}
  expect(await answer(member, {ann: {fullName: 'Anna'}})).toEqual({})
  expect(await answer(member, replaced)).toEqual({error: 'payment-required'})
  expect((await begin(member, {guests: replaced})).eventPrice?.priceInCents).toBe(1500)
  expect(await answer(leader, replaced)).toEqual({})
  expect(since()).toBe(place)
  toLastDay()
  expect(amounts(member)).toEqual([1000])
})

it('charges no fee that was passed on after somebody had agreed', async () => {
  add({absorbFees: true, billingCutoffHours: 24})
  await buy(member, ann)
  add({absorbFees: false, billingCutoffHours: 24})
  await comeAlone()
  toLastDay()
  expect(amounts(member)).toEqual([1000])
})

it('sells a ticket in the money that somebody has agreed to', async () => {
  add({billingCutoffHours: 24})
  const sellIn = (currency: string) =>
    call(leader, 'api-update', {type: 'event', updates: {currency}})
  await sellIn('eur')
  // Who reads a total may pay it.
  expect((await begin(member)).eventPrice).toMatchObject({currency: 'eur'})
  await expect(sellIn('jpy')).rejects.toMatchObject({details: {reason: 'currency-agreed'}})
})

it('charges no guest who has become a host, unless they are a guest again', async () => {
  const event = {billingCutoffHours: 24, timestamp: Date.now() + 30 * DAY}
  add(event)
  confirm(await begin(member))
  add({...event, hostUserIds: {[leader]: true, [member]: true}})
  jest.spyOn(Date, 'now').mockReturnValue(event.timestamp - MINUTE)
  processEventPayments(world)
  add(event)
  expect(printed.join()).toContain('You no longer host this event, and keep your place')
  expect(amounts(member)).toEqual([])
  jest.spyOn(Date, 'now').mockReturnValue(event.timestamp + DAY)
  processEventPayments(world)
  expect(amounts(member)).toEqual([1000])
})

it('charges the fee that the payer was told, also when the group sells in other money by then', async () => {
  const currency = `communityProfiles/${group}/presentmentCurrency`
  add({absorbFees: false, billingCutoffHours: 24})
  world.database.write({[currency]: 'usd'})
  const first = await begin(member)
  confirm(first)
  world.database.write({[currency]: 'cop'})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect(amounts(member)).toEqual([first.eventPrice?.priceInCents])
})

it('tells hosts, who see no payments, all that was charged and nothing else', async () => {
  add({absorbFees: false, billingCutoffHours: 24})
  const guests = {ann: {fullName: 'Ann', order: 1}, bo: {fullName: 'Bo', order: 2}}
  await buy(member, {guests})
  const without = {guests: {ann: null}, rsvpStatus: 'yes', userId: member}
  expect(await call(member, 'events-updateOneRsvp', without)).toEqual({})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  const {feeInCents = 0, guestPrices, priceInCents} = paymentOf(member) ?? {}
  expect([guestPrices, priceInCents]).toEqual([{bo: {priceInCents: 500}}, 1000])
  expect(amounts(member)).toEqual([feeInCents + 1500])
})

it('keeps the promise of a free place to whoever had the role for it', async () => {
  add()
  world.database.write({[discountOfMember]: 1})
  const join = () => call(member, 'events-updateOneRsvp', {rsvpStatus: 'yes', userId: member})
  await join()
  expect(paymentOf(member)).toMatchObject({discountPercent: 1, priceInCents: 1000})
  world.database.write({[discountOfMember]: null})
  const guests = {ann: {fullName: 'Ann', order: 1}}
  expect((await begin(member, {guests})).eventPrice?.priceInCents).toBe(500)
  await leave(member)
  expect(paymentOf(member)).toBeNull()
  expect((await begin(member)).eventPrice?.priceInCents).toBe(1000)
  expect(amounts(member)).toEqual([])
})

it('keeps the tickets and payments of an event that gets other tickets', async () => {
  add({billingCutoffHours: 24, priceInCents: 2000, registrationTypes: undefined})
  await buy(member, {registrationTypeId: 'going'})
  const sell = (registrationTypes: object) =>
    call(leader, 'api-update', {type: 'event', updates: {registrationTypes}})
  await sell({vip: {name: 'VIP', order: 1, priceInCents: 3000}})
  // Another host's form doesn't know of it yet.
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

it('gives nothing back by itself when the guests alone have paid', async () => {
  add()
  world.database.write({[discountOfMember]: 1})
  await buy(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  expect(amounts(member)).toEqual([500])
  expect(await leave(member)).toEqual({error: 'already-paid'})
})

it('keeps the last places for whoever pays, for ten minutes', async () => {
  add()
  const guests = {ann: {fullName: 'Ann'}, ben: {fullName: 'Ben'}}
  const first = await begin(member, {guests})
  await expect(begin(other)).rejects.toMatchObject({message: 'registration-closed'})
  const later = Date.now() + 11 * MINUTE
  jest.spyOn(Date, 'now').mockReturnValue(later)
  processEventPayments(world)
  await buy(other)
  expect(goingOf(other)).toBe('yes')
  expect(confirm(first).status).toBe('canceled')
  await expect(call(member, 'events-saveEventPayment', {guests})).rejects.toMatchObject({
    code: 'failed-precondition',
  })
  expect(goingOf(member)).toBeUndefined()
})

it('keeps no places without a card, and none for longer by asking again', async () => {
  add()
  const guests = {ann: {fullName: 'Ann'}, ben: {fullName: 'Ben'}}
  await expect(begin(member, {guests, paymentMethodId: 'none'})).rejects.toThrow('Choose a card')
  expect(await begin(other)).toHaveProperty('paymentIntentClientSecret')
  const now = Date.now()
  jest.spyOn(Date, 'now').mockReturnValue(now + 9 * MINUTE)
  await begin(other, {guests})
  jest.spyOn(Date, 'now').mockReturnValue(now + 11 * MINUTE)
  expect(await begin(member, {guests})).toHaveProperty('paymentIntentClientSecret')
})

it('charges on the day of billing, and lets go whoever leaves before', async () => {
  add({billingCutoffHours: 24})
  await buy(member)
  await buy(other, {}, newCard('4000000000000341'))
  expect(paymentOf(member)).toMatchObject({registrationTypeId: 'ticket', status: 'scheduled'})
  await leave(member)
  expect(paymentOf(member)).toBeNull()
  await buy(member)
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  processEventPayments(world)
  expect(amounts(member)).toEqual([1000])
  // A refused charge stays owed, and can be paid with another card.
  expect(paymentOf(other)?.status).toBe('error')
  const [paymentId] = Object.keys(read<object>(`stripe/incompletePayments/${other}`) ?? {})
  const [charge] = findIntents(world.database, ({purpose}) => purpose?.paymentId === paymentId)
  confirmIntent(world.database, charge!, {paymentMethodId: newCard()})
  expect(paymentOf(other)?.status).toBe('paid')
  expect(amounts(other)).toEqual([1000])
})

it('charges nobody before the day until which they were told that they may cancel', async () => {
  const now = Date.now()
  const start = now + 30 * DAY
  add({billingCutoffHours: 24, timestamp: start})
  await buy(member)
  const at = (time: number) => {
    jest.spyOn(Date, 'now').mockReturnValue(time)
    processEventPayments(world)
    return amounts(member)
  }
  // Also when the event was at an earlier day by mistake.
  add({billingCutoffHours: 24, timestamp: now + DAY})
  add({billingCutoffHours: 29 * 24, timestamp: start})
  expect(at(start - DAY - MINUTE)).toEqual([])
  expect(at(start - DAY)).toEqual([1000])
})

it('tells whose event is moved to before that day, and leaves them a day to cancel', async () => {
  const now = Date.now()
  add({billingCutoffHours: 24})
  await buy(member)
  await buy(other)
  add({billingCutoffHours: 24, timestamp: now + MINUTE})
  expect(printed.at(-1)).toContain('You can cancel with a full refund before')
  const notices = printed.length
  jest.spyOn(Date, 'now').mockReturnValue(now + DAY / 2)
  processEventPayments(world)
  expect(printed.length).toBe(notices)
  expect(await leave(member)).toEqual({})
  // Whoever was there has had what they pay for.
  world.database.write({[`eventAttendance/v2/event/${other}/checkedIn`]: true})
  expect(await leave(other)).toEqual({error: 'already-paid'})
  jest.spyOn(Date, 'now').mockReturnValue(now + 2 * DAY)
  processEventPayments(world)
  expect([amounts(member), amounts(other)]).toEqual([[], [1000]])
})

it('corrects the day in people’s Activity without a push when the event is moved to a later one', async () => {
  const now = Date.now()
  add({billingCutoffHours: 24})
  await buy(member)
  add({billingCutoffHours: 24, timestamp: now + 10 * DAY})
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
  add({billingCutoffHours: 24, timestamp: now + 20 * DAY})
  expectDay(19)
  add({billingCutoffHours: 24, timestamp: now + 90 * DAY})
  expectDay(89)
  expect(printed.length).toBe(notices)
  // What they read last holds, also when the event comes earlier again.
  add({billingCutoffHours: 24, timestamp: now + 60 * DAY})
  expect(printed.at(-1)).toContain('This event was moved to an earlier time')
})

it('reminds whoever leaves the group of what their place will cost', async () => {
  add({billingCutoffHours: 24})
  await buy(member)
  await buy(other)
  const remove = (memberId: string) =>
    call(memberId, 'api-remove', {communityId: group, type: 'communityMember'})
  await remove(member)
  expect(printed.join()).toContain('Your card is charged on')
  const notices = printed.length
  await call(leader, 'members-banMember', {communityId: group, memberId: other})
  expect(printed.slice(notices).join()).not.toContain('charged')
})

it('reminds whoever is banned of what an event that is over will cost', async () => {
  add({billingCutoffHours: 24})
  await buy(member)
  // It came earlier than they were told, which leaves them a day.
  add({billingCutoffHours: 24, timestamp: Date.now() - DAY / 2})
  await call(leader, 'members-banMember', {communityId: group, memberId: member})
  expect(printed.at(-1)).toContain('no longer in the group, and keep your place here')
})

it('charges nobody’s card more than they were told, whatever the hosts change', async () => {
  add({billingCutoffHours: 24})
  await buy(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  const setPrice = (priceInCentsOverride: number, guestId?: string) =>
    call(leader, 'events-updatePriceForAttendee', {guestId, priceInCentsOverride, userId: member})
  const refusal = {details: {reason: 'price-agreed'}}
  await expect(setPrice(1001)).rejects.toMatchObject(refusal)
  await expect(setPrice(501, 'ann')).rejects.toMatchObject(refusal)
  await setPrice(700)
  await setPrice(1000)
  add({absorbFees: false, billingCutoffHours: 24})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect(amounts(member)).toEqual([1500])
})

it('charges whoever waits once they have a place', async () => {
  add({attendanceCapacity: 1})
  await buy(other)
  await buy(member)
  expect([amounts(other), amounts(member)]).toEqual([[1000], []])
  await leave(other, leader)
  expect(amounts(member)).toEqual([1000])
})

it.each([
  ['asks nobody to pay who got a place after the start', 'later', 30 * MINUTE, HOUR, []],
  ['charges who got a place before the start', 'earlier', -2 * DAY, -3 * DAY, [1000]],
])('%s, also if the event is moved to %s', async (_, _to, placed, moved, charged) => {
  const start = Date.now() + 30 * DAY
  const event = {attendanceCapacity: 1, billingCutoffHours: 24}
  add({...event, timestamp: start})
  await buy(other)
  await buy(member)
  const at = (time: number) => {
    jest.spyOn(Date, 'now').mockReturnValue(time)
    processEventPayments(world)
  }
  at(start + placed)
  add({...event, attendanceCapacity: 2, timestamp: start})
  const isLate = printed.join().includes('charged only if you are checked in')
  expect(isLate).toBe(charged.length === 0)
  add({...event, attendanceCapacity: 2, timestamp: start + moved})
  at(start + placed + DAY)
  expect(amounts(member)).toEqual(charged)
})

it('charges who came late once they are there, also after the event was moved to an earlier day', async () => {
  add({attendanceCapacity: 1, billingCutoffHours: 24})
  await buy(other)
  await buy(member)
  const begun = {
    attendanceCapacity: 2,
    timestamp: Date.now() - MINUTE,
    timestampEnd: Date.now() + HOUR,
  }
  add({...begun, attendanceCapacity: 1})
  add(begun)
  expect(printed.at(-1)).toContain('charged only if you are checked in')
  world.database.write({[`eventAttendance/v2/event/${member}/checkedIn`]: true})
  expect(amounts(member)).toEqual([1000])
  expect(printed.at(-1)).not.toContain('refund before')
})

it('holds no money of whoever loses the last place while paying', async () => {
  add({attendanceCapacity: 1})
  const [first, second] = [await begin(other), await begin(member)]
  confirm(first)
  confirm(second)
  const held = findIntents(world.database, ({status}) => status === 'requires_capture')
  expect([held, amounts(member), paymentOf(member)?.status]).toEqual([[], [], 'scheduled'])
  await leave(other, leader)
  expect(amounts(member)).toEqual([1000])
})

it('gives the money back to whoever loses their place, and takes it again with another one', async () => {
  add({attendanceCapacity: 2})
  const discount = `communityRoles/${group}/sample-captains/benefits/eventDiscountPercent`
  const captain = `communityRoleMembers/${group}/sample-captains/${member}`
  world.database.write({[discount]: 0.5, [captain]: true})
  await buy(other)
  await buy(member)
  expect([amounts(other), amounts(member)]).toEqual([[1000], [500]])
  add({attendanceCapacity: 1})
  expect(amounts(member).toSorted()).toEqual([-500, 500])
  expect(paymentOf(member)).toMatchObject({priceInCents: 1000, status: 'scheduled'})
  expect(printed.at(-1)).toContain('You are on the waitlist now')
  add({attendanceCapacity: 2})
  processEventPayments(world)
  expect(amounts(member).toSorted()).toEqual([-500, 500, 500])
  expect(printed.at(-1)).toContain('You have a place now')
  add({attendanceCapacity: 1})
  expect(await leave(member)).toEqual({})
  expect(amounts(member).reduce((sum, amount) => sum + amount, 0)).toBe(0)
})

it('asks nothing of who still waits when the event is over', async () => {
  add({attendanceCapacity: 1})
  await buy(other)
  await buy(member)
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * DAY)
  processEventPayments(world)
  await leave(other, leader)
  expect([amounts(member), paymentOf(member)]).toEqual([[], null])
})

it('gives the money back also when the date was wrong for a while', async () => {
  add({attendanceCapacity: 1})
  await buy(other)
  await buy(member)
  const waiting = paymentOf(member)
  add({attendanceCapacity: 1, timestamp: Date.now() - 335 * DAY})
  processEventPayments(world)
  add({attendanceCapacity: 1})
  expect(paymentOf(member)).toEqual(waiting)
  await call(leader, 'api-update', {type: 'event', updates: {canceled: true}})
  expect([amounts(other).toSorted(), amounts(member)]).toEqual([[-1000, 1000], []])
})

it('gives nothing back of an event that is over', async () => {
  add()
  await buy(other)
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 31 * DAY)
  processEventPayments(world)
  await leave(other, leader)
  expect(amounts(other)).toEqual([1000])
})

it.each([
  ['taken off', () => leave(member, leader)],
  [
    'banned',
    () => callFunction(leader, 'members-banMember', {communityId: group, memberId: member}),
  ],
])('refunds who was %s after the end if the event gets another date', async (_, remove) => {
  add()
  await buy(member)
  add({timestamp: Date.now() - DAY})
  processEventPayments(world)
  await remove()
  processEventPayments(world)
  expect(amounts(member)).toEqual([1000])
  printed.length = 0
  add({timestamp: Date.now() + 5 * DAY})
  expect(goingOf(member)).toBeUndefined()
  expect(amounts(member).toSorted()).toEqual([-1000, 1000])
  expect(printed.join().match(/Notice [^\n]*Your payment is refunded/g)).toHaveLength(1)
})

it('leaves a day to cancel to who gets a place only on an event’s new date', async () => {
  add({attendanceCapacity: 1})
  await buy(other)
  await buy(member)
  add({attendanceCapacity: 1, timestamp: Date.now() - DAY})
  processEventPayments(world)
  printed.length = 0
  const isCharged = (days: number) => {
    jest.spyOn(Date, 'now').mockReturnValue(Date.now() + days * DAY)
    processEventPayments(world)
    return amounts(member).length > 0
  }
  add({billingCutoffHours: 24, timestamp: Date.now() + 5 * DAY})
  expect(printed.join()).toContain('This event has a new date, and you keep your place')
  expect(isCharged(2)).toBe(false)
  // The day that they read there is kept like the first one.
  add({billingCutoffHours: 24, timestamp: Date.now() + HOUR})
  expect(printed.join()).toContain('This event was moved to an earlier time')
  expect(isCharged(0.9)).toBe(false)
  expect(isCharged(0.1)).toBe(true)
})

it('gives the money back to whoever is banned, and asks none of a deleted account', async () => {
  add()
  await buy(member)
  await call(leader, 'members-banMember', {communityId: group, memberId: member})
  expect([goingOf(member), amounts(member).toSorted()]).toEqual([undefined, [-1000, 1000]])
  expect(printed.join()).toContain('no longer registered for this event. Your payment is refunded')
  expect(read(`chatMembers/event/members/${member}`)).toBeNull()

  add({billingCutoffHours: 24})
  await buy(other)
  await call(other, 'user-deleteAccount', {})
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
  expect([goingOf(other), amounts(other)]).toEqual([undefined, []])
})

it('never takes the money of an event that is canceled', async () => {
  add({billingCutoffHours: 24})
  await buy(member)
  add()
  await buy(other)
  await call(leader, 'api-update', {type: 'event', updates: {canceled: true}})
  expect(amounts(other).reduce((sum, amount) => sum + amount, 0)).toBe(0)
  processEventPayments(world)
  expect([paymentOf(member), paymentOf(other)]).toEqual([null, null])
})

it.each([
  ['canceled', 'api-update', {updates: {canceled: true}}],
  ['deleted', 'api-remove', {}],
])(
  'tells those who paid that the money comes back of an event that is %s',
  async (_, name, data) => {
    add()
    await buy(member)
    await call(other, 'events-updateOneRsvp', {
      registrationTypeId: 'free',
      rsvpStatus: 'yes',
      userId: other,
    })
    await call(leader, name, {type: 'event', ...data})
    expect(amounts(member).toSorted()).toEqual([-1000, 1000])
    expect(printed.join()).toContain('This event was canceled. Your payment is refunded.')
    expect(printed.join()).toMatch(/This event was canceled(,|$)/)
  },
)

it.each([
  ['has begun', MINUTE],
  ['is over', DAY],
])('lets nobody withdraw from what they owe once the event %s', async (_, later) => {
  add({billingCutoffHours: 1})
  await buy(member, {}, newCard('4000000000000341'))
  const owed = () => Object.values(read<object>(`stripe/incompletePayments/${member}`) ?? {}).length
  const before = owed()
  const start = Date.now() + 30 * DAY
  jest.spyOn(Date, 'now').mockReturnValue(start - 30 * MINUTE)
  processEventPayments(world)
  jest.spyOn(Date, 'now').mockReturnValue(start + later)
  processEventPayments(world)
  expect([paymentOf(member)?.status, owed()]).toEqual(['error', before + 1])
  const price = {priceInCentsOverride: 0, userId: member}
  await expect(call(leader, 'events-updatePriceForAttendee', price)).rejects.toThrow('refused')
  expect(await leave(member)).toEqual({error: 'already-paid'})
  expect(owed()).toBe(before + 1)
  // Its hosts may let them off.
  await leave(member, leader)
  expect(owed()).toBe(before)
})

it('lets nobody withdraw from what they owe once they are there, also before the start', async () => {
  add({billingCutoffHours: 24})
  await buy(member, {}, newCard('4000000000000341'))
  toLastDay()
  await call(leader, 'events-checkInAttendee', {checkedIn: true, userId: member})
  expect(await leave(member)).toEqual({error: 'already-paid'})
  expect(paymentOf(member)?.status).toBe('error')
})

it.each([
  ['keeps', '4000000000000341', 'error'],
  ['takes', '4242424242424242', 'paid'],
])('%s what is owed without an intent, by the card that is saved', async (_, number, status) => {
  add({billingCutoffHours: 24})
  await buy(member)
  await call(member, 'stripe-createCustomer', {})
  const saved = await call(member, 'stripe-createSetupIntent', {})
  confirm(saved, newCard(number))
  const debts = `stripe/incompletePayments/${member}`
  const news = `inbox/notifications/${member}/payment_event`
  world.database.write({
    [`${debts}/old`]: {amountInCents: 1000, communityId: group, eventId: 'event', id: 'old'},
    [news]: {type: 'Payment_PendingPaymentCreated'},
    [`stripe/eventPayments/${group}/event/${member}/status`]: 'error',
  })
  const pay = () => call(member, 'stripe-processIncompletePayment', {paymentId: 'old'})
  const isPaid = status === 'paid'
  // The second time because the first answer got lost.
  const answers = await Promise.allSettled([pay(), pay()])
  expect(answers.map(answer => answer.status === 'fulfilled')).toEqual([isPaid, isPaid])
  expect(paymentOf(member)?.status).toBe(status)
  expect(amounts(member)).toEqual(isPaid ? [1000] : [])
  expect([read(`${debts}/old`), read(news)].every(value => value === null)).toBe(isPaid)
  await leave(member, leader)
  expect(amounts(member).reduce((sum, amount) => sum + amount, 0)).toBe(0)
  expect(read(`${debts}/old`)).toBeNull()
})

it('registers nobody whose account went before their bank answered', async () => {
  add()
  const visitor = 'sample-visitor'
  const answer = await begin(visitor)
  await callFunction(visitor, 'user-deleteAccount')
  confirm(answer)
  expect([goingOf(visitor), read(`userSettings/${visitor}`)]).toEqual([undefined, null])
})

const toLastDay = () => {
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 29.5 * DAY)
  processEventPayments(world)
}
const saveCard = async (userId: string, number?: string) =>
  confirm(await call(userId, 'stripe-createSetupIntent', {}), newCard(number))

it.each([
  ['the card that was left for it, though another one is saved', '4242424242424242'],
  ['the saved card, where the one that was left for it is refused', '4000000000000341'],
])('charges %s', async (_, number) => {
  add({billingCutoffHours: 24})
  await buy(member, {}, newCard(number))
  await saveCard(member, '4000000000009995')
  await saveCard(member)
  toLastDay()
  expect([amounts(member), paymentOf(member)?.status]).toEqual([[1000], 'paid'])
  expect(printed.join()).not.toContain('past due')
})

it.each([
  ['the guests are', {guestSettings: {max: 2}, priceInCents: 1000}, [1000]],
  ['everybody is', {guestSettings: {max: 2}}, []],
])('charges nothing more for whom %s free by then', async (_, ticket, charged) => {
  const event = {billingCutoffHours: 24}
  add(event)
  await buy(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  const free = {priceInCents: 0}
  const guestSettings = {...ticket.guestSettings, ...free}
  add({...event, registrationTypes: {ticket: {...free, ...ticket, guestSettings}}})
  toLastDay()
  expect(amounts(member)).toEqual(charged)
})

const ann = {guests: {ann: {fullName: 'Ann', order: 1}}}
const comeAlone = () =>
  call(member, 'events-updateOneRsvp', {guests: {ann: null}, rsvpStatus: 'yes', userId: member})
const makeGuestsFree = () =>
  world.database.write({
    'events/v2/event/registrationTypes/ticket/guestSettings/priceInCents': 0,
  })

it.each([
  ['less with a smaller party', 0, comeAlone, 1000, undefined],
  ['less once guests are free', 0, makeGuestsFree, 1000, {ann: {priceInCents: 0}}],
  ['the same after the event', DAY, makeGuestsFree, 1500, {ann: {priceInCents: 500}}],
])('asks %s of whose card was refused', async (_, later, change, owed, guestPrices) => {
  add({billingCutoffHours: 24})
  await buy(member, ann, newCard('4000000000000341'))
  toLastDay()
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

it('keeps no place on a new date for a deleted account that owes the first one', async () => {
  add({billingCutoffHours: 24})
  await buy(member, {}, newCard('4000000000000341'))
  toLastDay()
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + DAY)
  processEventPayments(world)
  await callFunction(member, 'user-deleteAccount')
  expect(goingOf(member)).toBe('yes')
  add({billingCutoffHours: 24})
  expect(goingOf(member)).toBeUndefined()
})

it('charges nothing for guests whom a host has put into the party', async () => {
  add({billingCutoffHours: 24})
  await buy(member)
  await call(leader, 'events-updateOneRsvp', {...ann, rsvpStatus: 'yes', userId: member})
  toLastDay()
  expect(amounts(member)).toEqual([1000])
})

it('keeps the price that a host sets while the date is wrong', async () => {
  add({billingCutoffHours: 24})
  await buy(member)
  add({attendanceCapacity: 0, billingCutoffHours: 24, timestamp: Date.now() - DAY})
  processEventPayments(world)
  await call(leader, 'events-updatePriceForAttendee', {priceInCentsOverride: 400, userId: member})
  add({billingCutoffHours: 24})
  toLastDay()
  expect(amounts(member)).toEqual([400])
})

it('charges no host for leaving the group', async () => {
  const sold = {billingCutoffHours: 24, timestamp: Date.now() + 30 * DAY}
  add(sold)
  await buy(member)
  add({...sold, hostUserIds: {[leader]: true, [member]: true}})
  toLastDay()
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  expect([goingOf(member), amounts(member)]).toEqual([undefined, []])
  expect(printed.join()).toContain('no longer registered')
})

it('takes nothing from a deleted account that gets its place back', async () => {
  add()
  await buy(other)
  await buy(member)
  await call(member, 'user-deleteAccount', {})
  const ofGroup = () =>
    Object.values(read<Record<string, Paid>>(`stripe/communityPayments/${group}`) ?? {})
      .filter(({eventId}) => eventId === 'event')
      .reduce((sum, {amountInCents}) => sum + amountInCents, 0)
  expect(ofGroup()).toBe(2000)
  add({attendanceCapacity: 1})
  add()
  expect([goingOf(member), ofGroup()]).toEqual([undefined, 1000])
})

it('tells whoever leaves the group that they still wait, and may be charged', async () => {
  add({attendanceCapacity: 1})
  await buy(other)
  await buy(member)
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  expect(printed.at(-1)).toContain('still on the waitlist')
})

it('lets go whoever has paid nothing, since the guests who cost something stay away', async () => {
  add({billingCutoffHours: 24})
  world.database.write({[discountOfMember]: 1})
  await buy(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  const alone = {guests: {ann: null}, rsvpStatus: 'yes', userId: member}
  await call(member, 'events-updateOneRsvp', alone)
  toLastDay()
  expect(paymentOf(member)).toMatchObject({priceInCents: 0, status: 'scheduled'})
  await leave(member, leader)
  expect(printed.at(-1)).not.toContain('refunded')
})

it('registers whoever is told so, also where nothing is left to pay', async () => {
  add()
  await begin(member)
  world.database.write({'events/v2/event/registrationTypes/ticket/priceInCents': 0})
  expect(await call(member, 'events-saveEventPayment', {})).toEqual({})
  expect(goingOf(member)).toBe('yes')
})

it('shows hosts that those who came in for free owe nothing', async () => {
  add({registrationTypes: {ticket: {name: 'Ticket'}}})
  await call(member, 'events-updateOneRsvp', {rsvpStatus: 'yes', userId: member})
  expect(paymentOf(member)).toBeNull()
  add()
  expect(paymentOf(member)).toMatchObject({priceInCents: 0})
})

it('takes no paid guest off a party, since money goes back for all of it alone', async () => {
  add()
  await buy(member, {guests: {ann: {fullName: 'Ann', order: 1}}})
  const alone = {guests: {ann: null}, rsvpStatus: 'yes', userId: member}
  expect(await call(leader, 'events-updateOneRsvp', alone)).toEqual({error: 'already-paid'})
})
