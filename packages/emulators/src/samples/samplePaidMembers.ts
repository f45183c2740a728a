import type {World} from '../World.ts'
import {neighbour} from './samplePeople.ts'

const choir = 'sample-choir'

/** What leaders of a paid group decide about people: requests for a plan, a move, somebody who need not pay. */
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
    // Was told long ago.
    [`${root}/byGroup/${choir}/${moved}/nextPeriodPriceId`]: 'choir-soloist',
    [`${root}/byUser/${moved}/sub_${choir}_${moved}/nextPeriodPriceId`]: 'choir-soloist',
  })
  database.write({
    // A singer on trial and somebody who would like to join both ask for the reduced fee.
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
