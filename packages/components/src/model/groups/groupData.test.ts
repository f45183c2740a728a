import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {LoggingService} from '@/model/analytics/LoggingService'
import {SignedInAction} from '@/model/auth/authActions'
import {AttachEventChatListeners} from '@/model/chat/ChatFirebase'
import {AllThreadJoinStatesSelector} from '@/model/chat/threadsSelectors'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {CleanUpAllSharedListeners, Listeners} from '@/model/data/database/Listeners'
import {signInLeader, startTestBackEnd, until} from '@/model/data/testBackEnd'
import {CommunityEventsLoaded} from '@/model/events/eventsActions'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {selectEvent} from '@/model/events/eventsSelectors'
import {selectAllIcebreakerResponseDrafts} from '@/model/members/icebreakerSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import type {AppStore} from '@/model/store/store'
import {AttachCommunityScopedDeletionsListener} from './AttachCommunityScopedDeletionsListener'
import {
  selectActiveCommunityId,
  selectAllCommunityProfiles,
  selectCommunityLastDeletionTimestamp,
  selectCommunityMembersForCommunityId,
  selectCommunityProspects,
} from './communitiesSelectors'
import {CommunityFirebase} from './CommunityFirebase'
import {
  ActiveCommunityChanged,
  CommunityProfileLoaded,
  CommunityScopedDeletionsLoaded,
  CommunityUpdated,
  GroupLost,
  IcebreakerDraftChanged,
  OneCommunityMemberUpdated,
} from './groupsActions'
import {detachGroupListeners} from './leaving/detachGroupListeners'
import {FirebaseLeaveCommunity} from './leaving/FirebaseLeaveCommunity'
import {removeLeftGroups} from './leaving/removeLeftGroups'
import {CommunityProfilesFirebase} from './profile/CommunityProfilesFirebase'

const communityId = 'sample-runners'
const userId = 'sample-leader'
const neighbour = 'sample-neighbour-01'
const returner = 'sample-neighbour-02'
const logger = new LoggingService()
const queryClient = createQueryClient()

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>
let memberCount: number
let samples: ReturnType<typeof backEnd.world.snapshot>

beforeAll(async () => {
  backEnd = await startTestBackEnd()
  await signInLeader()
  samples = backEnd.world.snapshot()
  memberCount = Object.keys(read(`communityActiveMembers/${communityId}`)).length
})
afterAll(() => backEnd.stop())
beforeEach(() => {
  backEnd.world.restore(samples)
  backEnd.world.deny([])
})
afterEach(CleanUpAllSharedListeners)

const read = (path: string) => backEnd.world.database.read<Record<string, object>>(path) ?? {}
const write = (values: Record<string, unknown>) => backEnd.world.database.write(values)

/** Makes the user an admin. After leaving and rejoining they are a plain member. */
const makeAdmin = () => write({[`communityMembers/${communityId}/${userId}/isLead`]: true})

const start = () => {
  const actions: UnknownAction[] = []
  const {
    dispatch,
    getState,
  }: Pick<AppStore<RootState>, 'dispatch' | 'getState'> = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => {
      actions.push(action)
      return rootReducer(state, action)
    },
  })
  dispatch(SignedInAction(userId))
  dispatch(ActiveCommunityChanged(communityId))
  const members = () => selectCommunityMembersForCommunityId(getState(), communityId)
  return {actions, dispatch, getState, members}
}

const loadMembers = () => MembersFirebase.AttachCommunityMembersListeners(communityId)
const loadDeletions = () => AttachCommunityScopedDeletionsListener(communityId, queryClient)

