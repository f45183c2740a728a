import {AppColdStart} from '@/model/store/appActions'
import type {MessageReaction, ReactionEntry} from './reactionRecords'
import {
  groupSortedBySymbol,
  resolveLegacyReactionType,
  resolveToneAppliedReactionSymbol,
} from './reactionRules'
import {
  ACTION_CLEAR_SYMBOL_FOR_USER,
  ACTION_REACTIONS_REMOVED,
  ACTION_REACTIONS_UPDATED,
} from './reactionsActions'
import {makeReactionListForMessageSelector} from './reactionsSelectors'
import {ReactionsReducer, type ReactionsState} from './reactionsSlice'

type Action = Parameters<typeof ReactionsReducer>[1]

const threadId = 't'
const none = 9007199254740991
const reduce = (...actions: Action[]) =>
  actions.reduce<ReactionsState | undefined>(ReactionsReducer, undefined)!

const symbolForm = (fields: Partial<MessageReaction> = {}): MessageReaction => ({
  createdAt: 5,
  entityId: 'm',
  entityType: 'message',
  symbol: '👍',
  userId: 'ann',
  ...fields,
})
const numericForm = (reactionType: number | undefined, createdAt = 10): MessageReaction => ({
  createdAt,
  messageId: 'm',
  reactionType,
  userId: 'ann',
})
const update = (
  reactions: Record<string, MessageReaction>,
  options: {completeSince?: number; isLocal?: boolean} = {},
) => ACTION_REACTIONS_UPDATED({reactions, threadId, ...options})

const shown = ({FIELD_MESSAGE_TO_REACTIONS: threads}: ReactionsState) =>
  Object.values(threads.t?.m ?? {})
    .map(({reactionId, symbol}) => reactionId + symbol)
    .join(' ')
const times = (state: ReactionsState) => [
  state.minTimestampPerThread.t,
  state.maxTimestampPerThread.t,
]

it.each<[string, Record<string, MessageReaction>, string, number[]]>([
  [
    'replaces earlier reactions of the user with a numeric one',
    {b: numericForm(1), a: symbolForm()},
    'b❤️',
    [10, 10],
  ],
  ['uses the newest numeric reaction', {b: numericForm(6, 9), a: numericForm(2, 3)}, 'b🔥', [9, 9]],
  [
    'removes the reaction for an unknown number',
    {a: symbolForm(), b: numericForm(7)},
    '',
    [none, 0],
  ],
  [
    'removes the reaction for a missing number',
    {a: symbolForm(), b: numericForm(undefined)},
    '',
    [none, 0],
  ],
  [
    'keeps several symbols of a user',
    {a: symbolForm(), b: symbolForm({createdAt: 2, symbol: '🔥'})},
    'b🔥 a👍',
    [2, 5],
  ],
  ['ignores reactions to other entities', {a: symbolForm({entityType: 'photo'})}, '', [none, 0]],
])('%s', (_, reactions, expected, range) => {
  const state = reduce(update(reactions))
  expect(shown(state)).toBe(expected)
  expect(times(state)).toEqual(range)
})

it('a complete response removes missing reactions, except older ones and those still being sent', () => {
  const existing = [
    update({
      kept: symbolForm(),
      older: symbolForm({createdAt: 1}),
      withdrawn: symbolForm({createdAt: 2, userId: 'bo'}),
    }),
    update({sending: symbolForm({createdAt: 9, symbol: '🔥'})}, {isLocal: true}),
  ]
  const answer = update({kept: symbolForm()}, {completeSince: 2})
  const before = reduce(...existing)
  const state = ReactionsReducer(before, answer)
  const keptOf = ({FIELD_MESSAGE_TO_REACTIONS: threads}: ReactionsState) => threads.t.m.kept
  expect(keptOf(state)).toBe(keptOf(before))
  expect(shown(state)).toBe('kept👍 older👍 sending🔥')
  expect(times(state)).toEqual([1, 9])
  expect(shown(reduce(...existing, AppColdStart(), answer))).toBe('kept👍 older👍')
})

it('removes a symbol of one user in all tones, and no other reactions', () => {
  const given = update({
    a: symbolForm({symbol: '👍🏾'}),
    b: symbolForm({createdAt: 6}),
    c: symbolForm({createdAt: 7, symbol: '🔥'}),
    d: symbolForm({createdAt: 8, userId: 'bo'}),
  })
  const clear = ACTION_CLEAR_SYMBOL_FOR_USER({
    entityId: 'm',
    symbol: '👍',
    threadId,
    userId: 'ann',
  })
  const state = reduce(given, clear)
  expect(shown(state)).toBe('c🔥 d👍')
  expect(times(state)).toEqual([7, 8])
  const remove = ACTION_REACTIONS_REMOVED({
    reactions: [
      ['c', symbolForm()],
      ['d', symbolForm()],
      ['unknown', symbolForm()],
    ],
    threadId,
  })
  expect(times(reduce(given, clear, remove))).toEqual([none, 0])
})

describe('symbols', () => {
  const entry = (symbol: string, createdAt: number): ReactionEntry => ({
    createdAt,
    reactionId: symbol,
    symbol,
    userId: 'ann',
  })

  it('are grouped regardless of their tone, with the oldest group first', () => {
    const groups = groupSortedBySymbol([entry('🔥', 3), entry('👍', 1), entry('👍🏾', 2)])
    expect([...groups].map(([symbol, {length}]) => symbol + length)).toEqual(['👍2', '🔥1'])
  })

  it.each([
    [symbolForm({tone: 'brown'}), '👍🏾'],
    [symbolForm({tone: 'purple' as never}), '👍'],
    [numericForm(8), '🙌'],
    [numericForm(0), undefined],
  ])('%j is shown as %s', (reaction, expected) => {
    expect(resolveToneAppliedReactionSymbol(reaction)).toBe(expected)
  })

  it.each([
    ['👍🏾', 9],
    ['👋', undefined],
  ])('the numeric type of %s is %s', (symbol, expected) => {
    expect(resolveLegacyReactionType({symbol})).toBe(expected)
  })
})

it('sorts reactions by user name, with unknown users first', () => {
  const people = {a: 'bo', b: 'ann', c: 'stranger'}
  const reactions = Object.fromEntries(
    Object.entries(people).map(([id, userId]) => [id, symbolForm({userId})]),
  )
  const userProfiles = {FIELD_USER_PROFILES: {ann: {fullName: 'Ann'}, bo: {fullName: 'bo'}}}
  const select = makeReactionListForMessageSelector(threadId, 'm')
  const list = select({reactions: reduce(update(reactions)), userProfiles})
  expect(list.map(([id]) => id)).toEqual(['c', 'b', 'a'])
})
