import {DAY} from '../durations.ts'
import {openFoundedGroup, openTestWorld} from '../testWorld.ts'
import {listAdmitted} from './admission.ts'
import {updateAllMembersVisibility} from './presence.ts'

it('hides members after more than 30 days without a visit, until they return', async () => {
  const {group, leader, member, visitor, world} = await openFoundedGroup()
  const {database} = world
  const listed = () => Object.keys(database.read<object>(`communityActiveMembers/${group}`) ?? {})
  updateAllMembersVisibility(world, Date.now() + 30 * DAY)
  expect(listed().toSorted()).toEqual([leader, member, visitor])
  let writeCount = 0
  database.onChange(paths => {
    if (paths.some(([list, id]) => list === 'communityHiddenMembers' && id === group))
      writeCount += 1
  })
  updateAllMembersVisibility(world, Date.now() + 31 * DAY)
  expect(listed()).toEqual([])
  // Each write updates the member count. Thousands of writes would block the back end for a minute.
  expect(writeCount).toBe(1)
  const visit = `userImpressionsByCommunity/${member}/${group}/Community/lastTimestamp`
  database.write({[visit]: Date.now()})
  expect(listed()).toEqual([member])
  // Devices that have cached the hidden members remove them.
  const deletions = Object.entries(
    database.read<Record<string, {memberId: string}>>(`deletions/communityScoped/${group}`) ?? {},
  )
  expect(deletions.map(([, {memberId}]) => memberId).toSorted()).toEqual([leader, visitor])
  // The keys don't reveal why: hidden members look like former ones, so nobody learns who hasn't paid.
  for (const [key] of deletions) expect(key).not.toMatch(/hidden|sample/)
})

it('stores the group that was opened last, which new devices start with', async () => {
  const {group, member, world} = await openFoundedGroup()
  const open = (groupId: string, time: number) => {
    jest.spyOn(Date, 'now').mockReturnValue(time)
    const visit = `userImpressionsByCommunity/${member}/${groupId}/Community/lastTimestamp`
    world.database.write({[visit]: time})
    jest.restoreAllMocks()
  }
  const now = Date.now()
  open(group, now + DAY)
  open('sample-runners', now + 2 * DAY)
  const path = `userSettings/${member}/communityLastActivity`
  const times = Object.entries(world.database.read<Record<string, number>>(path) ?? {})
  expect(times.toSorted(([, one], [, other]) => other - one)[0]?.[0]).toBe('sample-runners')
})

it('lists a member invited to a paid group without a trial only after they pay', async () => {
  const {call, world} = openTestWorld()
  const {database} = world
  const [group, visitor] = ['sample-climbers', 'sample-visitor'] as const
  const [leader = ''] = Object.keys(
    database.read<object>(`communityProfiles/${group}/leadUserIds`) ?? {},
  )
  const invite = {communityId: group, owner: {userId: leader}, type: 'personal'}
  database.write({
    'invites/personal/asked': invite,
    [`userSettings/${visitor}/personalInviteIds/asked`]: true,
  })
  await call(visitor, 'members-joinCommunity', {communityId: group, inviteId: 'asked'})
  const isListed = () => database.read(`communityActiveMembers/${group}/${visitor}`) !== null
  const isAnnounced = () =>
    database.read(`inbox/notifications/${leader}/member_${group}_${visitor}`) !== null
  const isAdmitted = () => listAdmitted(database, group).includes(visitor)
  expect([isListed(), isAdmitted(), isAnnounced()]).toEqual([false, false, false])
  const status = `stripe/subscriptions/membershipStatus/${group}/${visitor}`
  database.write({[status]: {status: 'active'}})
  expect([isListed(), isAdmitted(), isAnnounced()]).toEqual([true, true, true])
})