describe('members', () => {
  it('are loaded again after leaving and rejoining, and stay up to date', async () => {
    const {dispatch, getState, members} = start()
    await dispatch(loadMembers())
    expect(Object.keys(members())).toHaveLength(memberCount)

    const leaving = dispatch(FirebaseLeaveCommunity(communityId, userId, logger))
    dispatch(ActiveCommunityChanged('opened-meanwhile'))
    await leaving
    expect(members()).toEqual({})
    expect(selectActiveCommunityId(getState())).toBe('opened-meanwhile')

    const goToGroup_Members = jest.fn()
    const nav = {goToGroup_Members}
    await dispatch(MembersFirebase.JoinCommunity({communityId, logger, nav, userId}))
    expect(Object.keys(members())).toEqual([userId])
    await dispatch(loadMembers())
    expect(Object.keys(members())).toHaveLength(memberCount)

    write({[`communityActiveMembers/${communityId}/newcomer`]: {updatedAt: Date.now() + 1000}})
    await until(() => 'newcomer' in members())
    await until(() => goToGroup_Members.mock.calls.length === 1)
  })

  it('are loaded again after the user was removed and invited back', async () => {
    const {actions, dispatch, getState, members} = start()
    dispatch(CommunityUpdated({community: {}, communityId}))
    await dispatch(loadMembers())
    const allMembers = members()
    dispatch(removeLeftGroups({communities: {}}))
    expect(members()).toEqual({})
    expect(selectActiveCommunityId(getState())).toBe('')
    expect(actions).toContainEqual(GroupLost({communityId}))
    await dispatch(loadMembers())
    expect(members()).toEqual(allMembers)
  })

  it('are no longer shown if the user left the group before its record was loaded', () => {
    const {dispatch, getState, members} = start()
    // The group's public page loads only the user's own record.
    dispatch(OneCommunityMemberUpdated({communityId, member: {isLead: true}, userId}))
    dispatch(removeLeftGroups({communities: {}}, [communityId]))
    expect(selectActiveCommunityId(getState())).toBe('')
    expect(members()).toEqual({})
  })

  it('are loaded once for two screens, and both wait for them', async () => {
    const {actions, dispatch, members} = start()
    void dispatch(loadMembers())
    await dispatch(loadMembers())
    expect(Object.keys(members()).length).toBeGreaterThanOrEqual(memberCount)
    expect(actions.filter(({type}) => String(type).endsWith('MembersLoaded'))).toHaveLength(1)
  })

  it('are not stored if the user leaves the group while they load', async () => {
    const {dispatch, members} = start()
    const reading = dispatch(loadMembers())
    detachGroupListeners(communityId)
    await reading
    expect([members(), Listeners.COMMUNITY_MEMBERS]).toEqual([{}, {}])
  })

  it('get their attendance counts, whichever is loaded first', async () => {
    const counts = {allTimeEventAttendanceCount: 3, allTimeHostCount: 0}
    const newcomer = 'late-comer'
    makeAdmin()
    write({
      [`communityMemberMetrics/${communityId}/${neighbour}`]: counts,
      [`communityMemberMetrics/${communityId}/${newcomer}`]: counts,
    })
    const {dispatch, members} = start()
    await dispatch(loadMembers())
    dispatch(MembersFirebase.AttachMemberMetricsListener(communityId))
    await until(() => members()[neighbour]?.metrics?.allTimeEventAttendanceCount === 3)
    write({
      [`communityActiveMembers/${communityId}/${newcomer}`]: {updatedAt: Date.now() + 1000},
    })
    await until(() => newcomer in members())
    expect(members()[newcomer]?.metrics).toEqual(counts)
  })

  it('that change together are stored in one action', async () => {
    const {actions, dispatch, members} = start()
    await dispatch(loadMembers())
    const wave = Object.fromEntries(
      Array.from({length: 50}, (_, id) => [`wave-${id}`, {updatedAt: Date.now() + 1000}]),
    )
    actions.length = 0
    write({
      [`communityActiveMembers/${communityId}`]: {
        ...read(`communityActiveMembers/${communityId}`),
        ...wave,
      },
    })
    await until(() => 'wave-49' in members())
    expect(Object.keys(members())).toEqual(expect.arrayContaining(Object.keys(wave)))
    expect(actions.filter(({type}) => String(type).endsWith('MembersLoaded'))).toHaveLength(1)
  })

  it('who have been inactive for long are loaded when the user becomes an admin', async () => {
    write({[`communityHiddenMembers/${communityId}/sleeper`]: {hidden: true, updatedAt: 5}})
    makeAdmin()
    const {dispatch, members} = start()
    await dispatch(loadMembers())
    expect(members()).not.toHaveProperty('sleeper')
    dispatch(OneCommunityMemberUpdated({communityId, member: {isLead: true}, userId}))
    // The event pages of other groups load members too.
    dispatch(ActiveCommunityChanged('another-group'))
    await dispatch(loadMembers())
    await until(() => 'sleeper' in members())
    // Another admin gives the inactive member a title, and another member becomes inactive.
    const hidden = {hidden: true, updatedAt: Date.now() + 1000}
    write({
      [`communityHiddenMembers/${communityId}/${neighbour}`]: hidden,
      [`communityHiddenMembers/${communityId}/sleeper`]: {...hidden, title: 'Cook'},
    })
    await until(() => !(neighbour in members()))
    expect(members().sleeper).toMatchObject({hidden: true, title: 'Cook'})
    // The member list loads them when it opens.
    await dispatch(MembersFirebase.ReloadHiddenMembers(communityId))
    expect(members()[neighbour]).toMatchObject({hidden: true})
    // If nothing has changed, the list isn't rendered again.
    const loaded = members()
    await dispatch(MembersFirebase.ReloadHiddenMembers(communityId))
    expect(members()).toBe(loaded)
  })
})

