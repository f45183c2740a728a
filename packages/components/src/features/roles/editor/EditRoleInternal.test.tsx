import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {TestId} from '@/ui/testIds/TestId'
import {EditRoleInternal} from './EditRoleInternal'

const mockCall = jest.fn(async (_payload: object) => ({data: 'new-role'}))
jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({httpsCallable: () => mockCall}),
}))
jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

it('creates a role in the group of the surrounding event, even if another group is open', async () => {
  const store = configureStore({reducer: rootReducer})
  store.dispatch(ActiveCommunityChanged('run'))
  await render(
    <QueryClientProvider client={createQueryClient()}>
      <Provider store={store}>
        <SafeAreaProvider initialMetrics={metrics}>
          <SnackbarProvider>
            <CommunityContextProvider communityId="choir">
              <EditRoleInternal onClose={() => undefined} roleId="" />
            </CommunityContextProvider>
          </SnackbarProvider>
        </SafeAreaProvider>
      </Provider>
    </QueryClientProvider>,
  )
  await fireEvent.changeText(screen.getByTestId(TestId.MemberRoles_NameInput), 'Drivers')
  await fireEvent.press(screen.getByTestId(TestId.MemberRoles_Save))
  await waitFor(() =>
    expect(mockCall).toHaveBeenCalledWith(
      expect.objectContaining({communityId: 'choir', name: 'Drivers'}),
    ),
  )
})
