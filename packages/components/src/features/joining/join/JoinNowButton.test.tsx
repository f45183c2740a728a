import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import type * as ReactNative from 'react-native'
import {PaperProvider} from 'react-native-paper'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import type {UserSettingsRecord} from '@/model/auth/settings/userSettingsRecord'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {useGroupMembership} from '@/model/groups/join/useGroupMembership'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForActiveUser} from '@/model/payments/stripeActions'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {ActionCustomClaimsLoaded} from '@/model/store/uiActions'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {JoinNowButton} from './JoinNowButton'

const mockCall = jest.fn(async (_name: string, _payload: object): Promise<unknown> => ({}))
const mockWrite = jest.fn(async (_change: unknown) => undefined)

jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({
    httpsCallable: (name: string) => async (payload: {warmUp?: boolean}) => ({
      data: payload.warmUp ? null : await mockCall(name, payload),
    }),
  }),
}))
type Listener = (snapshot: {val: () => boolean}) => void
jest.mock('@/model/data/database/FirebaseDatabase', () => ({
  FirebaseDatabase: () => ({
    ref: (path: string) => ({
      off: jest.fn(),
      on: (_event: string, listener: Listener) =>
        path === '.info/connected' && listener({val: () => true}),
      set: mockWrite,
      update: mockWrite,
    }),
  }),
}))
// These flows have their own tests. Here, each is a button that completes it at once.
type FlowProps = {onDismiss: () => void; onSuccess: (userId: string) => void; visible: boolean}
function mockFlow(label: string) {
  const {Text} = jest.requireActual<typeof ReactNative>('react-native')
  return ({onDismiss, onSuccess, visible}: FlowProps) => {
    const finish = () => {
      onSuccess('me')
      onDismiss()
    }
    return visible ? <Text onPress={finish}>{label}</Text> : null
  }
}
jest.mock('@/features/auth/login/CreateAccountModal', () => ({
  CreateAccountModal: mockFlow('sign in'),
}))
jest.mock('../requestToJoin/RequestToJoinFlow', () => ({RequestToJoinFlow: mockFlow('all set')}), {
  virtual: true,
})

const mockPayments = {isKnown: true, onStartMembership: jest.fn(), showPaywall: false}
jest.mock('@/features/payments/paywall/useActiveUserPaidMembershipStatus', () => ({
  useActiveUserPaidMembershipStatus: () => mockPayments,
}))

const client = createQueryClient()
beforeEach(() => {
  jest.useFakeTimers()
  mockCall.mockReset().mockResolvedValue({member: {id: 'me'}})
  mockWrite.mockReset().mockResolvedValue(undefined)
})
afterEach(() => {
  clearQueryCache(client)
  Object.assign(mockPayments, {isKnown: true, retry: undefined, showPaywall: false})
  jest.useRealTimers()
})

const advanceTime = (milliseconds: number) => act(() => jest.advanceTimersByTimeAsync(milliseconds))
const press = async (label: string) => {
  await fireEvent.press(await screen.findByText(label))
  await advanceTime(100)
}
const opened: string[] = []

type Setup = {
  invite?: PersonalInvite
  profile?: CommunityProfileRecord
  settings?: UserSettingsRecord
}

const open = async ({invite, profile, settings}: Setup) => {
  opened.length = 0
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  const signIn = (record: UserSettingsRecord) => {
    store.dispatch(SignedInAction('me'))
    store.dispatch(UserSettingsChanged(record))
  }
  if (settings) {
    signIn(settings)
    store.dispatch(ActionCustomClaimsLoaded({}))
  }
  const navigation = partialNavigation({
    goToDeepLink: path => void opened.push(path),
    goToGroup_Members: communityId => void opened.push(`members of ${communityId}`),
    openDrawer: () => void opened.push('drawer'),
  })
  function Button() {
    const membership = useGroupMembership('run')
    return (
      <JoinNowButton
        communityProfile={{communityId: 'run', ...profile}}
        invite={invite}
        membership={membership}
      />
    )
  }
  await render(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <ZorviNavigationProvider value={navigation}>
          <PaperProvider>
            <SnackbarProvider>
              <Button />
            </SnackbarProvider>
          </PaperProvider>
        </ZorviNavigationProvider>
      </Provider>
    </QueryClientProvider>,
  )
  await advanceTime(0)
  return {signIn, store}
}

