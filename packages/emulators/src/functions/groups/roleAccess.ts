import type {Thread} from '../../chat/threads.ts'
import {listBenefits} from '../../content/benefits.ts'
import type {Database} from '../../database/Database.ts'
import {hasEnded, readAllEvents} from '../../events/eventRecords.ts'
import {readPaymentSettings} from '../../payments/paymentRecords.ts'

/** Returns the ids of content that is exclusive to a role, and the membership plans that include the role. */
export function describeRoleAccess(database: Database, groupId: string, roleId: string) {
  const isForRole = ({roleIds}: {roleIds?: object | null}) => roleId in (roleIds ?? {})
  const {active, membershipPlans = {}} = readPaymentSettings(database, groupId)
  const threads = Object.entries(database.read<Record<string, Thread>>('threads') ?? {})
  return {
    exclusiveAccess: {
      benefits: listBenefits(database, groupId)
        .filter(([, benefit]) => isForRole(benefit))
        .map(([benefitId]) => benefitId),
      events: readAllEvents(database)
        .filter(
          ({event}) =>
            event.communityId === groupId &&
            isForRole(event) &&
            !event.isDraft &&
            !event.canceled &&
            !hasEnded(event),
        )
        .map(({eventId}) => eventId),
      topics: threads
        .filter(
          ([threadId, {chatType, communityId}]) =>
            chatType === 'chatCommunity' &&
            communityId === groupId &&
            database.read(`chatMembers/${threadId}/roleIds/${roleId}`) !== null,
        )
        .map(([threadId]) => threadId),
    },
    grantedByMembershipPlans: Object.values(membershipPlans)
      .filter(plan => active && plan.active && plan.userVisible && isForRole(plan))
      .map(({name}) => ({planName: name})),
  }
}
