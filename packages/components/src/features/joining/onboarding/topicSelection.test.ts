import {buildTopicSelection, threeMonthsBefore} from './topicSelection'

const now = new Date('2026-05-31T12:00').getTime()
const activeSince = threeMonthsBefore(now)

it('counts three calendar months back', () => {
  expect(new Date(activeSince)).toEqual(new Date('2026-02-28T12:00'))
})

const topics = (count: number, fields: object) =>
  Array.from({length: count}, (_, index) => ({
    ...fields,
    threadId: `${JSON.stringify(fields)}${index}`,
  }))
const joined = {joined: true}
const recent = {lastMessageAt: activeSince}
const recentlyCreated = {creationTimestamp: now}
const inactive = {creationTimestamp: 1, lastMessageAt: activeSince - 1}
const general = {...inactive, threadSubType: 'general'}

it.each([
  [
    'lists joined topics first, which count towards the preselected ones',
    [...topics(5, recent), ...topics(3, joined)],
    'JJJ+++--',
  ],
  [
    'preselects all joined topics',
    [...topics(7, joined), ...topics(1, recentlyCreated)],
    'JJJJJJJ-',
  ],
  [
    'omits inactive topics, except for general ones',
    [...topics(2, inactive), ...topics(1, general)],
    '+',
  ],
  ['omits topics without an id', [recentlyCreated, joined], ''],
])('%s', (_, list, expected) => {
  const marks = buildTopicSelection(list, activeSince).map(entry => {
    if (!entry.checked) return '-'
    return entry.joined ? 'J' : '+'
  })
  expect(marks.join('')).toBe(expected)
})
