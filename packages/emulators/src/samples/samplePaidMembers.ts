import type {World} from '../World.ts'
import {neighbour} from './samplePeople.ts'

const choir = 'sample-choir'

/** Adds plan requests, a scheduled plan change and an exempt role to a paid group. */
export function addPaidMembers({database}: World) {
  const now = Date.now()
  const accompanists = {
    communityId: choir,
    createdAt: now,
    description: 'They play so that we can sing.',
    icon: 'piano',
    id: 'sample-accompanists',
    name: 'Accompanists',
    order: 1,
    roleType: 'custom',
    updatedAt: now,
  }
  const root = 'stripe/subscriptions'
  const moved = neighbour(3)
  const newcomer = neighbour(22)
  database.write({
    [`communityRoleMembers/${choir}/${accompanists.id}/${neighbour(8)}`]: true,
    [`communityRoles/${choir}/${accompanists.id}`]: {
      ...accompanists,
      benefits: {paidMembershipExempt: true},
    },
    // Scheduled first, so that assigning the plan below sends no notification.
    [`${root}/byGroup/${choir}/${moved}/nextPeriodPriceId`]: 'choir-soloist',
    [`${root}/byUser/${moved}/sub_${choir}_${moved}/nextPeriodPriceId`]: 'choir-soloist',
  })
  database.write({
    // A member on trial and a prospective member both request the reduced plan.
    [`communityProspects/${choir}/${newcomer}`]: {
      creationTimestamp: now,
      prospectiveUserId: newcomer,
      status: 'pending',
    },
    [`${root}/membershipPlanRequests/${choir}`]: {
      [neighbour(9)]: 'choir-reduced',
      [newcomer]: 'choir-reduced',
    },
    [`${root}/membershipPlanAssignments/${choir}/${moved}`]: 'choir-soloist',
    [`userSettings/${neighbour(9)}/prospectiveCommunities/${choir}`]: true,
    [`userSettings/${newcomer}/prospectiveCommunities/${choir}`]: true,
  })
}
