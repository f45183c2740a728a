import type {GroupFeedPage} from '@/model/groups/useGroupFeedQuery'
import {feedRows, nameOfDay} from './feedRows'

const page = (...times: Date[]): GroupFeedPage => ({
  items: times.map(time => ({id: `at ${time.getHours()}`, type: 'note', updatedAt: +time})),
})

const at = (day: number, hour: number, minute = 0) => new Date(2026, 2, day, hour, minute)

const outline = (pages: GroupFeedPage[]) =>
  feedRows(pages).map(row => ('item' in row ? row.item.id : `day ${new Date(row.dayOf).getDate()}`))

it('adds one header per consecutive day, even if the day spans two pages', () => {
  expect(outline([page(at(9, 20), at(9, 8)), {}, page(at(9, 7), at(8, 23), at(9, 1))])).toEqual([
    'day 9',
    'at 20',
    'at 8',
    'at 7',
    'day 8',
    'at 23',
    'day 9',
    'at 1',
  ])
  expect(outline([page()])).toEqual([])
})

it.each([
  [at(9, 0), 'shared:today'],
  [at(8, 23, 59), 'shared:yesterday'],
  [at(8, 0), 'shared:yesterday'],
  [at(7, 23, 59), undefined],
  [at(10, 0), undefined],
])('on 9 March, names %s %s', (time, name) => {
  expect(nameOfDay(+time, +at(9, 0, 5))).toBe(name)
})
