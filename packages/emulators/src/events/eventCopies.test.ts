import {HOUR} from '../durations.ts'
import {openFoundedGroup, openTestWorld} from '../testWorld.ts'

it('brings a host’s changes to all that repeats them', async () => {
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
  // Open lists ask again, and the next who shares the event gets a new picture.
  expect(read(`communityProfiles/${group}/latestEventCreationTimestamp`)).toBeGreaterThan(
    timestamp - 2 * HOUR,
  )
  expect(read(flyer)).toBeNull()
  const groupName = `communityProfiles/${group}/communityName`
  world.database.write({[flyer]: 'ok', [groupName]: read(groupName)})
  expect(read(flyer)).toBe('ok')
  world.database.write({[groupName]: 'Owls'})
  expect(read(flyer)).toBeNull()

  const news = `inbox/notifications/${member}/event_${eventId}`
  world.database.write({[news]: {title: 'Night walk'}})
  await call(leader, 'api-remove', {communityId: group, eventId, type: 'event'})
  expect(read(news)).toBeNull()
})

it('keeps no flyer of an event that was moved while it was drawn', async () => {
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

it('takes the news of a deleted topic along', async () => {
  const {call, group, leader, member, world} = await openFoundedGroup()
  const {threadId} = await call<{threadId: string}>(leader, 'threads-createTopic', {
    communityId: group,
    title: 'Routes',
  })
  const news = `inbox/notifications/${member}/thread_${threadId}`
  const badge = `inAppBadges/${member}/communityBottomNavBadges/${group}/topics`
  expect(world.database.read(news)).not.toBeNull()
  expect(world.database.read(badge)).toBe(1)
  await call(leader, 'api-remove', {communityId: group, threadId, type: 'topic'})
  expect(world.database.read(news)).toBeNull()
  expect(world.database.read(badge)).toBeNull()
})

it('brings a new name to whatever somebody started, joined or sent', async () => {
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

it('heads news by the names that events, topics and people have now', async () => {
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
  const news = [`event_${eventId}`, `thread_${threadId}`, `member_${group}_${visitor}`]
  const titles = news.map(id => world.database.read(`inbox/notifications/${member}/${id}/title`))
  expect(titles).toEqual(['Night walk', 'Ways', 'Noor Berg'])

  // Nobody is asked to say hello to whoever has gone.
  await call(visitor, 'api-remove', {communityId: group, type: 'communityMember'})
  expect(world.database.read(`inbox/notifications/${member}/${news[2]}`)).toBeNull()
})
