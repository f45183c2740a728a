import {SignedInAction} from '@/model/auth/authActions'
import {UserProfileChanged} from '@/model/auth/profiles/userProfilesActions'
import type {CommunityMemberRecord, CommunityMembers} from '@/model/groups/communityRecords'
import {
  ActiveCommunityChanged,
  CommunityMembersLoaded,
  CommunityProspectsLoaded,
  IcebreakerSpecsChanged,
  OneMemberIcebreakerResponsesChanged,
} from '@/model/groups/groupsActions'
import {StripeSubscriptionsMembershipPlanRequestsLoaded} from '@/model/payments/stripeActions'
import {rootReducer} from '@/model/root/rootReducer'
import {SortByFullName} from './memberOrder'
import {getStartOfRecentWeek} from './memberRules'
import {
  selectActiveCommunityMember,
  selectActiveCommunityMembers,
  selectActiveCommunityMembers_AllSorted,
  selectActiveCommunityMembershipPlanRequestUserIds,
  selectActiveCommunityProspectsUserIds,
  selectActiveUserIsAdminInActiveCommunity,
  selectIsUserACommunityAdmin,
  selectRecentlyJoinedUserIds,
  selectRecentlyUpdatedMemberIds,
  selectUserProfileCompletionPercentage,
} from './memberSelectors'

const communityId = 'run'

const withMembers = (members: CommunityMembers, userId = 'me') =>
  [
    SignedInAction(userId),
    ActiveCommunityChanged(communityId),
    CommunityMembersLoaded({communityId, members}),
  ].reduce(rootReducer, undefined)!

const ids = (members: {id?: string}[]) => members.map(({id}) => id).join(' ')

describe('an inactive member', () => {
  const members = {
    gone: {fullName: 'A', hidden: true, isLead: true},
    here: {fullName: 'B'},
    me: {fullName: 'C', hidden: true},
  }

  it('is visible only to themselves and to admins', () => {
    const state = withMembers(members)
    expect(Object.keys(selectActiveCommunityMembers(state))).toEqual(['here', 'me'])
    expect(ids(selectActiveCommunityMembers_AllSorted(state))).toBe('here me')
    expect(selectIsUserACommunityAdmin(state, 'gone')).toBe(false)
    const asAdmin = withMembers({...members, me: {...members.me, isLead: true}})
    expect(selectActiveUserIsAdminInActiveCommunity(asAdmin)).toBe(true)
    expect(ids(selectActiveCommunityMembers_AllSorted(asAdmin))).toBe('gone here me')
  })

  it('is not visible when signed out', () => {
    const state = withMembers(members, '')
    expect(Object.keys(selectActiveCommunityMembers(state))).toEqual(['here'])
    expect(selectActiveCommunityMember(state)).toBeNull()
    expect(selectActiveUserIsAdminInActiveCommunity(state)).toBe(false)
  })
})

it('lists members with a photo first, then by name ignoring accents', () => {
  const state = withMembers({
    a: {fullName: 'Zoe', hasProfilePhoto: true},
    b: {fullName: 'eva'},
    c: {fullName: 'Élodie'},
    d: {},
  })
  expect(ids(selectActiveCommunityMembers_AllSorted(state))).toBe('a d c b')
  const renamed = rootReducer(
    state,
    CommunityMembersLoaded({
      communityId,
      members: {a: {fullName: 'Zoe'}, e: {fullName: 'Ed'}},
    }),
  )
  expect(ids(selectActiveCommunityMembers_AllSorted(renamed))).toBe('d e c b a')
  const byName = Object.values(selectActiveCommunityMembers(state)).sort(SortByFullName)
  expect(ids([...byName])).toBe('c b a d')
})

it('selects members who joined or changed their profile since midnight a week ago', () => {
  const start = getStartOfRecentWeek()
  const state = withMembers({
    both: {joinTimestamp: start + 1, profileUpdatedTimestamp: start + 9},
    changed: {joinTimestamp: start, profileUpdatedTimestamp: start + 1},
    joined: {joinTimestamp: start + 5},
    old: {joinTimestamp: start, profileUpdatedTimestamp: start},
  })
  expect(selectRecentlyJoinedUserIds(state)).toEqual(['both', 'joined'])
  expect(selectRecentlyUpdatedMemberIds(state)).toEqual(['changed'])
})

it('sorts pending requests first, newest first, and leaves out approved ones', () => {
  const request = (
    prospectiveUserId: string,
    creationTimestamp: number,
    status: 'approved' | 'pending' | null,
  ) => ({
    [prospectiveUserId]: {creationTimestamp, prospectiveUserId, status},
  })
  const prospects = {
    ...request('old', 1, 'pending'),
    ...request('unclear', 9, null),
    ...request('new', 5, 'pending'),
    ...request('granted', 7, 'approved'),
  }
  const members = {me: {isLead: true}}
  const state = rootReducer(
    withMembers(members),
    CommunityProspectsLoaded({communityId, prospects}),
  )
  expect(selectActiveCommunityProspectsUserIds(state)).toEqual(['new', 'old', 'unclear'])
})

it.each<[string, CommunityMemberRecord, string[]]>([
  ['admins all requests', {isLead: true}, ['ann', 'ben']],
  ['reps the requests to join', {ambassadorStatus: 'active'}, ['ben']],
  ['former admins and reps, whose device still has them, no requests', {}, []],
])('shows %s', (_, me, userIds) => {
  const prospects = {ben: {prospectiveUserId: 'ben', status: 'pending'}} as const
  const state = [
    CommunityProspectsLoaded({communityId, prospects}),
    StripeSubscriptionsMembershipPlanRequestsLoaded({communityId, map: {ann: 'plan'}}),
  ].reduce(rootReducer, withMembers({ann: {}, me}))
  expect([
    ...selectActiveCommunityMembershipPlanRequestUserIds(state),
    ...selectActiveCommunityProspectsUserIds(state),
  ]).toEqual(userIds)
})

it("counts answers to a group's questions in the profile completion", () => {
  const state = [
    UserProfileChanged({profile: {firstName: 'Noor', lastName: 'Haddad'}, userId: 'me'}),
    IcebreakerSpecsChanged({communityId, spec: {breakfast: {}, route: {}}}),
    OneMemberIcebreakerResponsesChanged({communityId, responses: {route: {}}, userId: 'me'}),
  ].reduce(rootReducer, withMembers({me: {memberSinceMonth: '3'}}))
  expect(selectUserProfileCompletionPercentage(state)).toBe(38)
})
