import type {ThreadRecord} from '@/model/chat/chatRecords'
import {listTopicRows} from './topicRows'
import type {TopicsState} from './useTopicsState'

const thread = (threadId: string): ThreadRecord => ({threadId})
const none: TopicsState = {
  announcementThread: thread('news'),
  inactiveJoinedTopicCount: 0,
  inactiveNotJoinedTopicCount: 0,
  joinedTopics: [],
  newTopics: [],
  notJoinedTopics: [],
  totalThreadCount: 1,
}
const keysOf = (topics: Partial<TopicsState>, choices: object = {}) =>
  listTopicRows(
    {...none, ...topics},
    {hasStartEntry: false, withArchived: false, withInactive: false, ...choices},
  ).map(({key}) => key)

it.each<[string, Partial<TopicsState>, string[]]>([
  ['nothing until the group’s record has loaded', {announcementThread: {}}, []],
  [
    'each section under its title',
    {joinedTopics: [thread('j')], newTopics: [thread('n')], notJoinedTopics: [thread('o')]},
    ['news', 'new', 'n', 'joined', 'j', 'notJoined', 'o'],
  ],
  [
    'a button for archived topics even if there are no others',
    {inactiveNotJoinedTopicCount: 1},
    ['news', 'notJoined', 'more notJoined'],
  ],
])('shows %s', (_, topics, keys) => expect(keysOf(topics)).toEqual(keys))

it('hides the "show more" button once all topics are shown', () => {
  const topics = {inactiveJoinedTopicCount: 1, joinedTopics: [thread('j')]}
  expect(keysOf(topics)).toContain('more joined')
  expect(keysOf(topics, {withInactive: true})).not.toContain('more joined')
})

it.each<[string, Partial<TopicsState>, number]>([
  ['at the top in a group without topics', {totalThreadCount: 0}, 0],
  ['above the joined topics', {joinedTopics: [thread('j')], notJoinedTopics: [thread('o')]}, 2],
  ['above the other topics if none is joined', {notJoinedTopics: [thread('o')]}, 2],
  ['nowhere if all topics are new', {newTopics: [thread('n')]}, -1],
])('shows the entry for a new topic %s', (_, topics, index) => {
  const keys = keysOf(topics, {hasStartEntry: true})
  expect(keys.indexOf('start')).toBe(index)
  expect(keys.lastIndexOf('start')).toBe(index)
})
