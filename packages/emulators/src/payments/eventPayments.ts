import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {IncompletePaymentRecord} from '../../../components/src/model/payments/paymentRecords.ts'
import type {Database, Path} from '../database/Database.ts'
import {MINUTE} from '../durations.ts'
import {planAnswer} from '../events/answerEvent.ts'
import type {AnswerPlan} from '../events/answerEvent.ts'
import {eventEnd, hostIds, readAnswer, readAttendance, readEvent} from '../events/eventRecords.ts'
import type {Attendance, EventRecord, Guest} from '../events/eventRecords.ts'
import {
  listKept,
  listTypes,
  listWaiting,
  partySize,
  readReservations,
  reservationsPath,
} from '../events/places.ts'
import type {ListedType} from '../events/places.ts'
import {findPrices, readEventPayment} from '../events/prices.ts'
import type {EventPayment, Party} from '../events/prices.ts'
import {pictureOfEvent} from '../events/tellOfEvent.ts'
import {FunctionError} from '../FunctionError.ts'
import {newKey} from '../ids.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import type {World} from '../World.ts'
import {findBillingTime, shortenPromise, tellOfBilling} from './billingDay.ts'
import {forgetDebt, isPaid, purposeOf, recordDebt, recordPayment, recordRefund} from './charges.ts'
import type {Purpose} from './charges.ts'
import {enterGroup} from './memberships.ts'
import {readCustomer} from './paymentRecords.ts'
import {findServiceFee} from './platformFee.ts'
import {
  attachPaymentMethod,
  cancelIntent,
  captureIntent,
  changedIntents,
  confirmIntent,
  createIntent,
  findIntents,
  readIntent,
  refundIntent,
} from './provider/provider.ts'
import type {Intent} from './provider/provider.ts'
import {describeRefusal} from './provider/refusalTexts.ts'

/**
 * Paid places. The places of a party are kept while it pays; the provider's word that its card is good
 * registers it; and the money is taken once registrations are billed and the party has a place.
 */

type EventPurpose = Purpose & {
  /** What the payer was told: a price that changes meanwhile is for whoever comes next. */
  agreed?: Omit<EventPayment, 'registrationTypeId' | 'status'>
  /** The payer was told that they may cancel until then. */
  billedAt?: number
  eventId: string
  guests?: Record<string, Guest>
  /** Takes the money of a party that is registered already. */
  isCharge?: boolean
  registrationTypeId: string
  totalInCents?: number
  type: 'eventPayment'
}

type Hold = {
  /** in place of the day that the payer was told first: the event has been moved to before it */
  billedAt?: number
  groupId: string
  intentId: string
  /** Nothing is taken and nothing given back any more, unless the date was wrong and is put right. */
  isOver?: true
  /** Before the discount, which a charge takes out of the record. */
  listPriceInCents?: number
  /** what stood in the list for who still waited when the event was over */
  payment?: EventPayment
}

/** Stands in the hold of a party that has nothing to pay. */
const noIntent = 'none'

/** How long places are kept for whoever pays. */
const patience = 10 * MINUTE

const holdsPath = (eventId: string) => `eventHolds/${eventId}`
const holdPath = (eventId: string, userId: string) => `${holdsPath(eventId)}/${userId}`
const readHold = (database: Database, eventId: string, userId: string) =>
  database.read<Hold>(holdPath(eventId, userId))
const paymentPath = (groupId: string, eventId: string, userId: string) =>
  `stripe/eventPayments/${groupId}/${eventId}/${userId}`
const reservationPath = (eventId: string, userId: string, intentId: string) =>
  `${reservationsPath(eventId)}/${userId}/${intentId}`

const currencyOf = ({currency}: EventRecord, type: ListedType) => type.currency || currency || 'usd'

/** What a party pays, line by line. */
function billParty(database: Database, party: Party) {
  const {event, type} = party
  const {ofGuests, own} = findPrices(database, party)
  const currency = currencyOf(event, type)
  const applicationFeeInCents =
    event.absorbFees === false
      ? findServiceFee(database, event.communityId ?? '', own + ofGuests, currency)
      : 0
  return {
    applicationFeeInCents,
    basePriceInCents: own,
    currency,
    guestsPriceInCents: ofGuests,
    priceInCents: own + ofGuests + applicationFeeInCents,
  }
}

const guestIds = (guests: Attendance['guests']) =>
  Object.keys(guests ?? {})
    .toSorted()
    .join()