it('events are loaded again after leaving and rejoining a group', async () => {
  const {dispatch, getState} = start()
  const eventId = 'sample-full'
  const hosts = () => selectEvent(getState(), eventId)?.hostUserIds
  const open = () => dispatch(EventsFirebase.AttachEventListener(eventId, queryClient))
  open()
  await until(() => hosts() !== undefined)
  dispatch(CommunityUpdated({community: {}, communityId}))
  dispatch(OneCommunityMemberUpdated({communityId, member: {}, userId}))
  dispatch(removeLeftGroups({communities: {}}))
  expect(hosts()).toBeUndefined()
  open()
  await until(() => hosts() !== undefined)
})

it('an event’s chat is joined again after leaving and rejoining the group', async () => {
  const {dispatch, getState} = start()
  const eventId = 'sample-now'
  const isJoined = () => AllThreadJoinStatesSelector(getState())[eventId] === true
  const chat = {chatName: 'Clean-up', chatType: 'chatEvent', lastActivityTimestamp: Date.now()}
  write({[`userChatState/event/${userId}/${eventId}`]: chat})
  dispatch(CommunityUpdated({community: {}, communityId}))
  dispatch(OneCommunityMemberUpdated({communityId, member: {}, userId}))
  dispatch(CommunityEventsLoaded({communityId, events: {[eventId]: {}}}))
  dispatch(AttachEventChatListeners(userId))
  await until(isJoined)
  dispatch(removeLeftGroups({communities: {}}))
  expect(isJoined()).toBe(false)
  await until(isJoined)
})

