import {DAY} from '../../durations.ts'
import {joinGroup} from '../../records/groupMembers.ts'
import {openFoundedGroup} from '../../testWorld.ts'

type Page = {items: {id: string; updatedAt: number}[]; nextPageParam?: number}

it('returns each item once, even if members join between two pages', async () => {
  const {call, group, leader, world} = await openFoundedGroup()
  const now = Date.now()
  for (let day = 1; day <= 45; day += 1) {
    joinGroup(world.database, group, `reader-${day}`, {joinedAt: now - day * DAY})
  }
  const read = (pageParam?: number) =>
    call<Page>(leader, 'api-fetch', {communityId: group, type: 'groupFeed', pageParam})

  const itemIds: string[] = []
  let page = await read()
  const first = page.items.length
  for (let count = 1; ; count += 1) {
    itemIds.push(...page.items.map(({id}) => id))
    if (page.nextPageParam === undefined) break
    joinGroup(world.database, group, `late-${count}`, {joinedAt: now + count * DAY})
    page = await read(page.nextPageParam)
  }
  expect(first).toBe(20)
  expect(new Set(itemIds).size).toBe(itemIds.length)
  expect(itemIds.filter(id => id.startsWith('joined-')).length).toBeGreaterThanOrEqual(46)
  expect(itemIds).toContain('created')
})