const isForParty = ({answer, type}: AnswerPlan, purpose: EventPurpose) =>
  purpose.registrationTypeId === type.id && guestIds(purpose.guests) === guestIds(answer.guests)

const isOpen = ({status}: Intent) =>
  status === 'requires_action' || status === 'requires_payment_method'

const waits = (event: EventRecord, attendance: Record<string, Attendance>, userId: string) =>
  listWaiting(event, attendance).includes(userId)

/**
 * Keeps the places of a party and answers what it has to pay and with which secret. The same party gets
 * the same answer again; once its card is good, there is nothing left to pay.
 */
export function reserveParty(
  database: Database,
  event: EventRecord,
  plan: AnswerPlan,
  {cardId, customerId, userId}: {cardId: string; customerId: string; userId: string},
) {
  const {communityId: groupId = '', eventId = ''} = event
  const {answer, type} = plan
  const eventPrice = billParty(database, {answer, event, type, userId})
  const nothingToPay = {
    eventPrice: {
      ...eventPrice,
      applicationFeeInCents: 0,
      basePriceInCents: 0,
      guestsPriceInCents: 0,
      priceInCents: 0,
    },
  }
  if (!plan.isUnpaid) return nothingToPay

  const {discount, guestPrices, listPrice} = findPrices(database, {answer, event, type, userId})
  const totalInCents = eventPrice.priceInCents
  const billingTime = findBillingTime(database, event)
  const billedAt = billingTime > Date.now() ? billingTime : undefined
  const own = findIntents(database, intent => {
    const purpose = purposeOf<EventPurpose>(intent, 'eventPayment')
    return (
      purpose?.userId === userId &&
      purpose.eventId === eventId &&
      purpose.totalInCents === totalInCents &&
      purpose.billedAt === billedAt &&
      !purpose.isCharge &&
      isForParty(plan, purpose)
    )
  })

  const place = {[userId]: {...answer, timestampLastModified: Date.now()}}
  const waitsForPlace = waits(event, {...readAttendance(database, eventId), ...place}, userId)
  // Money can be held for days only: whoever pays later leaves a card.
  const isLater = waitsForPlace || billedAt !== undefined
  const amount = isLater ? undefined : totalInCents
  const intent =
    own.find(known => isOpen(known) && known.amount === amount) ??
    createIntent(database, {
      amount,
      capturesLater: !isLater,
      currency: eventPrice.currency,
      customerId,
      purpose: {
        agreed: {
          discountPercent: discount,
          guestPrices,
          priceInCents: listPrice,
          priceWasAdjusted: readEventPayment(database, event, userId)?.priceWasAdjusted,
        },
        billedAt,
        communityId: groupId,
        eventId,
        eventName: event.name,
        guests: answer.guests,
        paymentId: newKey(),
        registrationTypeId: type.id,
        totalInCents,
        type: 'eventPayment',
        userId,
      } satisfies EventPurpose,
    })
  const kept = listKept(database, eventId, userId)
  database.write({
    [reservationPath(eventId, userId, intent.id)]: {
      cardId,
      // Whoever asks again and again keeps the places no longer.
      expiresAt: Math.min(Date.now() + patience, ...kept.map(({expiresAt}) => expiresAt)),
      registrationTypeId: type.id,
      size: partySize(answer),
    },
  })
  return {
    eventPrice,
    [isLater ? 'setupIntentClientSecret' : 'paymentIntentClientSecret']: intent.secret,
  }
}

/** Registers a party with the saved card that was chosen for it. */
export function payWithSavedCard(
  database: Database,
  plan: AnswerPlan,
  {eventId, savedCardId, userId}: {eventId: string; savedCardId: string; userId: string},
) {
  const reservations = readReservations(database, eventId)[userId] ?? {}
  const latestFirst = Object.entries(reservations).toSorted(
    ([, one], [, other]) => other.expiresAt - one.expiresAt,
  )
  for (const [intentId, {cardId}] of latestFirst) {
    const intent = readIntent(database, intentId)
    const purpose = intent && purposeOf<EventPurpose>(intent, 'eventPayment')
    if (!purpose || intent.amount !== undefined || !isForParty(plan, purpose)) continue
    if (cardId !== savedCardId) break
    const {error} = confirmIntent(database, intent, {
      offSession: true,
      paymentMethodId: savedCardId,
    })
    if (error) throw new FunctionError('failed-precondition', describeRefusal(error)[0])
    return
  }
  throw new FunctionError('failed-precondition', 'Choose a card first')
}