describe('deletions', () => {
  it('made while the app was closed are applied at the next start, oldest first', async () => {
    const {actions, dispatch, getState, members} = start()
    await dispatch(loadMembers())
    await dispatch(loadDeletions())
    CleanUpAllSharedListeners()

    const now = Date.now() + 1000
    write({
      [`deletions/communityScoped/${communityId}`]: {
        a: {eventId: 'e2', timestamp: now + 2, type: 'EVENT'},
        b: {memberId: neighbour, timestamp: now + 1, type: 'MEMBER'},
      },
    })
    const invalidate = jest.spyOn(queryClient, 'invalidateQueries')
    await dispatch(loadDeletions())
    expect(members()).not.toHaveProperty(neighbour)
    expect(selectCommunityLastDeletionTimestamp(getState())[communityId]).toBe(now + 2)
    const [bulk] = actions.filter(CommunityScopedDeletionsLoaded.match)
    expect(Object.keys(bulk!.payload.deletions)).toEqual(['b', 'a'])
    expect(invalidate.mock.calls.map(([filter]) => filter?.queryKey?.join(' '))).toEqual([
      `communityEvents ${communityId}`,
      'event e2',
      'eventRegistrationTypes e2',
    ])
  })

  it('show the join request of a former member who has just left', async () => {
    makeAdmin()
    const {dispatch, getState, members} = start()
    await dispatch(loadMembers())
    await dispatch(loadDeletions())
    const requests = () => Object.keys(selectCommunityProspects(getState())[communityId] ?? {})
    const request = {creationTimestamp: Date.now(), status: 'pending'}
    write({[`communityProspects/${communityId}`]: {stranger: request, [returner]: request}})
    dispatch(CommunityFirebase.ProspectsListener(communityId))
    await until(() => requests().length > 0)
    expect(members()).toHaveProperty(returner)
    expect(requests()).toEqual(['stranger'])

    const deletion = {memberId: returner, timestamp: Date.now() + 5000, type: 'MEMBER'}
    write({[`deletions/communityScoped/${communityId}/left`]: deletion})
    await until(() => requests().length === 2)
    expect(requests()).toContain(returner)
  })

  it('are loaded on the next attempt after access was denied', async () => {
    const {dispatch} = start()
    backEnd.world.deny([['deletions']])
    await dispatch(loadDeletions())
    expect(Listeners.COMMUNITY_DELETIONS).toEqual({})
    backEnd.world.deny([])
    await dispatch(loadDeletions())
    expect(Listeners.COMMUNITY_DELETIONS).toHaveProperty(communityId)
  })
})

it('saves a new name in both records that contain it', async () => {
  makeAdmin()
  const {dispatch} = start()
  const fields = {communityName: 'Harbour Runners'}
  await dispatch(CommunityProfilesFirebase.UpdateCommunityProfile(communityId, fields, {}))
  expect(read(`communities/${communityId}`).name).toBe(fields.communityName)
  expect(await CommunityProfilesFirebase.Fetch(communityId)).toMatchObject(fields)
})

describe('a denied write', () => {
  it("of a group's profile is reverted and rejects", async () => {
    const {dispatch, getState} = start()
    dispatch(CommunityProfileLoaded({communityId, profile: {communityName: 'Runners'}}))
    backEnd.world.deny([['communityProfiles']])
    const fields = {communityName: 'Walkers', description: 'Slower.'}
    const saving = dispatch(
      CommunityProfilesFirebase.UpdateCommunityProfile(communityId, fields, {}),
    )
    const shown = () => selectAllCommunityProfiles(getState())[communityId]
    expect(shown()).toMatchObject(fields)
    await expect(saving).rejects.toMatchObject({code: 'database/permission-denied'})
    expect(shown()).toEqual({communityId, communityName: 'Runners'})
    expect(read(`communities/${communityId}`).name).not.toBe('Walkers')
  })

  it('of answers restores them in the form, but keeps newer input', async () => {
    const {dispatch, getState} = start()
    backEnd.world.deny([['memberFieldResponses']])
    const drafts = {[communityId]: {breakfast: 'Toast', route: ''}}
    const saving = dispatch(MembersFirebase.SaveMemberFieldResponseDrafts(userId, drafts))
    expect(selectAllIcebreakerResponseDrafts(getState())).toEqual({})
    dispatch(IcebreakerDraftChanged({communityId, fieldId: 'route', value: 'The pier'}))
    await expect(saving).rejects.toMatchObject({code: 'database/permission-denied'})
    expect(selectAllIcebreakerResponseDrafts(getState())).toEqual({
      [communityId]: {breakfast: 'Toast', route: 'The pier'},
    })
  })

  it.each([
    [
      'declining a join request without a user id',
      'Not a database key',
      () => MembersFirebase.IgnoreProspectiveMember(communityId, ''),
    ],
    [
      'leaving a group without its id',
      'cannot leave due to invalid params',
      () => start().dispatch(FirebaseLeaveCommunity('', userId, logger)),
    ],
  ])('%s changes nothing', async (_, message, run) => {
    write({[`communityProspects/${communityId}/${neighbour}`]: {status: 'pending'}})
    await expect(run()).rejects.toThrow(message)
    expect(read(`communityProspects/${communityId}`)).toHaveProperty(neighbour)
  })
})
