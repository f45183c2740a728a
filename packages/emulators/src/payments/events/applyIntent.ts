import {ZorviLinks} from '../../../../components/src/model/navigation/links/ZorviLinks.ts'
import type {Database} from '../../database/Database.ts'
import {describeForMail} from '../../events/describeForMail.ts'
import {readEvent} from '../../events/eventRecords.ts'
import {pictureOfEvent} from '../../events/notifyOfEvent.ts'
import type {EventPayment} from '../../events/prices.ts'
import {notifyPeople} from '../../notifications/notifyPeople.ts'
import type {World} from '../../World.ts'
import {isPaid, buildDebtChanges, buildPaymentChanges} from '../charges.ts'
import {readCustomer} from '../paymentRecords.ts'
import {confirmIntent} from '../provider/provider.ts'
import type {Intent} from '../provider/provider.ts'
import {isTaken, paymentPath, readHold} from './eventHolds.ts'
import type {EventPurpose} from './eventHolds.ts'
import {readParty} from './readParty.ts'
import {releaseIntent} from './refund.ts'
import {registerParty} from './registerParty.ts'
import {reservationPath} from './reserveParty.ts'
import {makeFree} from './updatePartyPayment.ts'

/**
 * Records a successful charge. The attendee's price becomes the charged amount, with the discount already
 * applied.
 */
function recordCharge(database: Database, intent: Intent, purpose: EventPurpose) {
  const {communityId: groupId, eventId, userId} = purpose
  const path = paymentPath(groupId, eventId, userId)
  const {charge, intentId} = readHold(database, eventId, userId) ?? {}
  database.write({
    ...buildPaymentChanges(database, intent, purpose),
    ...(charge &&
      intentId === intent.id && {
        [`${path}/feeInCents`]: charge.feeInCents ?? null,
        [`${path}/guestPrices`]: charge.guestPrices,
        [`${path}/priceInCents`]: charge.priceInCents,
      }),
    [`${path}/status`]: 'paid',
  })
}

const notifyOfDebt = (world: World, {communityId, eventId, userId}: EventPurpose) => {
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
    isMailedTo: () => true,
    isVital: true,
    mailDetails: () => describeForMail(world.database, {...event, eventId}, userId),
    notificationType: 'Payment_PendingPaymentCreated',
    title: event.name ?? '',
    userIds: [userId],
  })
}

/** If the card for the event is removed or declined, tries the user's saved card. */
function trySavedCard(database: Database, intent: Intent, userId: string) {
  const {paymentMethod} = readCustomer(database, userId)
  if (!paymentMethod?.id || paymentMethod.id === intent.paymentMethodId) return false
  confirmIntent(database, intent, {offSession: true, paymentMethodId: paymentMethod.id})
  return true
}

/** The status of a charge that ends, by its new state at Stripe. */
const endedStatuses: Partial<Record<Intent['status'], EventPayment['status']>> = {
  canceled: 'error',
  refunded: 'paid',
}

/** Applies a status change of a payment intent. Applying the same status again has no effect. */
export function applyIntent(world: World, intent: Intent, purpose: EventPurpose) {
  const {database} = world
  const {communityId: groupId, eventId, userId} = purpose
  const statusPath = `${paymentPath(groupId, eventId, userId)}/status`
  const hold = readHold(database, eventId, userId)
  const isOfHold = hold?.intentId === intent.id
  const isCharged = isTaken(intent)
  const isCardGood =
    intent.status === 'requires_capture' ||
    (intent.status === 'succeeded' && intent.amount === undefined)
  if (isCardGood && !isOfHold) {
    const isReserved = database.read(reservationPath(eventId, userId, intent.id)) !== null
    if (isReserved) registerParty(database, intent, purpose)
    else if (intent.status === 'requires_capture') releaseIntent(database, intent)
  } else if (isCharged && (isOfHold || purpose.isCharge)) {
    if (!isPaid(database, purpose)) recordCharge(database, intent, purpose)
  } else if (isOfHold && purpose.isCharge && intent.error) {
    const isNew = database.read(statusPath) !== 'error'
    if (isNew && trySavedCard(database, intent, userId)) return
    database.write({...buildDebtChanges(database, intent, purpose), [statusPath]: 'error'})
    if (isNew) notifyOfDebt(world, purpose)
  } else if (isOfHold && database.read(statusPath) === endedStatuses[intent.status]) {
    // Refunded or canceled in Stripe's dashboard: the place is free now, so it isn't charged again.
    const party = readParty(database, eventId, userId, hold)
    // Deleting an account cancels its debts, too, which doesn't make the place free.
    if (intent.status === 'refunded' || party.facts.hasAccount) makeFree(world, party)
  }
}