/** What somebody was told when they left their card: no more is ever taken from it unasked. */
export function findAgreedPrice(
  database: Database,
  eventId: string,
  {guestId, userId}: {guestId?: string; userId: string},
) {
  const intent = readIntent(database, readHold(database, eventId, userId)?.intentId ?? noIntent)
  const agreed = intent && purposeOf<EventPurpose>(intent, 'eventPayment')?.agreed
  if (!agreed) return Infinity
  if (guestId) return agreed.guestPrices?.[guestId]?.priceInCents ?? Infinity
  const {discountPercent = 0, priceInCents = 0, priceWasAdjusted} = agreed
  return priceWasAdjusted ? priceInCents : Math.round(priceInCents * (1 - discountPercent))
}

/** Charges the saved card with a debt that no intent stands for yet; refused, it can be paid by another. */
export function payEventDebt(database: Database, userId: string, debt: IncompletePaymentRecord) {
  const {amountInCents, communityId = '', currency = 'usd', eventId = '', eventName} = debt
  const {customerId = '', paymentMethod} = readCustomer(database, userId)
  const answer = readAnswer(database, eventId, userId)
  const typeId = answer?.going === 'yes' ? answer.registrationTypeId : undefined
  const isForPlace =
    typeId &&
    typeId === database.read(`${paymentPath(communityId, eventId, userId)}/registrationTypeId`)
  const path = `stripe/incompletePayments/${userId}/${debt.id}`
  const charge = createIntent(database, {
    amount: amountInCents,
    currency,
    customerId,
    purpose: {
      communityId,
      eventId,
      eventName,
      isCharge: true,
      paymentId: debt.id ?? '',
      registrationTypeId: typeId ?? '',
      type: 'eventPayment',
      userId,
    } satisfies EventPurpose,
  })
  database.write({
    [`${path}/paymentIntentClientSecret`]: charge.secret,
    [`${path}/paymentIntentId`]: charge.id,
    // Should they lose their place, this is what they get back.
    ...(isForPlace && {
      [holdPath(eventId, userId)]: {groupId: communityId, intentId: charge.id} satisfies Hold,
    }),
  })
  return confirmIntent(database, charge, {offSession: true, paymentMethodId: paymentMethod?.id})
}

/** Gives a party's money back, or never takes it, and forgets what it owed. */
function releaseIntent(database: Database, intent: Intent) {
  const purpose = purposeOf<EventPurpose>(intent, 'eventPayment')
  if (!purpose) return
  const isRefund = intent.status === 'succeeded' && intent.amount !== undefined
  if (isRefund) {
    refundIntent(database, intent)
    database.write(recordRefund(database, intent, purpose))
  } else {
    cancelIntent(database, intent)
    database.write(forgetDebt(database, purpose))
  }
}

function releaseParty(database: Database, eventId: string, userId: string, hold: Hold) {
  database.write({
    [holdPath(eventId, userId)]: null,
    [paymentPath(hold.groupId, eventId, userId)]: null,
  })
  const intent = readIntent(database, hold.intentId)
  if (intent) releaseIntent(database, intent)
}

/** Who lost their place owes nothing, and gets back what they paid. The card is kept for another one. */
function postponePayment(database: Database, eventId: string, userId: string, hold: Hold) {
  const path = paymentPath(hold.groupId, eventId, userId)
  const {listPriceInCents} = hold
  database.write({
    ...(listPriceInCents !== undefined && {[`${path}/priceInCents`]: listPriceInCents}),
    [`${path}/feeInCents`]: null,
    [`${path}/status`]: 'scheduled',
  })
  const intent = readIntent(database, hold.intentId)
  if (!intent) return
  if (intent.paymentMethodId) {
    attachPaymentMethod(database, intent.paymentMethodId, intent.customerId)
  }
  releaseIntent(database, intent)
}

/**
 * The day on which a party is charged: the one that the payer was told, or a later one that hosts set.
 * An event that comes earlier than that shortens it, for as long as it does.
 */
function findBillingDay(database: Database, event: EventRecord, hold: Hold) {
  const intent = readIntent(database, hold.intentId)
  const told = (intent && purposeOf<EventPurpose>(intent, 'eventPayment')?.billedAt) ?? 0
  const isKept = told <= (event.timestamp ?? 0)
  const promised = isKept ? told : shortenPromise(hold.billedAt ?? told, event)
  return {
    billedAt: Math.max(promised, findBillingTime(database, event)),
    shortened: promised < told ? promised : undefined,
  }
}

