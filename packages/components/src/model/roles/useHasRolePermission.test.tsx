import {QueryClientProvider} from '@tanstack/react-query'
import {renderHook} from '@testing-library/react-native'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import type {RolePermissionKey, RolePermissions} from './roleRecords'
import {useHasRolePermission} from './useHasRolePermission'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: () => new Promise(() => undefined),
}))

const client = createQueryClient()
afterEach(() => clearQueryCache(client))

it.each<[string, RolePermissions | undefined, RolePermissionKey, boolean]>([
  ['whoever was granted it may', {eventsCreate: true}, 'eventsCreate', true],
  ['one permission gives no other', {eventsCreate: true}, 'eventsWrite', false],
  ['an admin may do everything', {admin: true, pagesWrite: false}, 'pagesWrite', true],
  ['an admin’s power is granted by itself', {pagesWrite: true}, 'admin', false],
  ['nobody may before the back end has answered', undefined, 'topicsCreate', false],
])('%s', async (_, rolePermissions, permission, expected) => {
  if (rolePermissions) client.setQueryData(CommunityStateQueryKey('run'), {rolePermissions})
  const {result} = await renderHook(() => useHasRolePermission({communityId: 'run', permission}), {
    wrapper: ({children}) => <QueryClientProvider client={client}>{children}</QueryClientProvider>,
  })
  expect(result.current).toBe(expected)
})
