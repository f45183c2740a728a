import {HOUR} from '../durations.ts'
import {openFoundedGroup, openTestWorld} from '../testWorld.ts'

it('updates all copies of an event’s data when a host changes the event', async () => {
  const {call, group, leader, member, world} = await openFoundedGroup()
  const read = <T>(path: string) => world.database.read<T>(path)
  const timestamp = Date.now() + HOUR
  const eventId = await call<string>(leader, 'events-createEvent', {
    event: {communityId: group, name: 'Walk', timestamp},
    eventType: 'live',
  })
  await call(member, 'events-updateOneRsvp', {eventId, rsvpStatus: 'yes', userId: member})
  const flyer = `events/v2/${eventId}/promotionMediaStatus`
  world.database.write({
    [flyer]: 'ok',
    [`communityProfiles/${group}/latestEventCreationTimestamp`]: 1,
  })
  await call(leader, 'api-update', {eventId, type: 'event', updates: {name: 'Night walk'}})
  expect(read(`userChatState/event/${member}/${eventId}/chatName`)).toBe('Night walk')
  expect(read(`communityEvents/${group}/${eventId}/eventName`)).toBe('Night walk')
  // Clients reload their event lists, and the next request for a flyer draws a new one.
  expect(read(`communityProfiles/${group}/latestEventCreationTimestamp`)).toBeGreaterThan(
    timestamp - 2 * HOUR,
  )
  expect(read(flyer)).toBeNull()
  const groupName = `communityProfiles/${group}/communityName`
  world.database.write({[flyer]: 'ok', [groupName]: read(groupName)})
  expect(read(flyer)).toBe('ok')
  world.database.write({[groupName]: 'Owls'})
  expect(read(flyer)).toBeNull()

  const inboxPath = `inbox/notifications/${member}/event_${eventId}`
  world.database.write({[inboxPath]: {title: 'Night walk'}})
  await call(leader, 'api-remove', {communityId: group, eventId, type: 'event'})
  expect(read(inboxPath)).toBeNull()
})

it('discards a flyer if the event was moved while it was drawn', async () => {
  const {call, world} = openTestWorld()
  const event = {eventId: 'sample-weekly', type: 'event'}
  const path = `events/v2/${event.eventId}`
  world.database.write({[`${path}/image`]: 'no picture'})
  const draw = async (meanwhile: () => Promise<unknown>) => {
    await call('sample-leader', 'events-updateShareableImage', event)
    await meanwhile()
    await new Promise(resolve => setTimeout(resolve, 50))
    return world.database.read(`${path}/promotionMediaStatus`)
  }
  expect(await draw(async () => undefined)).toBe('disabled')
  const updates = {location: 'New Pier'}
  expect(await draw(() => call('sample-leader', 'api-update', {...event, updates}))).toBeNull()
})

it('removes notifications and badges of a deleted topic', async () => {
  const {call, group, leader, member, world} = await openFoundedGroup()
  const {threadId} = await call<{threadId: string}>(leader, 'threads-createTopic', {
    communityId: group,
    title: 'Routes',
  })
  const inboxPath = `inbox/notifications/${member}/thread_${threadId}`
  const badge = `inAppBadges/${member}/communityBottomNavBadges/${group}/topics`
  expect(world.database.read(inboxPath)).not.toBeNull()
  expect(world.database.read(badge)).toBe(1)
  await call(leader, 'api-remove', {communityId: group, threadId, type: 'topic'})
  expect(world.database.read(inboxPath)).toBeNull()
  expect(world.database.read(badge)).toBeNull()
})

it('updates a user’s new name in topics, invitations and member lists', async () => {
  const {call, group, leader, world} = await openFoundedGroup()
  const {threadId} = await call<{threadId: string}>(leader, 'threads-createTopic', {
    communityId: group,
    title: 'Routes',
  })
  world.database.write({[`userSettings/${leader}/fullName`]: 'Maya Berg'})
  const names = [
    `threadMembers/${group}/${threadId}/${leader}/fullName`,
    'invites/personal/founders-link/owner/name',
    `communityMembers/${group}/${leader}/fullName`,
  ].map(path => world.database.read(path))
  expect(names).toEqual(Array(3).fill('Maya Berg'))
})

it('updates the titles of inbox items when events, topics and people are renamed', async () => {
  const {call, group, leader, member, visitor, world} = await openFoundedGroup()
  const eventId = await call<string>(leader, 'events-createEvent', {
    event: {
      communityId: group,
      name: 'Walk',
      notificationMode: 'allMembers',
      timestamp: Date.now() + HOUR,
    },
    eventType: 'live',
  })
  const topic = {communityId: group, title: 'Routes'}
  const {threadId} = await call<{threadId: string}>(leader, 'threads-createTopic', topic)
  await call(leader, 'api-update', {eventId, type: 'event', updates: {name: 'Night walk'}})
  world.database.write({
    [`communities/${group}/communityThreads/${threadId}/name`]: 'Ways',
    [`userSettings/${visitor}/fullName`]: 'Noor Berg',
  })
  const inboxIds = [`event_${eventId}`, `thread_${threadId}`, `member_${group}_${visitor}`]
  const titles = inboxIds.map(id =>
    world.database.read(`inbox/notifications/${member}/${id}/title`),
  )
  expect(titles).toEqual(['Night walk', 'Ways', 'Noor Berg'])

  // Former members are no longer announced as new.
  await call(visitor, 'api-remove', {communityId: group, type: 'communityMember'})
  expect(world.database.read(`inbox/notifications/${member}/${inboxIds[2]}`)).toBeNull()
})
