import {findMember, isBanned} from '../records/membership.ts'
import type {World} from '../World.ts'

/** Somebody from outside who asks for a plan stands among those who ask to join: leaders look there. */
export function followPlanRequest({database}: World, groupId: string, userId: string) {
  const request = `communityProspects/${groupId}/${userId}`
  if (
    database.read(`stripe/subscriptions/membershipPlanRequests/${groupId}/${userId}`) === null ||
    findMember(database, groupId, userId) ||
    isBanned(database, groupId, userId) ||
    database.read(request) !== null
  ) {
    return
  }
  database.write({
    [request]: {creationTimestamp: Date.now(), prospectiveUserId: userId, status: 'pending'},
  })
}
