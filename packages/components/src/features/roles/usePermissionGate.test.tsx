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

const tellRights = () => client.setQueryData(CommunityStateQueryKey('run'), {})
const openForm = (isAllowed: boolean) =>
  renderHook((allowed: boolean) => usePermissionGate('run', allowed), {
    initialProps: isAllowed,
    wrapper: ({children}) => <QueryClientProvider client={client}>{children}</QueryClientProvider>,
  })

it('a form waits for the person’s rights, and opens as soon as they have them', async () => {
  const {rerender, result} = await openForm(false)
  const waitingLook = result.current
  expect(waitingLook).not.toBeNull()
  tellRights()
  await waitFor(() => expect(result.current).not.toEqual(waitingLook))
  await rerender(true)
  expect(result.current).toBeNull()
})

it('what somebody has begun stays when they lose the right', async () => {
  tellRights()
  const {rerender, result} = await openForm(true)
  await rerender(false)
  expect(result.current).toBeNull()
})

it('without a connection the form opens: the back end decides later', async () => {
  onlineManager.setOnline(false)
  expect((await openForm(false)).result.current).toBeNull()
})
