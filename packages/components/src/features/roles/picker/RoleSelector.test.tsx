import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import {Portal} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {TestId} from '@/ui/testIds/TestId'
import {RoleSelector} from './RoleSelector'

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

type GroupState = {communityRoles: {id: string}[]; rolePermissions?: {admin: boolean}}

const openForm = async (groups: Record<string, GroupState>, value: string[]) => {
  const client = createQueryClient()
  for (const [id, state] of Object.entries(groups)) {
    client.setQueryData(CommunityStateQueryKey(id), state)
  }
  const store = configureStore({reducer: rootReducer})
  store.dispatch(ActiveCommunityChanged('run'))
  const change = jest.fn()
  await render(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <SafeAreaProvider initialMetrics={metrics}>
          <Portal.Host>
            <SnackbarProvider>
              <RoleSelector onChange={change} testID="open" title="Exemptions" value={value} />
            </SnackbarProvider>
          </Portal.Host>
        </SafeAreaProvider>
      </Provider>
    </QueryClientProvider>,
  )
  return {change, client, store}
}

it('offers and creates roles of its group after a notification has opened another one above the form', async () => {
  const groups = {
    garden: {communityRoles: [{id: 'gardeners'}]},
    run: {communityRoles: [{id: 'hosts'}], rolePermissions: {admin: true}},
  }
  const {change, client, store} = await openForm(groups, ['hosts'])
  await act(async () => store.dispatch(ActiveCommunityChanged('garden')))
  await fireEvent.press(screen.getByTestId('open'))
  await fireEvent.press(await screen.findByTestId(TestId.RoleSelector_NewRole))
  await fireEvent.changeText(await screen.findByTestId(TestId.MemberRoles_NameInput), 'Drivers')
  await fireEvent.press(screen.getByTestId(TestId.MemberRoles_Save))
  await waitFor(() =>
    expect(mockCall).toHaveBeenCalledWith(
      expect.objectContaining({communityId: 'run', name: 'Drivers'}),
    ),
  )
  await fireEvent.press(screen.getByTestId(TestId.RoleSelector_Save))
  expect(change).toHaveBeenCalledWith(['hosts'])
  clearQueryCache(client)
})

it.each([
  ['keeps secret roles, which members don’t receive', false, ['secret', 'hosts']],
  ['drops deleted roles for admins', true, ['hosts']],
])('%s', async (_, admin, roleIds) => {
  const run = {communityRoles: [{id: 'hosts'}], rolePermissions: {admin}}
  const {change, client} = await openForm({run}, ['secret', 'hosts'])
  await fireEvent.press(screen.getByTestId('open'))
  await fireEvent.press(await screen.findByTestId(TestId.RoleSelector_Save))
  expect(change).toHaveBeenCalledWith(roleIds)
  clearQueryCache(client)
})
