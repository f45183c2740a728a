import {DAY} from '../durations.ts'
import {setRepStatus} from '../records/groupMembers.ts'
import type {World} from '../World.ts'
import {neighbour, samplePeople} from './samplePeople.ts'

/** Adds group representatives, a secret role and invitees. */
export function addMemberSamples({database}: World) {
  const now = Date.now()
  const {supporter} = samplePeople
  const runners = 'sample-runners'

  setRepStatus(database, runners, neighbour(14), 'active')
  setRepStatus(database, runners, neighbour(17), 'pending')
  const mentors = {
    communityId: runners,
    createdAt: now - 90 * DAY,
    description: 'They look after people who come back from an injury.',
    icon: 'hand-heart',
    id: 'sample-mentors',
    name: 'Quiet helpers',
    order: 2,
    roleType: 'custom',
    secret: true,
    updatedAt: now - 90 * DAY,
  }
  database.write({
    [`communityRoleMembers/${runners}/${mentors.id}`]: {
      [neighbour(1)]: true,
      [neighbour(12)]: true,
    },
    [`communityRoles/${runners}/${mentors.id}`]: mentors,
    [`invites/communityInvitees/${runners}`]: {
      'sample-invitee-1': {email: 'tomas@example.com', firstName: 'Tomás', lastName: 'Rivera'},
      'sample-invitee-2': {email: 'early-bird@example.com'},
    },
  })

  const choir = 'sample-choir'
  setRepStatus(database, choir, supporter.userId, 'pending')
}
