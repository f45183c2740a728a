import {signInLeader, startTestBackEnd} from '@/model/data/testBackEnd'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {assignPlan} from './assignPlan'

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
beforeAll(async () => {
  backEnd = await startTestBackEnd()
  await signInLeader()
})
afterAll(() => backEnd.stop())

const communityId = 'sample-choir'
const userId = 'sample-neighbour-03'
const assignment = `stripe/subscriptions/membershipPlanAssignments/${communityId}/${userId}`
const request = `communityProspects/${communityId}/${userId}`

it.each([
  [
    'assigns a plan',
    assignment,
    {newer: 'choir-reduced', read: 'choir-founder', written: 'choir-soloist'},
    (planId: string) =>
      assignPlan({
        assignments: {[userId]: planId},
        communityId,
        planId: 'choir-soloist',
        userIds: [userId],
      }),
  ],
  [
    'rejects a join request',
    request,
    {newer: {creationTimestamp: 2}, read: {creationTimestamp: 1}, written: null},
    (read: object) => MembersFirebase.IgnoreProspectiveMember(communityId, userId, read),
  ],
])('%s only if the stored value hasn’t changed since it was read', async (_, path, values, run) => {
  const {database} = backEnd.world
  const save = () => run(values.read as never)
  database.write({[path]: values.newer})
  await expect(save()).rejects.toMatchObject({details: {reason: 'changed-meanwhile'}})
  expect(database.read(path)).toEqual(values.newer)
  database.write({[path]: values.read})
  await save()
  expect(database.read(path)).toEqual(values.written)
})
