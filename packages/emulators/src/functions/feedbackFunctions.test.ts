import {DAY} from '../durations.ts'
import {openFoundedGroup} from '../testWorld.ts'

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
