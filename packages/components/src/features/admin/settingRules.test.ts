import type {CommunityMembers} from '@/model/groups/communityRecords'
import {listFeedback} from './feedback/listFeedback'
import {
  hasChangedPrompts,
  planPromptChanges,
  type Prompts,
  withoutAnswered,
} from './icebreakers/promptChanges'
import {findWelcomers} from './welcome/welcomers'

const stored = {a: 'Your route?', b: 'Breakfast?'}

it.each<[string, Prompts, boolean]>([
  ['nothing', {}, false],
  ['another text', {a: 'Your pace?'}, true],
  ['an emptied text', {a: ''}, false],
  ['a removed question with a new row in its place', {a: null, c: ''}, true],
  ['a new row', {c: ''}, true],
])('there is something to save after %s', (_, entered, expected) => {
  expect(hasChangedPrompts(stored, {...stored, ...entered})).toBe(expected)
})

it('writes only the questions that were changed, and blanks none', () => {
  const changes = {a: 'Your pace?', b: null, c: 'Shoes?', d: '', e: null}
  const {prompts, updates} = planPromptChanges(['a', 'b', 'f'], changes)
  expect(prompts).toEqual(['deleted', 'updated: Your pace?', 'new: Shoes?'])
  expect(Object.keys(updates)).toEqual(['a/prompt', 'a/timestampLastModified', 'b/deleted', 'c'])
})

it('offers as greeters those whom newcomers may know the group by', () => {
  const members: CommunityMembers = {
    lead: {fullName: 'Élise Roy', isLead: true},
    member: {fullName: 'Elisabeth Ray'},
    rep: {ambassadorStatus: 'pending', fullName: 'Bo Elis'},
    titled: {fullName: 'Ada', title: 'Treasurer'},
  }
  expect(findWelcomers(members, '')).toEqual(['lead', 'rep', 'titled'])
  expect(findWelcomers(members, ' ELIS ')).toEqual(['lead', 'rep'])
})

it('lists feedback with the newest first and undated last', () => {
  const feedback = {
    nobody: {createdAt: 4},
    old: {createdAt: 1, userId: 'u1'},
    recent: {communityId: 'g2', createdAt: 3, userId: 'anonymous'},
    undated: {userId: 'u2'},
  }
  expect(listFeedback(feedback, 'g1').map(({communityId, key}) => [key, communityId])).toEqual([
    ['recent', 'g2'],
    ['old', 'g1'],
    ['undated', 'g1'],
  ])
})

it('keeps the text of a question that was answered while it was edited', () => {
  const changes = {answered: 'Your pace?', fresh: 'Shoes?', removed: null}
  expect(withoutAnswered(changes, {answered: 1, removed: 2})).toEqual({
    fresh: 'Shoes?',
    removed: null,
  })
})
