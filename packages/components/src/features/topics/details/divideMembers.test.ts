import {addDays, startOfDay} from '@/model/time/dates'
import {divideMembers} from './divideMembers'

const now = Date.UTC(2026, 4, 20, 12)
const weekAgo = startOfDay(addDays(now, -7))
const names = {ann: 'ann', ben: 'Ben', cleo: 'Cleo', me: 'Maya'}

const divide = (joinedAt: Record<string, number>, lastViewedAt = 0) =>
  divideMembers(
    Object.fromEntries(
      Object.entries(joinedAt).map(([id, joinTimestamp]) => [id, {joinTimestamp}]),
    ),
    names,
    {lastViewedAt, now, userId: 'me'},
  )

it.each<[string, Record<string, number>, number, string[]]>([
  [
    'members who joined in the last seven days',
    {ann: weekAgo, ben: weekAgo + 1, me: 1},
    0,
    ['ben'],
  ],
  ['members who joined after the user', {ann: now - 3, ben: now - 1, me: now - 3}, 0, ['ben']],
  [
    'members who joined since the last visit',
    {ann: now - 3, ben: now - 1, me: 1},
    now - 3,
    ['ben'],
  ],
  ['nobody until the user’s own join time has loaded', {ann: now, ben: now}, 0, []],
])('lists as new %s', (_, joinedAt, lastViewedAt, newIds) =>
  expect(divide(joinedAt, lastViewedAt).newIds).toEqual(newIds),
)

it('sorts by name, ignoring case, with unnamed members last', () =>
  expect(divide({nobody: 1, cleo: 1, ben: 1, me: 1, ann: 1}).otherIds).toEqual([
    'ann',
    'ben',
    'cleo',
    'me',
    'nobody',
  ]))
