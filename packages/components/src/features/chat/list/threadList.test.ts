import type {MessageRecord, ThreadUpdate} from '@/model/chat/chatRecords'
import {MINUTE} from '@/model/time/durations'
import {buildRows} from './rows'
import {
  keyExtractor,
  mergeThreadItems,
  type ThreadListItem,
  type ThreadRecords,
  withoutGap,
} from './threadListItems'

const message = (key: string, createdAt: number, ownerId = 'ann'): MessageRecord => ({
  createdAt,
  key,
  ownerId,
})
const update = (
  key: string,
  updateTimestamp: number,
  updateType: ThreadUpdate['updateType'] = 'title_updated',
): ThreadUpdate => ({key, updateTimestamp, updateType})
const byKey = <Record extends {key?: string}>(...records: Record[]) =>
  Object.fromEntries(records.map(record => [record.key, record]))

const keys = (items: readonly ThreadListItem[]) => items.map(keyExtractor).join(' ')

describe('mergeThreadItems', () => {
  const records: ThreadRecords = {
    messages: byKey(message('a', 5), message('b', 5), message('c', 1)),
    polls: {p: {createdAt: 5, id: 'p'}},
    updates: byKey(update('u', 5), update('joined', 6, 'member_added')),
  }

  it.each([
    ['chatGroup', 'joined p u b a c'],
    ['communityThread', 'p u b a c'],
    ['chatDirect', 'p b a c'],
  ])('sorts the items of a %s', (threadType, expected) => {
    expect(keys(mergeThreadItems(records, threadType))).toBe(expected)
  })

  it('reuses unchanged items, and inserts new and changed ones in order', () => {
    const before = mergeThreadItems(records, 'chatGroup')
    expect(mergeThreadItems({...records}, 'chatGroup', before)).toBe(before)
    const messages = {...records.messages, a: message('a', 9), d: message('d', 3)}
    const after = mergeThreadItems({...records, messages}, 'chatGroup', before)
    expect(keys(after)).toBe('a joined p u b d c')
    expect(after.filter(item => !before.includes(item)).map(keyExtractor)).toEqual(['a', 'd'])
    const deleted = {...records.messages, a: {...message('a', 5), deleted: true}}
    expect(keys(mergeThreadItems({...records, messages: deleted}, 'chatGroup', before))).toBe(
      keys(before),
    )
    const {a: _, ...rest} = messages
    const fewer = mergeThreadItems({...records, messages: rest}, 'chatGroup', after)
    expect(keys(fewer)).toBe('joined p u b d c')
  })
})

it('hides an old poll until the messages after it have loaded', () => {
  const messages = byKey(message('a', 5), message('b', 6))
  const items = mergeThreadItems({messages, polls: {p: {createdAt: 1, id: 'p'}}}, 'chatGroup')
  expect(keys(withoutGap(items, 2))).toBe('b a')
  expect(keys(withoutGap(items, 3))).toBe('b a p')
})

describe('buildRows', () => {
  const rowsOf = (messages: MessageRecord[], updates: ThreadUpdate[] = [], lastRead = 0) =>
    buildRows(
      mergeThreadItems({messages: byKey(...messages), updates: byKey(...updates)}, 'chatGroup'),
      {lastRead, userId: 'me'},
    )
  const marked = (
    rows: ReturnType<typeof rowsOf>,
    mark: 'isFirstUnread' | 'showSender' | 'showTimestamp',
  ) => keys(rows.filter(row => row[mark]).map(({item}) => item))

  it('shows the time after 15 minutes, and the author of the first of several messages', () => {
    const rows = rowsOf([
      message('a', 1),
      message('b', 15 * MINUTE),
      message('c', 30 * MINUTE),
      message('d', 31 * MINUTE, 'bo'),
    ])
    expect(marked(rows, 'showTimestamp')).toBe('c a')
    expect(marked(rows, 'showSender')).toBe('d a')
  })

  it('shows only the first of several name changes in a row', () => {
    const updates = [1, 2, 3].map(time => update(`u${time}`, time * MINUTE))
    const rows = rowsOf([], [...updates, update('left', 4 * MINUTE, 'member_removed')])
    expect(keys(rows.map(({item}) => item))).toBe('left u1')
  })

  it.each([
    ['the oldest new message', 5, 'b'],
    ['no message of the user', 8, ''],
    ['the first message if none was read', 0, 'a'],
  ])('marks as first unread: %s', (_, lastRead, expected) => {
    const messages = [message('a', 5), message('b', 6), message('c', 7), message('mine', 9, 'me')]
    expect(marked(rowsOf(messages, [], lastRead), 'isFirstUnread')).toBe(expected)
  })

  it.each([
    ['a name change instead of the message after it', 5, 'renamed'],
    ['the message after a hidden name change', 6, 'b'],
  ])('marks as first unread: %s', (_, lastRead, expected) => {
    const updates = [update('renamed', 6), update('hidden', 7)]
    const rows = rowsOf([message('a', 5), message('b', 8)], updates, lastRead)
    expect(marked(rows, 'isFirstUnread')).toBe(expected)
  })

  it('keeps visible times and authors when older messages load', () => {
    const messages = byKey(message('a', 1), message('b', 2))
    const options = {lastRead: 9, userId: 'me'}
    const before = buildRows(mergeThreadItems({messages}, 'chatGroup'), options)
    const more = {...messages, older: message('older', 0)}
    const after = buildRows(mergeThreadItems({messages: more}, 'chatGroup'), options, before)
    expect(after.slice(0, 2)).toEqual(before)
  })

  it('reuses unchanged rows', () => {
    const messages = byKey(message('a', 1), message('b', 2))
    const options = {lastRead: 9, userId: 'me'}
    const before = buildRows(mergeThreadItems({messages}, 'chatGroup'), options)
    const more = {...messages, c: message('c', 3)}
    const after = buildRows(mergeThreadItems({messages: more}, 'chatGroup'), options, before)
    expect(after.slice(1)).toEqual(before)
    expect(after.filter(row => !before.includes(row))).toHaveLength(1)
  })
})
