/*
 * Compares how long it takes to open a group, and to read its sorted members, when groups have
 * 5,000 members or 50. startWith fills a store with two groups and returns functions that work on
 * that store alone. One measurement switches back and forth in two lasting stores, the other
 * creates new stores for each sample because a first read happens only once per store. A group has
 * to be opened before its members are read, since the selectors work on the active group.
 */
import {combineReducers} from '@reduxjs/toolkit'
import {SignedInAction} from '../packages/components/src/model/auth/authActions.ts'
import {AuthReducer} from '../packages/components/src/model/auth/authSlice.ts'
import {UserProfilesReducer} from '../packages/components/src/model/auth/profiles/userProfilesSlice.ts'
import {UserSettingsReducer} from '../packages/components/src/model/auth/settings/userSettingsSlice.ts'
import {
  selectActiveCommunity,
  selectActiveCommunityProfile,
  selectJoinedCommunityProfiles,
} from '../packages/components/src/model/groups/communitiesSelectors.ts'
import {CommunitiesReducer} from '../packages/components/src/model/groups/communitiesSlice.ts'
import {
  ActiveCommunityChanged,
  CommunityMembersLoaded,
  CommunityProfileLoaded,
  CommunityUpdated,
  OneCommunityMemberUpdated,
} from '../packages/components/src/model/groups/groupsActions.ts'
import {CommunityProfilesReducer} from '../packages/components/src/model/groups/profile/communityProfilesSlice.ts'
import {
  selectActiveCommunityMember,
  selectActiveCommunityMembers_AllSorted,
  selectActiveUserIsAdminInActiveCommunity,
} from '../packages/components/src/model/members/memberSelectors.ts'
import {UiReducer} from '../packages/components/src/model/store/uiSlice.ts'
import {openStore} from './openStore.ts'
import {compareInTurns, compareTimes, median, type Ratio, timeOf} from './ratio.ts'

const reducer = combineReducers({
  auth: AuthReducer,
  communities: CommunitiesReducer,
  communityProfiles: CommunityProfilesReducer,
  ui: UiReducer,
  userProfiles: UserProfilesReducer,
  userSettings: UserSettingsReducer,
})

/**
 * The same arguments give an equal record each time, which open relies on. The factor 7919 shares
 * no divisor with 5,000, so up to 5,000 ids get different numbers in a scrambled order: id 1
 * becomes "Ben 2919" and id 2 "Carmen 838". This leaves real work for the sorting. One member in
 * 50 is hidden, starting with id 49, so the small group has one too.
 */
const memberOf = (communityId: string, id: number) => ({
  fullName: `${['Aiko', 'Ben', 'Carmen', 'Élise', '陽菜'][id % 5]} ${(id * 7919) % 5000}`,
  hasProfilePhoto: id % 3 > 0,
  hidden: id % 50 === 49,
  joinTimestamp: 1_780_000_000_000 + id,
  profilePhotoUrl: `https://cdn.example/${communityId}/${id}.jpg`,
  updatedAt: 1_790_000_000_000 + id,
})

const startWith = async (memberCount: number) => {
  const {dispatch, flush, getState} = await openStore(reducer, {persistBlacklist: ['auth']})
  // The signed-in user is member 0 of both groups, so the selectors for the own member record find
  // one after each switch.
  dispatch(SignedInAction('user-0'))
  for (const communityId of ['run', 'walk']) {
    const ids = Array.from({length: memberCount}, (_, id) => id)
    const members = Object.fromEntries(ids.map(id => [`user-${id}`, memberOf(communityId, id)]))
    dispatch(CommunityUpdated({community: {name: communityId}, communityId}))
    dispatch(CommunityProfileLoaded({communityId, profile: {communityName: communityId}}))
    dispatch(CommunityMembersLoaded({communityId, members}))
  }
  // Finishes writing the filled state, so that this work doesn't fall into the first timed call.
  // No group is active yet.
  await flush()
  /** Reads the state that the navigation bars and access checks need when a group opens. */
  const readGroup = () => {
    const state = getState()
    selectActiveCommunity(state)
    selectActiveCommunityProfile(state)
    selectJoinedCommunityProfiles(state)
    selectActiveUserIsAdminInActiveCommunity(state)
    return selectActiveCommunityMember(state)
  }
  /** Only the members tab reads all members. */
  const readMembers = () => selectActiveCommunityMembers_AllSorted(getState())
  const open = async (communityId: string) => {
    dispatch(ActiveCommunityChanged(communityId))
    // Each visit reloads the user's own member record, which is usually unchanged.
    const member = memberOf(communityId, 0)
    // The record is a new object with the same content as the one from startWith, so this shows
    // what an update without a change costs.
    dispatch(OneCommunityMemberUpdated({communityId, member, userId: 'user-0'}))
    // Stops the benchmark if the setup no longer yields a member, instead of timing reads of an
    // empty state.
    if (!readGroup()) throw new Error('The member record is missing')
    await flush()
  }
  return {open, readMembers}
}

const inGroups = (label: string) =>
  `${label} with 5,000 members each, compared to 50 (without rendering)`

const measureFirstLook = async () => {
  const bars: {large: number[]; small: number[]} = {large: [], small: []}
  const members: typeof bars = {large: [], small: []}
  // Each round takes one sample per size from new stores. The median of the 15 samples keeps a
  // single slow round from deciding the result.
  for (let count = 0; count < 15; count++) {
    const small = await startWith(50)
    const large = await startWith(5000)
    bars.large.push(await timeOf(() => large.open('run')))
    bars.small.push(await timeOf(() => small.open('run')))
    members.large.push(await timeOf(large.readMembers))
    members.small.push(await timeOf(small.readMembers))
  }
  return [
    {
      ...compareTimes(median(bars.large), median(bars.small)),
      label: inGroups('First read of one of two groups'),
    },
    {
      ...compareTimes(median(members.large), median(members.small)),
      label: inGroups('First sorted member list of one of two groups'),
    },
  ]
}

const measureSwitch = async () => {
  const [small, large] = [await startWith(50), await startWith(5000)]
  const switchIn =
    ({open, readMembers}: typeof small) =>
    async (turn: number) => {
      // Odd turns open one group and even turns the other, so consecutive turn numbers always
      // change the active group.
      await open(turn % 2 ? 'run' : 'walk')
      readMembers()
    }
  return {
    ...(await compareInTurns(switchIn(large), switchIn(small), {turns: 400, warmUp: 200})),
    atMost: 1.5,
    label: inGroups('Switching between two groups'),
  }
}

export const measure = async (): Promise<Ratio[]> => [
  await measureSwitch(),
  ...(await measureFirstLook()),
]
