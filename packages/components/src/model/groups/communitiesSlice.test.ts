import type {UnknownAction} from '@reduxjs/toolkit'
import {AppColdStart} from '@/model/store/appActions'
import {CommunitiesReducer} from './communitiesSlice'
import type {CommunityMembers} from './communityRecords'
import {
  ActiveCommunityChanged,
  CommunityDeletionsFollowed,
  CommunityMembersLoaded,
  CommunityProspectsLoaded,
  CommunityScopedDeletionsLoaded,
  CommunityUpdated,
  CompactCommunities,
  OneCommunityMemberUpdated,
  UserJoinedCommunity,
  UserLeftCommunity,
} from './groupsActions'

const communityId = 'run'

const after = (...actions: UnknownAction[]) =>
  actions.reduce(CommunitiesReducer, CommunitiesReducer(undefined, {type: ''}))

const loaded = (members: CommunityMembers, fromHiddenMembers?: boolean) =>
  CommunityMembersLoaded({communityId, fromHiddenMembers, members})

describe('the next load of the members starts', () => {
  const ann = loaded({ann: {updatedAt: 10}})
  const benUpdated = OneCommunityMemberUpdated({
    communityId,
    member: {updatedAt: 50},
    userId: 'ben',
  })

  it.each([
    ['at the first millisecond after an empty list', [loaded({})], 1],
    ['after the latest change', [ann, loaded({cleo: {updatedAt: 7}})], 11],
    ['at the same time after a single record was updated', [ann, benUpdated], 11],
    ['after that record once a list was loaded', [ann, benUpdated, loaded({})], 51],
    [
      'at the same time after the inactive members were loaded',
      [ann, loaded({dan: {updatedAt: 90}}, true)],
      11,
    ],
    [
      'from the beginning if only the inactive members were loaded',
      [loaded({dan: {updatedAt: 90}}, true)],
      undefined,
    ],
  ])('%s', (_, actions, expected) =>
    expect(after(...actions).communityMembersMaxUpdateTimestamp[communityId]).toBe(expected),
  )
})

it('replaces a loaded member, merges the fields of one who joins, and keeps equal records', () => {
  const state = after(
    loaded({ann: {fullName: 'Ann', title: 'Captain'}, ben: {fullName: 'Ben', title: 'Coach'}}),
  )
  const next = [
    loaded({ann: {fullName: 'Ann B.'}}),
    UserJoinedCommunity({communityId, member: {fullName: 'Ben C.'}, userId: 'ben'}),
  ].reduce(CommunitiesReducer, state)
  expect(next.FIELD_COMMUNITY_MEMBERS[communityId]).toEqual({
    ann: {fullName: 'Ann B.', id: 'ann'},
    ben: {fullName: 'Ben C.', id: 'ben', title: 'Coach'},
  })
  const same = OneCommunityMemberUpdated({communityId, member: {fullName: 'Ann B.'}, userId: 'ann'})
  expect(CommunitiesReducer(next, same)).toBe(next)
})

describe('deletions', () => {
  const joined = loaded({ann: {joinTimestamp: 100}})
  const deletion = (timestamp?: number, type: 'EVENT' | 'MEMBER' = 'MEMBER') =>
    CommunityScopedDeletionsLoaded({
      communityId,
      deletions: {first: {memberId: 'ann', timestamp, type}, second: {type: 'TOPIC'}},
    })

  it.each([
    ['a member who left', deletion(100), false],
    ['no member who has rejoined since', deletion(99), true],
    ['no member if an event was deleted', deletion(100, 'EVENT'), true],
  ])('remove %s', (_, action, stays) =>
    expect('ann' in (after(joined, action).FIELD_COMMUNITY_MEMBERS[communityId] ?? {})).toBe(stays),
  )

  it.each([
    ['keep a member whom an admin already sees as inactive', deletion(200), true],
    ['remove an inactive member who has left', deletion(201), false],
  ])('%s', (_, action, stays) => {
    const hidden = loaded({ann: {hidden: true, joinTimestamp: 100, updatedAt: 200}}, true)
    const members = after(hidden, action).FIELD_COMMUNITY_MEMBERS[communityId] ?? {}
    expect('ann' in members).toBe(stays)
  })

  it('are loaded from the first visit on, and never from an earlier time again', () => {
    const follow = (timestamp: number) => CommunityDeletionsFollowed({communityId, timestamp})
    const state = after(follow(50), follow(70), deletion(60), deletion(undefined))
    expect(state.lastDeletionTimestamp[communityId]).toBe(60)
  })
})

it('keeps only pending join requests of non-members', () => {
  const prospects = {
    ann: {status: 'pending'},
    ben: {status: 'ignored'},
    cleo: {status: 'joined'},
    dan: {status: 'pending'},
  } as const
  const state = after(loaded({ann: {}}), CommunityProspectsLoaded({communityId, prospects}))
  expect(Object.keys(state.FIELD_COMMUNITY_PROSPECTS[communityId] ?? {})).toEqual(['dan'])
})

describe('all data of a group is removed', () => {
  const filled = [
    ActiveCommunityChanged('walk'),
    CommunityUpdated({community: {name: 'Run', settings: {isPrivate: true}}, communityId}),
    loaded({ann: {updatedAt: 1}}),
    loaded({dan: {updatedAt: 1}}, true),
    CommunityDeletionsFollowed({communityId, timestamp: 1}),
  ]
  it.each([
    [
      'when the user leaves',
      UserLeftCommunity({communityId, promptForFeedback: true, userId: 'ann'}),
      '',
    ],
    [
      'when the user settings no longer list it',
      CompactCommunities({communities: {walk: true}}),
      'walk',
    ],
  ])('%s', (_, action, activeId) => {
    const state = after(...filled, action)
    expect(state.FIELD_ACTIVE_COMMUNITY_ID).toBe(activeId)
    const {
      FIELD_ACTIVE_COMMUNITY_ID: _active,
      groupFeedbackPromptCommunityId: _prompt,
      ...maps
    } = state
    expect(JSON.stringify(maps)).not.toContain(communityId)
  })
})

it('doesn’t ask users who join a group again why they left it', () => {
  const state = after(
    UserLeftCommunity({communityId, promptForFeedback: true, userId: 'ann'}),
    UserJoinedCommunity({communityId, member: {}, userId: 'ann'}),
  )
  expect(state.groupFeedbackPromptCommunityId).toBe('')
})

it('removes members without data, but only once', () => {
  const placeholder = loaded({ann: {}, ben: {fullName: 'Ben'}})
  const cleaned = after(placeholder, AppColdStart())
  expect(Object.keys(cleaned.FIELD_COMMUNITY_MEMBERS[communityId] ?? {})).toEqual(['ben'])
  const later = [placeholder, AppColdStart()].reduce(CommunitiesReducer, cleaned)
  expect(later.FIELD_COMMUNITY_MEMBERS[communityId]).toHaveProperty('ann')
})