const named = {firstName: 'Ada', lastName: 'Byron'}
const calls = () => mockCall.mock.calls.map(([name]) => name).filter(name => name !== 'api-fetch')
const failure = 'Something went wrong'
const refusal = Object.assign(new Error('refused'), {code: 'failed-precondition'})

it.each([
  ['joins the group', {}, 'members-joinCommunity'],
  ['requests to join if the account is restricted', {sb: true}, 'members-requestToJoin'],
])('after signing in, waits for the account data, then %s once', async (_, claims, expected) => {
  const {signIn, store} = await open({})
  await press('Join')
  await press('sign in')
  await act(async () => signIn(named))
  await advanceTime(1000)
  expect(calls()).toEqual([])
  await act(async () => store.dispatch(ActionCustomClaimsLoaded(claims)))
  await advanceTime(1000)
  expect(calls()).toEqual([expected])
})

it('sends the request once a newly saved name has arrived', async () => {
  const {signIn} = await open({profile: {newMemberApprovalPolicy: 'manual'}, settings: {}})
  await press('Join')
  await press('all set')
  await act(async () => signIn(named))
  await advanceTime(5000)
  expect(calls()).toEqual(['members-requestToJoin'])
  expect(screen.queryByText('Name is required.')).toBeNull()
})

it('loads the payment requirements again if that has failed, then joins', async () => {
  const retry = jest.fn(() => Object.assign(mockPayments, {isKnown: true, retry: undefined}))
  Object.assign(mockPayments, {isKnown: false, retry})
  const {store} = await open({settings: named})
  await press('Join')
  expect([retry.mock.calls.length, calls()]).toEqual([1, []])
  await act(async () => store.dispatch(UserSettingsChanged({...named, lastName: 'King'})))
  await advanceTime(1000)
  expect(calls()).toEqual(['members-joinCommunity'])
})

it('waits for the user’s name if that hasn’t loaded either', async () => {
  Object.assign(mockPayments, {isKnown: false, retry: jest.fn()})
  const {store} = await open({})
  await act(async () => store.dispatch(SignedInAction('me')))
  expect(screen.getByRole('button', {busy: true, name: 'Join'})).toBeTruthy()
})

it('clears the error on the next attempt', async () => {
  await open({settings: named})
  mockCall.mockRejectedValueOnce(refusal)
  await press('Join')
  expect(screen.getByText(failure)).toBeOnTheScreen()
  await advanceTime(2000)
  await press('Join')
  expect(screen.queryByText(failure)).toBeNull()
})

it('clears the error of a request that arrived although its response was lost', async () => {
  const {store} = await open({profile: {newMemberApprovalPolicy: 'manual'}, settings: named})
  mockCall.mockRejectedValue(Object.assign(new Error('lost'), {code: 'unavailable'}))
  await press('Join')
  await press('all set')
  expect(screen.getByText(failure)).toBeOnTheScreen()
  const requested = {...named, prospectiveCommunities: {run: true}}
  await act(async () => store.dispatch(UserSettingsChanged(requested)))
  expect(screen.getByText('Join request sent!')).toBeOnTheScreen()
  expect(screen.queryByText(failure)).toBeNull()
})

it('asks a user without a name to enter one, and sends nothing', async () => {
  await open({settings: {}})
  await press('Join')
  expect(screen.getByText('Name is required.')).toBeOnTheScreen()
  expect(calls()).toEqual([])
})

it('shows a pending request to users who have been assigned a plan in the group that is open', async () => {
  const {store} = await open({settings: {...named, prospectiveCommunities: {run: true}}})
  const assigned = {communityId: 'choir', planId: 'soloist', userId: 'me'}
  await act(async () => {
    store.dispatch(ActiveCommunityChanged('choir'))
    store.dispatch(StripeSubscriptionsMembershipPlanAssignmentsLoaded_ForActiveUser(assigned))
  })
  expect(screen.getByText('Cancel request')).toBeOnTheScreen()
})

