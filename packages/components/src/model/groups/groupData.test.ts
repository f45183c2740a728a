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

/** Whoever leaves comes back as a plain member. */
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

const follow = () => MembersFirebase.AttachCommunityMembersListeners(communityId)
const followDeletions = () => AttachCommunityScopedDeletionsListener(communityId, queryClient)

describe('members', () => {
  it('are all there for whoever leaves and comes back, and are followed', async () => {
    const {dispatch, members} = start()
    await dispatch(follow())
    expect(Object.keys(members())).toHaveLength(memberCount)

    await dispatch(FirebaseLeaveCommunity(communityId, userId, logger))
    expect(members()).toEqual({})

    const goToGroup_Members = jest.fn()
    const nav = {goToGroup_Members}
    await dispatch(MembersFirebase.JoinCommunity({communityId, logger, nav, userId}))
    expect(Object.keys(members())).toEqual([userId])
    await dispatch(follow())
    expect(Object.keys(members())).toHaveLength(memberCount)

    write({[`communityActiveMembers/${communityId}/newcomer`]: {updatedAt: Date.now() + 1000}})
    await until(() => 'newcomer' in members())
    await until(() => goToGroup_Members.mock.calls.length === 1)
  })

  it('are all there for whoever was removed elsewhere and asked back', async () => {
    const {actions, dispatch, getState, members} = start()
    dispatch(CommunityUpdated({community: {}, communityId}))
    await dispatch(follow())
    const everybody = members()
    dispatch(removeLeftGroups({communities: {}}))
    expect(members()).toEqual({})
    expect(selectActiveCommunityId(getState())).toBe('')
    expect(actions).toContainEqual(GroupLost({communityId}))
    await dispatch(follow())
    expect(members()).toEqual(everybody)
  })

  it('of a group that was left before its record came leave another one open', () => {
    const {dispatch, getState} = start()
    dispatch(removeLeftGroups({communities: {}}, [communityId]))
    expect(selectActiveCommunityId(getState())).toBe('')
  })

  it('are read once for two screens, and both wait for them', async () => {
    const {actions, dispatch, members} = start()
    void dispatch(follow())
    await dispatch(follow())
    expect(Object.keys(members()).length).toBeGreaterThanOrEqual(memberCount)
    expect(actions.filter(({type}) => String(type).endsWith('MembersLoaded'))).toHaveLength(1)
  })

  it('of a group that was left while they were read are not stored', async () => {
    const {dispatch, members} = start()
    const reading = dispatch(follow())
    detachGroupListeners(communityId)
    await reading
    expect([members(), Listeners.COMMUNITY_MEMBERS]).toEqual([{}, {}])
  })

  it('are told how often they came, whichever arrives first', async () => {
    const counts = {allTimeEventAttendanceCount: 3, allTimeHostCount: 0}
    const newcomer = 'late-comer'
    makeAdmin()
    write({
      [`communityMemberMetrics/${communityId}/${neighbour}`]: counts,
      [`communityMemberMetrics/${communityId}/${newcomer}`]: counts,
    })
    const {dispatch, members} = start()
    await dispatch(follow())
    dispatch(MembersFirebase.AttachMemberMetricsListener(communityId))
    await until(() => members()[neighbour]?.metrics?.allTimeEventAttendanceCount === 3)
    write({
      [`communityActiveMembers/${communityId}/${newcomer}`]: {updatedAt: Date.now() + 1000},
    })
    await until(() => newcomer in members())
    expect(members()[newcomer]?.metrics).toEqual(counts)
  })

  it('who change at once are stored at once', async () => {
    const {actions, dispatch, members} = start()
    await dispatch(follow())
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

  it('who went inactive long ago are there for somebody made an admin today', async () => {
    write({[`communityHiddenMembers/${communityId}/sleeper`]: {hidden: true, updatedAt: 5}})
    makeAdmin()
    const {dispatch, members} = start()
    await dispatch(follow())
    expect(members()).not.toHaveProperty('sleeper')
    dispatch(OneCommunityMemberUpdated({communityId, member: {isLead: true}, userId}))
    await dispatch(follow())
    await until(() => 'sleeper' in members())
    // An admin gives the sleeper a title, and somebody else falls asleep.
    const hidden = {hidden: true, updatedAt: Date.now() + 1000}
    write({
      [`communityHiddenMembers/${communityId}/${neighbour}`]: hidden,
      [`communityHiddenMembers/${communityId}/sleeper`]: {...hidden, title: 'Cook'},
    })
    await until(() => !(neighbour in members()))
    expect(members().sleeper).toMatchObject({hidden: true, title: 'Cook'})
  })
})

it('events are told of anew to whoever leaves and comes back', async () => {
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

it('an event’s chat is still joined when somebody leaves and comes back', async () => {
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
  it('made while the app was closed are applied at its next start, in the order of time', async () => {
    const {actions, dispatch, getState, members} = start()
    await dispatch(follow())
    await dispatch(followDeletions())
    CleanUpAllSharedListeners()

    const now = Date.now() + 1000
    write({
      [`deletions/communityScoped/${communityId}`]: {
        a: {eventId: 'e2', timestamp: now + 2, type: 'EVENT'},
        b: {memberId: neighbour, timestamp: now + 1, type: 'MEMBER'},
      },
    })
    const invalidate = jest.spyOn(queryClient, 'invalidateQueries')
    await dispatch(followDeletions())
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

  it('bring back the request of whoever left and asks to join again', async () => {
    makeAdmin()
    const {dispatch, getState, members} = start()
    await dispatch(follow())
    await dispatch(followDeletions())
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

  it('are followed at the next try after a refusal', async () => {
    const {dispatch} = start()
    backEnd.world.deny([['deletions']])
    await dispatch(followDeletions())
    expect(Listeners.COMMUNITY_DELETIONS).toEqual({})
    backEnd.world.deny([])
    await dispatch(followDeletions())
    expect(Listeners.COMMUNITY_DELETIONS).toHaveProperty(communityId)
  })
})

it('saves a new name in both of the places that hold it', async () => {
  makeAdmin()
  const {dispatch} = start()
  const fields = {communityName: 'Harbour Runners'}
  await dispatch(CommunityProfilesFirebase.UpdateCommunityProfile(communityId, fields, {}))
  expect(read(`communities/${communityId}`).name).toBe(fields.communityName)
  expect(await CommunityProfilesFirebase.Fetch(communityId)).toMatchObject(fields)
})

describe('a refused write', () => {
  it("of a group's profile is taken back and told", async () => {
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

  it('of answers brings them back into the form, under what was typed since', async () => {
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
      'turning down nobody in particular',
      'Not a database key',
      () => MembersFirebase.IgnoreProspectiveMember(communityId, ''),
    ],
    [
      'leaving no group in particular',
      'cannot leave due to invalid params',
      () => start().dispatch(FirebaseLeaveCommunity('', userId, logger)),
    ],
  ])('%s changes nothing', async (_, message, run) => {
    write({[`communityProspects/${communityId}/${neighbour}`]: {status: 'pending'}})
    await expect(run()).rejects.toThrow(message)
    expect(read(`communityProspects/${communityId}`)).toHaveProperty(neighbour)
  })
})
