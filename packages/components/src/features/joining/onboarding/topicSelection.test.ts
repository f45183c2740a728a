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
const fresh = {creationTimestamp: now}
const quiet = {creationTimestamp: 1, lastMessageAt: activeSince - 1}
const lasting = {...quiet, threadSubType: 'general'}

it.each([
  [
    'joined ones come first and use up the ticks',
    [...topics(5, recent), ...topics(3, joined)],
    'JJJ+++--',
  ],
  ['all joined ones are ticked', [...topics(7, joined), ...topics(1, fresh)], 'JJJJJJJ-'],
  [
    'quiet ones are left out, lasting ones are not',
    [...topics(2, quiet), ...topics(1, lasting)],
    '+',
  ],
  ['one without an id can be neither shown nor joined', [fresh, joined], ''],
])('%s', (_, list, expected) => {
  const marks = buildTopicSelection(list, activeSince).map(entry => {
    if (!entry.checked) return '-'
    return entry.joined ? 'J' : '+'
  })
  expect(marks.join('')).toBe(expected)
})