it('shows an error if withdrawing a request fails', async () => {
  mockWrite.mockRejectedValueOnce(new Error('refused'))
  await open({settings: {...named, prospectiveCommunities: {run: true}}})
  await press('Cancel request')
  await fireEvent.press(screen.getAllByText('Cancel request')[1])
  await advanceTime(100)
  expect(screen.getByText(failure)).toBeOnTheScreen()
})

it('shows an error if leaving the group fails', async () => {
  mockPayments.showPaywall = true
  await open({settings: {...named, communities: {run: true}}})
  mockCall.mockRejectedValueOnce(refusal)
  await press('Leave group')
  await press('Leave')
  expect(calls()).toEqual(['api-remove'])
  expect(opened).toEqual(['drawer'])
  expect(screen.getByText(failure)).toBeOnTheScreen()
})

const personal: PersonalInvite = {communityId: 'run', inviteId: 'i1', type: 'personal'}

it.each([
  ['its link', '/events/run/e1', '/events/run/e1'],
  ['the group if it links to the group’s page', '/g/run', 'members of run'],
  ['the group if its link would sign the user out', '/signout', 'members of run'],
])('an accepted invite opens %s', async (_, deeplink, expected) => {
  await open({invite: {...personal, deeplink}, settings: {...named, personalInviteIds: {i1: true}}})
  await press('Accept invite')
  await advanceTime(1000)
  expect(mockCall).toHaveBeenCalledWith('members-joinCommunity', {
    communityId: 'run',
    inviteId: 'i1',
  })
  expect(opened).toEqual([expected])
})

it.each([
  ['the membership page to members, who still have another plan', {run: true}, '/membership'],
  ['the group to others', {}, 'members of run'],
])('an accepted plan invite opens %s', async (_, communities, expected) => {
  const invite = {...personal, membership: {membershipTierId: 'family'}, type: 'copy'}
  const profile = {membershipAcceptedProductIds: {prod_run: true}}
  await open({invite, profile, settings: {...named, communities}})
  await press('Accept invite')
  await advanceTime(1000)
  expect(opened).toEqual([expect.stringMatching(new RegExp(`${expected}$`))])
})

it('keeps showing the invite’s buttons until the group opens', async () => {
  mockPayments.showPaywall = true
  const settings = {...named, personalInviteIds: {i1: true}}
  const {signIn} = await open({invite: personal, settings})
  await press('Accept invite')
  await act(async () => signIn({...named, communities: {run: true}}))
  expect(screen.getByText('Decline')).toBeOnTheScreen()
  expect(screen.queryByText('Leave group')).toBeNull()
})

it('offers a request to join if the invite needs approval', async () => {
  const reason = {details: {reason: 'approval-required'}}
  mockCall.mockRejectedValueOnce(Object.assign(new Error('refused'), reason))
  await open({
    invite: {...personal, type: 'role'},
    profile: {newMemberApprovalPolicy: 'manual'},
    settings: named,
  })
  await press('Accept invite')
  expect(await screen.findByText('Join')).toBeOnTheScreen()
  expect(screen.getByText(/Admin approval required/)).toBeOnTheScreen()
})

it('shows an error when declining an invite without an id, and writes nothing', async () => {
  await open({
    invite: {...personal, inviteId: ''},
    settings: {...named, personalInviteIds: {'': true}},
  })
  await press('Decline')
  expect(mockWrite).not.toHaveBeenCalled()
  expect(screen.getByText(failure)).toBeOnTheScreen()
})

it.each([
  ['a visitor', undefined, 'Accept invite'],
  ['another user', named, 'Join'],
])(
  'shows no Decline button when a personal invite is opened by %s',
  async (_, settings, offered) => {
    await open({invite: personal, profile: {newMemberApprovalPolicy: 'manual'}, settings})
    expect(await screen.findByText(offered)).toBeOnTheScreen()
    expect(screen.queryByText('Decline')).toBeNull()
  },
)

it.each([
  ['a paid membership', true, /you lead it again\. Paid membership required\./],
  ['nothing', false, /you lead it again\.$/],
])('tells the last leader that rejoining requires %s', async (_, showPaywall, text) => {
  Object.assign(mockPayments, {mayLeadAgain: true, showPaywall})
  const profile = {leadUserIds: {}, metrics: {}, newMemberApprovalPolicy: 'manual'}
  await open({profile, settings: named})
  expect(await screen.findByText(text)).toBeOnTheScreen()
})
