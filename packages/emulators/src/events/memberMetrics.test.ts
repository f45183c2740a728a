import {DAY, HOUR} from '../durations.ts'
import {openFoundedGroup} from '../testWorld.ts'
import {updateDueMetrics} from './memberMetrics.ts'

async function openWalkers() {
  const founded = await openFoundedGroup()
  const {call, group, leader, world} = founded
  /** Answers the id of a walk that was due so many hours ago. */
  const walk = async (hoursAgo: number) => {
    const timestamp = Date.now() - hoursAgo * HOUR
    const event = {communityId: group, name: 'Walk', timestamp, timestampEnd: timestamp + HOUR}
    return String(await call(leader, 'events-createEvent', {event, eventType: 'live'}))
  }
  const checkIn = (eventId: string, userId: string, checkedIn = true) =>
    call(leader, 'events-checkInAttendee', {checkedIn, eventId, userId})
  const numbers = (userId: string) => {
    const read = (path: string) => world.database.read<Record<string, number>>(path) ?? {}
    const metrics = {
      ...read(`communityMembers/${group}/${userId}/metrics`),
      ...read(`communityMemberMetrics/${group}/${userId}`),
    }
    return {
      attended: metrics.allTimeEventAttendanceCount ?? 0,
      attendedThisMonth: metrics.currentMonthEventAttendanceCount ?? 0,
      hosted: metrics.allTimeHostCount ?? 0,
      invited: metrics.allTimeInviteCount ?? 0,
    }
  }
  return {...founded, checkIn, numbers, walk}
}

it('counts what members of any group attend and host, and whom they bring', async () => {
  const {checkIn, leader, member, numbers, visitor, walk, world} = await openWalkers()
  const walks = [await walk(3), await walk(2), await walk(-3)]
  await checkIn(walks[0]!, member)
  await checkIn(walks[1]!, member)
  await checkIn(walks[1]!, visitor)
  expect(numbers(leader)).toEqual({attended: 0, attendedThisMonth: 0, hosted: 2, invited: 2})
  expect(numbers(member)).toMatchObject({attended: 2, hosted: 0})
  updateDueMetrics(world, Date.now() + DAY)
  expect(numbers(leader)).toMatchObject({hosted: 3})
})

it('takes back what somebody is taken off the list for, with its celebration', async () => {
  const {call, checkIn, group, leader, member, numbers, walk, world} = await openWalkers()
  const eventId = await walk(2)
  await checkIn(eventId, member)
  const celebration = `userSettings/${member}/groupSettings/${group}/checkInMilestoneByVariant`
  expect(world.database.read(`${celebration}/firstCheckIn`)).toMatchObject({eventId})
  await call(leader, 'events-updateOneRsvp', {eventId, rsvpStatus: '', userId: member})
  expect(numbers(member)).toMatchObject({attended: 0, attendedThisMonth: 0})
  expect(world.database.read(celebration)).toBeNull()
})

it('gives whoever comes back to a group what they had there', async () => {
  const {call, checkIn, group, join, leader, member, numbers, walk} = await openWalkers()
  await checkIn(await walk(2), member)
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  await join(member)
  expect(numbers(member)).toMatchObject({attended: 1})
  expect(numbers(leader)).toMatchObject({invited: 2})
})

it('begins each month at none, when it begins where the group is', async () => {
  const {checkIn, group, member, numbers, walk, world} = await openWalkers()
  expect(world.database.read(`communityProfiles/${group}/timezone`)).toBe('Asia/Tokyo')
  const eventId = await walk(2)
  await checkIn(eventId, member)
  const attendedAt = (time: string) => {
    updateDueMetrics(world, Date.parse(time))
    return numbers(member)
  }
  world.database.write({[`events/v2/${eventId}/timestamp`]: Date.parse('2030-01-30T12:00:00Z')})
  // 23:30 and half past midnight in Tokyo.
  expect(attendedAt('2030-01-31T14:30:00Z')).toMatchObject({attended: 1, attendedThisMonth: 1})
  expect(attendedAt('2030-01-31T15:30:00Z')).toMatchObject({attended: 1, attendedThisMonth: 0})
})
