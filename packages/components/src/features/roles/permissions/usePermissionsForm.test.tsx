import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {usePermissionsForm} from './usePermissionsForm'

let mockRoles: RoleRecord[]
const mockUpdate = jest.fn()
jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: async ({name, payload}: {name: string; payload: object}) => {
    if (name === 'api-update') mockUpdate(payload)
    return {data: name === 'api-fetch' ? {communityRoles: mockRoles} : null}
  },
}))

it('saves to the group that the form was opened for, and keeps what another admin has granted since', async () => {
  jest.useFakeTimers({advanceTimers: true})
  mockRoles = [{id: 'hosts'}, {id: 'editors'}]
  const client = createQueryClient()
  const store = configureStore({reducer: rootReducer})
  store.dispatch(ActiveCommunityChanged('run'))
  const {result} = await renderHook(usePermissionsForm, {
    wrapper: ({children}) => (
      <Provider store={store}>
        <QueryClientProvider client={client}>
          <SnackbarProvider>{children}</SnackbarProvider>
        </QueryClientProvider>
      </Provider>
    ),
  })
  await waitFor(() => expect(result.current.values).toBeDefined())

  mockRoles = [{id: 'hosts'}, {id: 'editors', permissions: {pagesWrite: true}}]
  await act(async () => result.current.setValue('eventsCreateRoleIds', ['hosts']))
  // A notification has opened another group above the form.
  await act(async () => store.dispatch(ActiveCommunityChanged('garden')))
  await act(() => result.current.submit())
  expect(mockUpdate).toHaveBeenCalledWith(
    expect.objectContaining({
      communityId: 'run',
      eventsCreateRoleIds: ['hosts'],
      pagesWriteRoleIds: ['editors'],
    }),
  )
  clearQueryCache(client)
})
