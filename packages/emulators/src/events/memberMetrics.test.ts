import {DAY, HOUR} from '../durations.ts'
import {openFoundedGroup} from '../testWorld.ts'
import {updateDueMetrics} from './memberMetrics.ts'

async function openWalkers() {
  const founded = await openFoundedGroup()
  const {call, group, leader, world} = founded
  /** Creates an event that started some hours ago, and returns its id. */
  const createWalk = async (hoursAgo: number) => {
    const timestamp = Date.now() - hoursAgo * HOUR
    const event = {communityId: group, name: 'Walk', timestamp, timestampEnd: timestamp + HOUR}
    return String(await call(leader, 'events-createEvent', {event, eventType: 'live'}))
  }
  const checkIn = (eventId: string, userId: string, checkedIn = true) =>
    call(leader, 'events-checkInAttendee', {checkedIn, eventId, userId})
  const readCounts = (userId: string) => {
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
  return {...founded, checkIn, readCounts, createWalk}
}

it('counts the events that members attend and host, and the people whom they invite', async () => {
  const {checkIn, leader, member, readCounts, visitor, createWalk, world} = await openWalkers()
  const walks = [await createWalk(3), await createWalk(2), await createWalk(-3)]
  await checkIn(walks[0]!, member)
  await checkIn(walks[1]!, member)
  await checkIn(walks[1]!, visitor)
  expect(readCounts(leader)).toEqual({attended: 0, attendedThisMonth: 0, hosted: 2, invited: 2})
  expect(readCounts(member)).toMatchObject({attended: 2, hosted: 0})
  updateDueMetrics(world, Date.now() + DAY)
  expect(readCounts(leader)).toMatchObject({hosted: 3})
})

it('no longer counts an event, nor its milestone, after a member was removed from its list', async () => {
  const {call, checkIn, group, leader, member, readCounts, createWalk, world} = await openWalkers()
  const eventId = await createWalk(2)
  await checkIn(eventId, member)
  const celebration = `userSettings/${member}/groupSettings/${group}/checkInMilestoneByVariant`
  expect(world.database.read(`${celebration}/firstCheckIn`)).toMatchObject({eventId})
  await call(leader, 'events-updateOneRsvp', {eventId, rsvpStatus: '', userId: member})
  expect(readCounts(member)).toMatchObject({attended: 0, attendedThisMonth: 0})
  expect(world.database.read(celebration)).toBeNull()
})

it('restores the metrics of members who join again', async () => {
  const {call, checkIn, group, join, leader, member, readCounts, createWalk} = await openWalkers()
  await checkIn(await createWalk(2), member)
  await call(member, 'api-remove', {communityId: group, type: 'communityMember'})
  await join(member)
  expect(readCounts(member)).toMatchObject({attended: 1})
  expect(readCounts(leader)).toMatchObject({invited: 2})
  await call(member, 'user-deleteAccount')
  expect(readCounts(leader)).toMatchObject({invited: 1})
})

it('restarts monthly counts when the month starts in the group’s time zone', async () => {
  const {checkIn, group, member, readCounts, createWalk, world} = await openWalkers()
  expect(world.database.read(`communityProfiles/${group}/timezone`)).toBe('Asia/Tokyo')
  const eventId = await createWalk(2)
  await checkIn(eventId, member)
  const attendedAt = (time: string) => {
    updateDueMetrics(world, Date.parse(time))
    return readCounts(member)
  }
  world.database.write({[`events/v2/${eventId}/timestamp`]: Date.parse('2030-01-30T12:00:00Z')})
  // 23:30 and 00:30 in Tokyo.
  expect(attendedAt('2030-01-31T14:30:00Z')).toMatchObject({attended: 1, attendedThisMonth: 1})
  expect(attendedAt('2030-01-31T15:30:00Z')).toMatchObject({attended: 1, attendedThisMonth: 0})
})
