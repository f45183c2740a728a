import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {ActiveCommunityChanged, CommunityMembersLoaded} from '@/model/groups/groupsActions'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import {StripePaidMembershipSettingsLoaded} from '@/model/payments/stripeActions'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {TestId} from '@/ui/testIds/TestId'
import {ManageMember} from './ManageMember'
import type {RoleTicks} from './roleTicks'

const mockSent = jest.fn()
jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({
    httpsCallable: (name: string) => async (payload: object) => {
      mockSent(name, payload)
      return {data: {}}
    },
  }),
}))
jest.mock('@/model/data/database/writeIfUnchanged', () => ({
  writeIfUnchanged: async (path: string, values: object) => mockSent(path, values),
}))
jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))

const Stack = createNativeStackNavigator()
const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}
const plans = {
  basic: {active: true, id: 'basic', name: 'Basic', userVisible: true},
  gold: {active: true, id: 'gold', name: 'Gold', userVisible: true},
}

const client = createQueryClient()
afterEach(() => clearQueryCache(client))

const open = async (ticks: RoleTicks = {}) => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(SignedInAction('me'))
  for (const communityId of ['run', 'garden']) {
    const members = {me: {isLead: true}, ann: {fullName: 'Ann'}}
    store.dispatch(CommunityMembersLoaded({communityId, members}))
    store.dispatch(
      StripePaidMembershipSettingsLoaded({communityId, settings: {membershipPlans: plans}}),
    )
  }
  store.dispatch(ActiveCommunityChanged('run'))
  const editor = () => (
    <CommunityContext value={{communityId: 'run', communityProfile: null}}>
      <ManageMember memberId="ann" onDismiss={jest.fn()} onTicksChange={jest.fn()} ticks={ticks} />
    </CommunityContext>
  )
  await render(
    <Provider store={store}>
      <QueryClientProvider client={client}>
        <SafeAreaProvider initialMetrics={metrics}>
          <PaperProvider>
            <SnackbarProvider>
              <NavigationContainer ref={navigatorRef}>
                <Stack.Navigator>
                  <Stack.Screen name="Profile">{editor}</Stack.Screen>
                  <Stack.Screen name="Event">{() => null}</Stack.Screen>
                </Stack.Navigator>
              </NavigationContainer>
            </SnackbarProvider>
          </PaperProvider>
        </SafeAreaProvider>
      </QueryClientProvider>
    </Provider>,
  )
  return store
}

it('changes the member in the group of their profile, also after a notification has opened another group', async () => {
  const store = await open()
  await act(async () => store.dispatch(ActiveCommunityChanged('garden')))

  await fireEvent.press(screen.getByText('Not set'))
  await fireEvent.press(screen.getByRole('button', {name: 'Gold'}))
  await fireEvent.press(screen.getByTestId(TestId.MembershipTierRequest_MoveToTier))
  expect(mockSent).toHaveBeenCalledWith('/stripe/subscriptions/membershipPlanAssignments/run', {
    ann: 'gold',
  })
  await fireEvent.press(screen.getByTestId(TestId.ManageMember_Ban))
  await fireEvent.press(screen.getByRole('button', {name: 'Ban'}))
  expect(mockSent).toHaveBeenCalledWith('members-banMember', {communityId: 'run', memberId: 'ann'})
})

it('asks before a notification discards a role that the admin has checked', async () => {
  await open({captains: true})
  await act(async () => navigatorRef.reset({routes: [{name: 'Event'}]}))
  await fireEvent.press(screen.getByText("Don't leave"))
  expect(screen.getByTestId(TestId.ManageMember_Save)).toBeOnTheScreen()
})
