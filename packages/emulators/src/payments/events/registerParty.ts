import type {Database} from '../../database/Database.ts'
import {planAnswer} from '../../events/answerEvent.ts'
import {readAnswer, readEvent} from '../../events/eventRecords.ts'
import type {Guest} from '../../events/eventRecords.ts'
import {scheduleGreeting} from '../../events/scheduleGreeting.ts'
import {joinGroupWithPlan} from '../memberships.ts'
import {attachPaymentMethod, readIntent} from '../provider/provider.ts'
import type {Intent} from '../provider/provider.ts'
import {currencyOf, holdPath, paymentPath, readHold} from './eventHolds.ts'
import type {EventPurpose, Hold} from './eventHolds.ts'
import {releaseIntent} from './refund.ts'
import {reservationPath} from './reserveParty.ts'

/** Registers a party after its card was accepted, or refunds it if the places are no longer available. */
export function registerParty(database: Database, intent: Intent, purpose: EventPurpose) {
  const {communityId: groupId, eventId, registrationTypeId, userId} = purpose
  const event = readEvent(database, eventId)
  const formerAnswer = readAnswer(database, eventId, userId)
  const guests: Record<string, Guest | null> = {
    ...Object.fromEntries(Object.keys(formerAnswer?.guests ?? {}).map(id => [id, null])),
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
  if (joinsGroupId) {
    joinGroupWithPlan(database, joinsGroupId, userId, {skipsOnboarding: true})
    scheduleGreeting(database, joinsGroupId, userId)
  }
  database.write({
    ...changes,
    [holdPath(eventId, userId)]: {groupId, intentId: intent.id} satisfies Hold,
    [paymentPath(groupId, eventId, userId)]: {
      ...purpose.agreed,
      currency: intent.currency ?? currencyOf(event, type),
      registrationTypeId: type.id,
      status: 'scheduled',
    },
    [reservation]: null,
  })
  // Users who were removed after the event get no refund for it.
  if (former && !former.hasLeft) releaseIntent(database, readIntent(database, former.intentId))
}
