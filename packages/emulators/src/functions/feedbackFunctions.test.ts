import {DAY} from '../durations.ts'
import type {EventRecord} from '../events/eventRecords.ts'
import {openFoundedGroup, openTestWorld} from '../testWorld.ts'

it('rejects feedback from a host of the event', async () => {
  const {call, world} = openTestWorld()
  const {communityId, hostUserIds} =
    world.database.read<EventRecord>('events/v2/sample-weekly') ?? {}
  const rating = {communityId, eventId: 'sample-weekly', feedback: {rating: 5}}
  const [host = ''] = Object.keys(hostUserIds ?? {})
  await expect(call(host, 'feedback-submitFeedback', rating)).rejects.toThrow('guests')
})

it('ignores repeated group feedback within an hour, and stores it again later', async () => {
  const {call, group, member, world} = await openFoundedGroup()
  const submit = () =>
    call(member, 'feedback-submitFeedback', {communityId: group, feedback: {rating: 5}})
  const count = () =>
    Object.keys(world.database.read<object>(`communityFeedback/${group}`) ?? {}).length
  await submit()
  await submit()
  expect(count()).toBe(1)
  world.database.write({[`groupFeedback/${group}/${member}/createdAt`]: Date.now() - DAY})
  await submit()
  expect(count()).toBe(2)
})

it('keeps both texts if a guest gives feedback on an event from a second device', async () => {
  const {call, world} = openTestWorld()
  const list = 'communityFeedback/sample-runners'
  world.database.write({[list]: null})
  const submit = (feedback: object) =>
    call('sample-neighbour-07', 'feedback-submitFeedback', {
      communityId: 'sample-runners',
      eventId: 'sample-weekly',
      feedback,
    })
  await submit({rating: 5, testimonialText: 'More hills'})
  await submit({anonymous: true, rating: 1, testimonialText: 'Too fast'})
  const stored = Object.values(world.database.read<object>(list) ?? {})
  expect(stored).toHaveLength(2)
  expect(stored).toEqual(
    expect.arrayContaining([
      expect.objectContaining({testimonialText: 'More hills', userId: 'sample-neighbour-07'}),
      expect.objectContaining({testimonialText: 'Too fast', userId: 'anonymous'}),
    ]),
  )
})

it('adds anonymous feedback to the inboxes of the group’s leaders, without its author', async () => {
  const {call, group, leader, member, world} = await openFoundedGroup()
  const feedback = {anonymous: true, rating: 2, testimonialText: 'Please stop posting our address'}
  await call(member, 'feedback-submitFeedback', {communityId: group, feedback})
  const readItem = (userId: string) =>
    world.database.read<object>(`inbox/notifications/${userId}/feedback_${group}`)
  expect(readItem(leader)).toMatchObject({deepLink: `/groupSettings/${group}/feedback/view`})
  expect(JSON.stringify(readItem(leader))).not.toContain(member)
  expect(readItem(member)).toBeNull()
})