/** Whether the day of billing has come; who has less time now than they were told hears of it. */
function isDue(world: World, event: EventRecord, userId: string, hold: Hold) {
  const {database} = world
  const {billedAt, shortened} = findBillingDay(database, event, hold)
  if (shortened !== hold.billedAt) {
    database.write({[`${holdPath(event.eventId ?? '', userId)}/billedAt`]: shortened ?? null})
    if (shortened !== undefined) {
      const say = (day: (language: string) => string) =>
        [
          `This event was moved to an earlier time. You can cancel with a full refund before ${day('en-US')}.`,
          `イベントの日時が早まりました。${day('ja-JP')}までは、全額返金でキャンセルできます。`,
        ] as const
      tellOfBilling(world, {billedAt, event, say, userId})
    }
  }
  return billedAt <= Date.now()
}

/** Whoever leaves a group keeps what they have registered for: they hear what that still costs them. */
export function remindOfKeptPlaces(world: World, groupId: string, userId: string) {
  const {database} = world
  for (const eventId of Object.keys(database.read<object>('eventHolds') ?? {})) {
    const hold = readHold(database, eventId, userId)
    const event = hold?.groupId === groupId ? readEvent(database, eventId) : null
    const answer = readAnswer(database, eventId, userId)
    if (!hold || !event || event.canceled || answer?.going !== 'yes') continue
    const isOpen = readEventPayment(database, event, userId)?.status === 'scheduled'
    const {billedAt} = findBillingDay(database, event, hold)
    if (!isOpen || hold.intentId === noIntent || billedAt <= Date.now()) continue
    const say = (day: (language: string) => string) =>
      [
        `You are no longer in the group, and keep your place here. Your card is charged on ${day('en-US')}, unless you cancel before.`,
        `グループを退会しても、このイベントの参加登録は残っています。キャンセルしない場合、${day('ja-JP')}にお支払いが行われます。`,
      ] as const
    tellOfBilling(world, {billedAt, event, say, userId})
  }
}

/** Takes what a registered party owes, when the time has come and it has a place. */
function settleParty(world: World, eventId: string, userId: string, hold: Hold) {
  const {database} = world
  const event = readEvent(database, eventId)
  const isOver = event ? eventEnd(event) < Date.now() : hold.isOver === true
  if (hold.isOver && !isOver) {
    const {isOver: _, payment: known, ...again} = hold
    const path = paymentPath(hold.groupId, eventId, userId)
    database.write({[holdPath(eventId, userId)]: again, ...(known && {[path]: known})})
    settleParty(world, eventId, userId, again)
    return
  }
  const answer = readAnswer(database, eventId, userId)
  const payment = hold.payment ?? (event && readEventPayment(database, event, userId))
  const type = event && listTypes(event).find(({id}) => id === payment?.registrationTypeId)
  const isRegistered = answer?.going === 'yes' && answer.registrationTypeId === type?.id
  if (!event || event.canceled || !type || !isRegistered) {
    // What was paid stays paid once the event is over, whatever becomes of its record. What is owed ends.
    const isOwed = readIntent(database, hold.intentId)?.status === 'requires_payment_method'
    if (hold.isOver && !hold.payment && !isOwed) {
      database.write({[holdPath(eventId, userId)]: null})
    } else releaseParty(database, eventId, userId, hold)
    return
  }
  if (hold.isOver) return
  const hasPlace = !waits(event, readAttendance(database, eventId), userId)
  const isScheduled = payment?.status === 'scheduled'
  const isOpenBill = isScheduled && hold.intentId !== noIntent
  // Hosts need no ticket. The card is kept in case they are a guest again before the event is over.
  const owes = hasPlace && !hostIds(event).includes(userId)
  if (isOver && !(isOpenBill && owes)) {
    database.write({
      [`${holdPath(eventId, userId)}/isOver`]: true,
      ...(isOpenBill && {
        [`${holdPath(eventId, userId)}/payment`]: payment,
        [paymentPath(hold.groupId, eventId, userId)]: null,
      }),
    })
    return
  }
  const intent = readIntent(database, hold.intentId)
  // Also the money of who was still promised a place when they paid: it can't be held while they wait.
  const hasGivenMoney = !isScheduled || intent?.status === 'requires_capture'
  if (!hasPlace && hasGivenMoney) postponePayment(database, eventId, userId, hold)
  if (!owes || !isScheduled || !isDue(world, event, userId, hold)) return

  const path = paymentPath(hold.groupId, eventId, userId)
  // The group may sell in other money by now.
  const agreed = {...type, currency: payment.currency ?? type.currency}
  const bill = billParty(database, {answer, event, type: agreed, userId})
  if (!intent) return
  const purpose = purposeOf<EventPurpose>(intent, 'eventPayment')
  // Hosts may have passed the fees on since.
  const priceInCents = Math.min(bill.priceInCents, purpose?.totalInCents ?? Infinity)
  if (priceInCents === 0) {
    database.write({[holdPath(eventId, userId)]: null, [`${path}/status`]: 'paid'})
    releaseIntent(database, intent)
    return
  }
  if (intent.status === 'requires_capture') {
    captureIntent(database, intent, priceInCents)
    return
  }
  if (!purpose || (purpose.isCharge && isOpen(intent))) return
  const charge = createIntent(database, {
    amount: priceInCents,
    currency: bill.currency,
    customerId: intent.customerId,
    purpose: {...purpose, isCharge: true, paymentId: newKey()},
  })
  database.write({[`${holdPath(eventId, userId)}/intentId`]: charge.id})
  confirmIntent(database, charge, {offSession: true, paymentMethodId: intent.paymentMethodId})
}

