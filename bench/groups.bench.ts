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
import {createMemoryStoreStorage} from '../packages/components/src/model/store/storage/memoryStoreStorage.ts'
import {startStore} from '../packages/components/src/model/store/store.ts'
import {UiReducer} from '../packages/components/src/model/store/uiSlice.ts'
import {median, type Ratio, timeOf} from './ratio.ts'

const reducer = combineReducers({
  auth: AuthReducer,
  communities: CommunitiesReducer,
  communityProfiles: CommunityProfilesReducer,
  ui: UiReducer,
  userProfiles: UserProfilesReducer,
  userSettings: UserSettingsReducer,
})

const memberOf = (communityId: string, id: number) => ({
  fullName: `${['Aiko', 'Ben', 'Carmen', 'Élise', '陽菜'][id % 5]} ${(id * 7919) % 5000}`,
  hasProfilePhoto: id % 3 > 0,
  hidden: id % 50 === 49,
  joinTimestamp: 1_780_000_000_000 + id,
  profilePhotoUrl: `https://cdn.example/${communityId}/${id}.jpg`,
  updatedAt: 1_790_000_000_000 + id,
})

const startWith = async (memberCount: number) => {
  const {persistor, store} = startStore({
    logError: message => console.log(message),
    persistBlacklist: ['auth'],
    reducer,
    storage: createMemoryStoreStorage(new Map()),
  })
  await new Promise<void>(resolve => persistor.subscribe(resolve))
  const {dispatch, getState} = store
  dispatch(SignedInAction('user-0'))
  for (const communityId of ['run', 'walk']) {
    const ids = Array.from({length: memberCount}, (_, id) => id)
    const members = Object.fromEntries(ids.map(id => [`user-${id}`, memberOf(communityId, id)]))
    dispatch(CommunityUpdated({community: {name: communityId}, communityId}))
    dispatch(CommunityProfileLoaded({communityId, profile: {communityName: communityId}}))
    dispatch(CommunityMembersLoaded({communityId, members}))
  }
  await persistor.flush()
  /** What the app's bars and its gates read of the group that is opened. */
  const readGroup = () => {
    const state = getState()
    selectActiveCommunity(state)
    selectActiveCommunityProfile(state)
    selectJoinedCommunityProfiles(state)
    selectActiveUserIsAdminInActiveCommunity(state)
    return selectActiveCommunityMember(state)
  }
  /** Only the members tab looks at them all. */
  const readMembers = () => selectActiveCommunityMembers_AllSorted(getState())
  const open = async (communityId: string) => {
    dispatch(ActiveCommunityChanged(communityId))
    // The person's own record arrives with each visit, mostly as it was.
    const member = memberOf(communityId, 0)
    dispatch(OneCommunityMemberUpdated({communityId, member, userId: 'user-0'}))
    if (!readGroup()) throw new Error('no member')
    await persistor.flush()
  }
  return {open, readMembers}
}

const compare = (what: string, small: number[], large: number[]) => ({
  detail: `${median(large).toFixed(3)} ms against ${median(small).toFixed(3)} ms, without drawing`,
  ratio: median(large) / median(small),
  what: `${what} of 5,000 members each against two of 50`,
})

const measureFirstLook = async () => {
  const bars: {large: number[]; small: number[]} = {large: [], small: []}
  const members: typeof bars = {large: [], small: []}
  for (let count = 0; count < 15; count++) {
    const small = await startWith(50)
    const large = await startWith(5000)
    bars.large.push(await timeOf(() => large.open('run')))
    bars.small.push(await timeOf(() => small.open('run')))
    members.large.push(await timeOf(large.readMembers))
    members.small.push(await timeOf(small.readMembers))
  }
  return [
    compare('the first look of a run at one of two groups', bars.small, bars.large),
    compare('the first list of the members', members.small, members.large),
  ]
}

const measureSwitch = async () => {
  const small = await startWith(50)
  const large = await startWith(5000)
  const times: {large: number[]; small: number[]} = {large: [], small: []}
  const open = async ({open: openGroup, readMembers}: typeof small, communityId: string) => {
    await openGroup(communityId)
    readMembers()
  }
  for (let count = 0; count < 600; count++) {
    const communityId = count % 2 ? 'run' : 'walk'
    const smallTime = await timeOf(() => open(small, communityId))
    const largeTime = await timeOf(() => open(large, communityId))
    if (count < 200) continue
    times.small.push(smallTime)
    times.large.push(largeTime)
  }
  return {...compare('switching between two groups', times.small, times.large), atMost: 1.5}
}

export const measure = async (): Promise<Ratio[]> => [
  await measureSwitch(),
  ...(await measureFirstLook()),
]
