import {
  type EventListParts,
  mergeEventList,
  getPartVersions,
} from '../../../../components/src/model/events/eventListParts.ts'
import {DAY} from '../../durations.ts'
import type {EventRecord} from '../../events/eventRecords.ts'
import {saveEvent} from '../../events/saveEvent.ts'
import {openTestWorld} from '../../testWorld.ts'

const communityId = 'sample-runners'
const leader = 'sample-leader'
const hostUserIds = {[leader]: true}

it.each([
  ['communityEvents', 'events', {communityId}],
  ['myEvents', 'myEvents', {filter: 'upcoming'}],
  ['myEvents', 'myEvents', {filter: 'past'}],
])('returns only the changed weeks of %s (%s, %j)', async (type, field, payload) => {
  const {call, world} = openTestWorld()
  const save = (eventId: string, event: EventRecord | null) =>
    saveEvent(world.database, eventId, event)
  const direction = 'filter' in payload && payload.filter === 'past' ? -1 : 1
  const add = (eventId: string, day: number, name = eventId) =>
    save(eventId, {
      communityId,
      hostUserIds,
      name,
      timestamp: Date.now() + direction * (day * 7 + 1) * DAY,
    })
  for (let week = 0; week < 30; week += 1) add(`walk-${week}`, week)

  let cached: EventListParts = {}
  const ask = async () => {
    const whole = Object(await call(leader, 'api-fetch', {type, ...payload}))[field]
    const versions = getPartVersions(cached)
    const answer = Object(await call(leader, 'api-fetch', {type, ...payload, versions}))
    const sent: EventRecord[] = answer[field]
    cached = mergeEventList(cached, {events: sent, versions: answer.versions})
    expect(Object.values(cached).flatMap(({events}) => events)).toEqual(whole)
    return sent.map(({eventId}) => eventId)
  }
  expect((await ask()).length).toBeGreaterThanOrEqual(30)
  expect(await ask()).toEqual([])

  add('walk-3', 12, 'Moved')
  save('walk-20', null)
  const updated = await ask()
  expect(updated).toContain('walk-3')
  expect(updated).not.toContain('walk-25')
  expect(updated.length).toBeLessThan(12)
})

it('lists a personal event without hosts for its creator', async () => {
  const {call, world} = openTestWorld()
  saveEvent(world.database, 'picnic', {ownerId: leader, timestamp: Date.now() + DAY})
  const list = await call(leader, 'api-fetch', {filter: 'upcoming', type: 'myEvents'})
  expect(list).toMatchObject({
    myEvents: expect.arrayContaining([expect.objectContaining({eventId: 'picnic'})]),
  })
})
