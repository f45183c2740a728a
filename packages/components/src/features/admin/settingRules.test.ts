import type {CommunityMembers} from '@/model/groups/communityRecords'
import {listFeedback} from './feedback/listFeedback'
import {
  hasChangedPrompts,
  getPromptUpdates,
  type Prompts,
  withoutAnsweredQuestions,
} from './icebreakers/promptChanges'
import {findWelcomers} from './welcome/welcomers'

const stored = {a: 'Your route?', b: 'Breakfast?'}

it.each<[string, Prompts, boolean]>([
  ['no edit', {}, false],
  ['a changed text', {a: 'Your pace?'}, true],
  ['a cleared text', {a: ''}, false],
  ['a deleted question and a new row', {a: null, c: ''}, true],
  ['a new row', {c: ''}, true],
])('tells whether there are changes to save after %s', (_, entered, expected) => {
  expect(hasChangedPrompts(stored, {...stored, ...entered})).toBe(expected)
})

it('writes only changed questions, and never an empty text', () => {
  const changes = {a: 'Your pace?', b: null, c: 'Shoes?', d: '', e: null}
  const {prompts, updates} = getPromptUpdates(['a', 'b', 'f'], changes)
  expect(prompts).toEqual(['deleted', 'updated: Your pace?', 'new: Shoes?'])
  expect(Object.keys(updates)).toEqual(['a/prompt', 'a/timestampLastModified', 'b/deleted', 'c'])
})

it('offers leaders, representatives and members with a title as greeters', () => {
  const members: CommunityMembers = {
    lead: {fullName: 'Élise Roy', isLead: true},
    member: {fullName: 'Elisabeth Ray'},
    rep: {ambassadorStatus: 'pending', fullName: 'Bo Elis'},
    titled: {fullName: 'Ada', title: 'Treasurer'},
  }
  expect(findWelcomers(members, '')).toEqual(['lead', 'rep', 'titled'])
  expect(findWelcomers(members, ' ELIS ')).toEqual(['lead', 'rep'])
})

it('sorts feedback from new to old, with undated entries last', () => {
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

it('discards a new text if the question was answered during editing', () => {
  const changes = {answered: 'Your pace?', fresh: 'Shoes?', removed: null}
  expect(withoutAnsweredQuestions(changes, {answered: 1, removed: 2})).toEqual({
    fresh: 'Shoes?',
    removed: null,
  })
})
