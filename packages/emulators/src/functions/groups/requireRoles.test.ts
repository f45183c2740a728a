import {openTestWorld} from '../../testWorld.ts'
import {samplePeople} from '../../samples/samplePeople.ts'

const {leader, member} = samplePeople
const communityId = 'sample-runners'
const deletedRoleId = 'deleted-role'
const benefit = {communityId, discount: {code: 'RUN'}, name: 'Shoes', type: 'exclusive'}
const plan = {
  amountInCents: 1000,
  currency: 'usd',
  interval: 'month',
  intervalCount: 1,
  label: 'Gold',
}

it.each([
  ['a topic', 'chat-createCommunityChat', {roleIds: [deletedRoleId], title: 'Captains'}],
  [
    'a benefit',
    'api-create',
    {benefit: {...benefit, roleIds: {[deletedRoleId]: true}}, type: 'benefit'},
  ],
  ['a plan', 'api-create', {plan: {...plan, roleIds: [deletedRoleId]}, type: 'membershipPlan'}],
  ['a permission', 'api-update', {topicsCreateRoleIds: [deletedRoleId], type: 'rolePermissions'}],
  [
    'a member',
    'api-update',
    {addedRoleIds: [deletedRoleId], memberUserId: member.userId, type: 'communityMember'},
  ],
] as const)('rejects %s with a role that another leader has deleted', async (_, name, payload) => {
  const {call} = openTestWorld()
  const refused = call(leader.userId, name, {communityId, ...payload})
  await expect(refused).rejects.toMatchObject({
    details: {reason: 'role-gone', roleIds: [deletedRoleId]},
  })
})
