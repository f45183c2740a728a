import {DAY} from '../durations.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {openFoundedGroup, openTestWorld} from '../testWorld.ts'

it('hears nothing of an event from its own host', async () => {
  const {call, world} = openTestWorld()
  const {communityId, hostUserIds} =
    world.database.read<EventRecord>('events/v2/sample-weekly') ?? {}
  const rating = {communityId, eventId: 'sample-weekly', feedback: {rating: 5}}
  const [host = ''] = Object.keys(hostUserIds ?? {})
  await expect(call(host, 'feedback-submitFeedback', rating)).rejects.toThrow('guests')
})

it('keeps what a group is told twice within a moment once, and what it is told again later', async () => {
  const {call, group, member, world} = await openFoundedGroup()
  const tell = () =>
    call(member, 'feedback-submitFeedback', {communityId: group, feedback: {rating: 5}})
  const count = () =>
    Object.keys(world.database.read<object>(`communityFeedback/${group}`) ?? {}).length
  await tell()
  await tell()
  expect(count()).toBe(1)
  world.database.write({[`groupFeedback/${group}/${member}/createdAt`]: Date.now() - DAY})
  await tell()
  expect(count()).toBe(2)
})
