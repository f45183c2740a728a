import {onlineManager, QueryClientProvider} from '@tanstack/react-query'
import {renderHook, waitFor} from '@testing-library/react-native'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {usePermissionGate} from './usePermissionGate'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: () => new Promise(() => undefined),
}))

const client = createQueryClient()
afterEach(() => {
  onlineManager.setOnline(true)
  clearQueryCache(client)
})

const loadPermissions = () => client.setQueryData(CommunityStateQueryKey('run'), {})
const openForm = (isAllowed: boolean) =>
  renderHook((allowed: boolean) => usePermissionGate('run', allowed), {
    initialProps: isAllowed,
    wrapper: ({children}) => <QueryClientProvider client={client}>{children}</QueryClientProvider>,
  })

it('shows a placeholder while the permissions load, and the form once they allow it', async () => {
  const {rerender, result} = await openForm(false)
  const loadingScreen = result.current
  expect(loadingScreen).not.toBeNull()
  loadPermissions()
  await waitFor(() => expect(result.current).not.toEqual(loadingScreen))
  await rerender(true)
  expect(result.current).toBeNull()
})

it('keeps an open form when the user loses the permission', async () => {
  loadPermissions()
  const {rerender, result} = await openForm(true)
  await rerender(false)
  expect(result.current).toBeNull()
})

it('opens the form without a connection', async () => {
  onlineManager.setOnline(false)
  expect((await openForm(false)).result.current).toBeNull()
})