const settleEvent = (world: World, eventId: string) => {
  const holds = world.database.read<Record<string, Hold>>(holdsPath(eventId)) ?? {}
  for (const [userId, hold] of Object.entries(holds)) settleParty(world, eventId, userId, hold)
}

/** The card of a party is good: it takes its places, or gets its money back at once. */
function registerParty(database: Database, intent: Intent, purpose: EventPurpose) {
  const {communityId: groupId, eventId, registrationTypeId, userId} = purpose
  const event = readEvent(database, eventId)
  const known = readAnswer(database, eventId, userId)
  const guests: Record<string, Guest | null> = {
    ...Object.fromEntries(Object.keys(known?.guests ?? {}).map(id => [id, null])),
    ...purpose.guests,
  }
  const person = {claims: {}, email: '', isAnonymous: false, phoneNumber: '', userId}
  const plan =
    event && planAnswer(database, event, {going: 'yes', guests, registrationTypeId, userId}, person)
  const reservation = reservationPath(eventId, userId, intent.id)
  if (!event || !plan || typeof plan === 'string') {
    database.write({[reservation]: null})
    releaseIntent(database, intent)
    return
  }
  const {changes, joinsGroupId, type} = plan
  const former = readHold(database, eventId, userId)
  if (intent.amount === undefined && intent.paymentMethodId) {
    attachPaymentMethod(database, intent.paymentMethodId, intent.customerId)
  }
  if (joinsGroupId) enterGroup(database, joinsGroupId, userId, {isWelcomed: true})
  database.write({
    ...changes,
    [holdPath(eventId, userId)]: {groupId, intentId: intent.id} satisfies Hold,
    [paymentPath(groupId, eventId, userId)]: {
      ...purpose.agreed,
      currency: currencyOf(event, type),
      registrationTypeId: type.id,
      status: 'scheduled',
    },
    [reservation]: null,
  })
  const formerIntent = former && readIntent(database, former.intentId)
  if (formerIntent) releaseIntent(database, formerIntent)
}

/** The sum that was charged stands in the record from now on: no discount comes off it again. */
function recordCharge(database: Database, intent: Intent, purpose: EventPurpose) {
  const {communityId: groupId, eventId, userId} = purpose
  const event = readEvent(database, eventId)
  const answer = readAnswer(database, eventId, userId)
  const payment = event && readEventPayment(database, event, userId)
  const typeId = payment?.registrationTypeId ?? purpose.registrationTypeId
  const type = event && listTypes(event).find(({id}) => id === typeId)
  const path = paymentPath(groupId, eventId, userId)
  const prices = event && answer && type && findPrices(database, {answer, event, type, userId})
  const hold = readHold(database, eventId, userId)
  database.write({
    ...recordPayment(database, intent, purpose),
    ...(prices && {
      [`${path}/feeInCents`]: (intent.amount ?? 0) - prices.own - prices.ofGuests || null,
      // Whoever was taken off the party before the charge is not paid for.
      [`${path}/guestPrices`]: prices.guestPrices,
      [`${path}/priceInCents`]: prices.own,
    }),
    ...(prices && hold && {[`${holdPath(eventId, userId)}/listPriceInCents`]: prices.listPrice}),
    [`${path}/status`]: 'paid',
  })
}

