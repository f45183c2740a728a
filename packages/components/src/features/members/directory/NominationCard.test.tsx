import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveCommunityChanged, CommunityMembersLoaded} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {NominationCard} from './NominationCard'

const mockCall = jest.fn(async () => ({data: {}}))
jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({httpsCallable: () => mockCall}),
}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

it('clears the error when the member answers again', async () => {
  const store = configureStore({reducer: rootReducer})
  store.dispatch(SignedInAction('me'))
  store.dispatch(ActiveCommunityChanged('run'))
  const members = {me: {ambassadorStatus: 'pending'}} as const
  store.dispatch(CommunityMembersLoaded({communityId: 'run', members}))
  await render(
    <QueryClientProvider client={createQueryClient()}>
      <Provider store={store}>
        <SafeAreaProvider initialMetrics={metrics}>
          <SnackbarProvider>
            <NominationCard />
          </SnackbarProvider>
        </SafeAreaProvider>
      </Provider>
    </QueryClientProvider>,
  )
  mockCall.mockRejectedValueOnce(new Error('refused'))
  await fireEvent.press(screen.getByText('I ACCEPT'))
  expect(await screen.findByText(/went wrong/)).toBeOnTheScreen()
  await fireEvent.press(await screen.findByText('I ACCEPT'))
  expect(screen.queryByText(/went wrong/)).toBeNull()
})
