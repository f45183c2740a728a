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
    'puts a member on a plan',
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
    'turns down a request to join',
    request,
    {newer: {creationTimestamp: 2}, read: {creationTimestamp: 1}, written: null},
    (read: object) => MembersFirebase.IgnoreProspectiveMember(communityId, userId, read),
  ],
])('a leader %s as they read it, and over nobody’s newer choice', async (_, path, values, run) => {
  const {database} = backEnd.world
  const decide = () => run(values.read as never)
  database.write({[path]: values.newer})
  await expect(decide()).rejects.toMatchObject({details: {reason: 'changed-meanwhile'}})
  expect(database.read(path)).toEqual(values.newer)
  database.write({[path]: values.read})
  await decide()
  expect(database.read(path)).toEqual(values.written)
})