const tellOfDebt = (world: World, {communityId, eventId, userId}: EventPurpose) => {
  const event = readEvent(world.database, eventId) ?? {}
  notifyPeople(world, {
    body: [
      'Your payment for this event didn’t go through, and is past due.',
      'このイベントのお支払いが完了しておらず、期限が過ぎています。',
    ],
    channelId: 'miscellaneousImportant',
    communityId,
    deepLink: ZorviLinks.MyAccount_Payments(),
    inboxId: `payment_${eventId}`,
    inboxPicture: pictureOfEvent(event),
    notificationType: 'Payment_PendingPaymentCreated',
    title: event.name ?? '',
    userIds: [userId],
  })
}

/** What the provider reports. Told twice, it changes nothing more. */
function followPayment(world: World, intent: Intent, purpose: EventPurpose) {
  const {database} = world
  const {communityId: groupId, eventId, userId} = purpose
  const isHeld = readHold(database, eventId, userId)?.intentId === intent.id
  const isCharged = intent.status === 'succeeded' && intent.amount !== undefined
  const isCardGood =
    intent.status === 'requires_capture' ||
    (intent.status === 'succeeded' && intent.amount === undefined)
  if (isCardGood && !isHeld) {
    const isKept = database.read(reservationPath(eventId, userId, intent.id)) !== null
    if (isKept) registerParty(database, intent, purpose)
    else if (intent.status === 'requires_capture') releaseIntent(database, intent)
  } else if (isCharged && (isHeld || purpose.isCharge)) {
    if (!isPaid(database, purpose)) recordCharge(database, intent, purpose)
  } else if (isHeld && purpose.isCharge && intent.error) {
    const statusPath = `${paymentPath(groupId, eventId, userId)}/status`
    const isNew = database.read(statusPath) !== 'error'
    database.write({...recordDebt(database, intent, purpose), [statusPath]: 'error'})
    if (isNew) tellOfDebt(world, purpose)
  }
}

/** Whose role pays the whole price keeps that promise too, and hosts see why nothing is charged. */
function notePriceOfRole(database: Database, eventId: string, userId: string) {
  const event = readEvent(database, eventId)
  const answer = readAnswer(database, eventId, userId)
  const type = event && listTypes(event).find(({id}) => id === answer?.registrationTypeId)
  if (!event?.communityId || !type || answer?.going !== 'yes') return
  if (readHold(database, eventId, userId) || readEventPayment(database, event, userId)) return
  const {discount, guestPrices, listPrice, own} = findPrices(database, {
    answer,
    event,
    type,
    userId,
  })
  if (discount === 0 || listPrice === 0 || own > 0) return
  const {communityId: groupId} = event
  database.write({
    [holdPath(eventId, userId)]: {groupId, intentId: noIntent} satisfies Hold,
    [paymentPath(groupId, eventId, userId)]: {
      currency: currencyOf(event, type),
      discountPercent: discount,
      guestPrices,
      priceInCents: listPrice,
      registrationTypeId: type.id,
      status: 'scheduled',
    } satisfies EventPayment,
  })
}

/** Keeps places and money in step with the provider's word, with the answers and with the events. */
export function followEventPayments(world: World, paths: readonly Path[]) {
  const {database} = world
  for (const intent of changedIntents(database, paths)) {
    const purpose = purposeOf<EventPurpose>(intent, 'eventPayment')
    if (purpose) followPayment(world, intent, purpose)
  }
  const events = new Set<string>()
  for (const [area, version, eventId] of paths) {
    const isEvent = area === 'events' || area === 'eventAttendance'
    if (isEvent && version === 'v2' && eventId) events.add(eventId)
  }
  for (const eventId of events) settleEvent(world, eventId)
  for (const [area, , eventId, userId] of paths) {
    if (area === 'eventAttendance' && eventId && userId) notePriceOfRole(database, eventId, userId)
  }
}

/** Charges what is due by now, and gives up places that nobody paid for in time. */
export function settleEventPayments(world: World) {
  const {database} = world
  const holds = database.read<Record<string, unknown>>('eventHolds') ?? {}
  for (const eventId of Object.keys(holds)) settleEvent(world, eventId)

  for (const eventId of Object.keys(database.read<object>('eventReservations') ?? {})) {
    for (const [userId, reservations] of Object.entries(readReservations(database, eventId))) {
      for (const [intentId, {expiresAt}] of Object.entries(reservations)) {
        if (expiresAt > Date.now()) continue
        database.write({[reservationPath(eventId, userId, intentId)]: null})
        const intent = readIntent(database, intentId)
        if (intent && isOpen(intent)) cancelIntent(database, intent)
      }
    }
  }
}
