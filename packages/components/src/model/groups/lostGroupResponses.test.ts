import type {LoggingService} from '@/model/analytics/LoggingService'
import {createCommunityChat, FirebaseDeleteConversation} from '@/model/chat/conversations'
import {FirebaseLeaveConversation} from '@/model/chat/participation'
import {signInLeader, startTestBackEnd} from '@/model/data/testBackEnd'
import {FirebaseCreateEmailInvites} from '@/model/invites/FirebaseCreateEmailInvites'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {neighbour, samplePeople} from '@emulators/samples/samplePeople'
import {CommunityFirebase} from './CommunityFirebase'

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
beforeAll(async () => {
  backEnd = await startTestBackEnd()
  await signInLeader()
})
afterAll(() => backEnd.stop())

const logger = {logEvent: jest.fn()} as unknown as LoggingService
const communityId = 'sample-runners'
const {userId} = samplePeople.leader
const memberId = samplePeople.member.userId
const leavingId = neighbour(1)

const loseResponse = (name: string, times = 1) =>
  backEnd.world.faults.set(name, {code: 'unavailable', isLate: true, times})
const makeTopic = async (chatSubType: string, title: string) => {
  const {threadId} = await createCommunityChat({
    chatSubType,
    communityId,
    logger,
    requestId: title,
    title,
    userIds: [userId, memberId],
  })
  return threadId
}
const countThreads = (title: string) =>
  Object.values(
    backEnd.world.database.read<Record<string, {name?: string}>>('threads') ?? {},
  ).filter(({name}) => name === title).length

it('a topic is created, left and deleted once although the responses get lost', async () => {
  loseResponse('chat-createCommunityChat')
  const threadId = await makeTopic('private', 'Hill repeats')
  expect(countThreads('Hill repeats')).toBe(1)
  const thread = {communityId, threadId, threadType: 'chatCommunity'}
  loseResponse('api-remove:chatMember')
  await FirebaseLeaveConversation({...thread, logger, userId})
  const other = await makeTopic('private', 'Track night')
  loseResponse('api-remove:topic')
  await FirebaseDeleteConversation({logger, thread: {...thread, threadId: other}})
  expect(countThreads('Track night')).toBe(0)
})

it('invitations count as sent although the response gets lost', async () => {
  loseResponse('invites-sendEmailInvites')
  const emails = ['ada@example.com']
  const answer = await FirebaseCreateEmailInvites({communityId, emails, logger})(
    jest.fn(),
    jest.fn(),
    undefined,
  )
  expect(answer?.heldBack ?? []).toEqual([])
})

it('a member is removed although the response gets lost', async () => {
  loseResponse('api-remove:communityMember')
  await CommunityFirebase.RemoveMember({communityId, logger, memberId: leavingId})
  expect(backEnd.world.database.read(`communityMembers/${communityId}/${leavingId}`)).toBeNull()
})

it('a join request is approved although no response arrives', async () => {
  const prospectUserId = neighbour(40)
  const {database} = backEnd.world
  const member = `communityMembers/${communityId}/${prospectUserId}`
  database.write({
    [`communityProspects/${communityId}/${prospectUserId}`]: {prospectUserId, status: 'pending'},
    [member]: null,
  })
  loseResponse('members-approveCommunityProspect', 2)
  await MembersFirebase.InviteProspectiveMember({communityId, prospectUserId})
  expect(database.read(member)).not.toBeNull()
})
