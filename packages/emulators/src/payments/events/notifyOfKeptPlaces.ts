import type {Database} from '../../database/Database.ts'
import type {World} from '../../World.ts'
import {notifyOfBilling} from '../billingDay.ts'
import {readHold} from './eventHolds.ts'
import {findPartyPhase, partyPhases} from './partyPhase.ts'
import {readParty} from './readParty.ts'
import {notifyOfCharge} from './notifyOfCharge.ts'
import {makeFree} from './updatePartyPayment.ts'

const readPartiesInGroup = (database: Database, groupId: string, userId: string) =>
  Object.keys(database.read<object>('eventHolds') ?? {}).flatMap(eventId => {
    const hold = readHold(database, eventId, userId)
    return hold?.groupId === groupId ? readParty(database, eventId, userId, hold) : []
  })

/**
 * Users who leave a group stay registered for its events: notifies them of upcoming charges. Places that cost
 * nothing at that time stay free. The texts stay in Activity, and must also be true after the user has joined
 * again.
 */
export function notifyOfKeptPlaces(world: World, groupId: string, userId: string) {
  for (const party of readPartiesInGroup(world.database, groupId, userId)) {
    const {event, eventId, facts} = party
    const {charge} = partyPhases[findPartyPhase(facts)]
    const isCharged = charge === 'later' || charge === 'withPlace'
    if (!event || !isCharged || facts.paymentState === 'none') continue
    if (facts.priceInCents === 0) {
      makeFree(world, party)
    } else if (charge === 'withPlace') {
      const toText = () =>
        [
          'You stay on the waitlist here, even if you are no longer in the group. If you get a place, your card is charged, unless you cancel before.',
          'グループのメンバーでなくなっても、このイベントのキャンセル待ちは続きます。参加が確定するとお支払いが行われます。不要な場合は、その前にキャンセルしてください。',
        ] as const
      notifyOfBilling(world, {billedAt: 0, event: {...event, eventId}, toText, userId})
    } else {
      notifyOfCharge(world, party, facts.billedAt, day => [
        `You keep your place here, even if you are no longer in the group. Your card is charged on ${day('en-US')}, unless you cancel before.`,
        `グループのメンバーでなくなっても、このイベントの参加登録は残ります。キャンセルしない場合、${day('ja-JP')}にお支払いが行われます。`,
      ])
    }
  }
}
