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
  ['grants a permission of the user’s roles', {eventsCreate: true}, 'eventsCreate', true],
  ['doesn’t grant other permissions', {eventsCreate: true}, 'eventsWrite', false],
  ['grants everything to admins', {admin: true, pagesWrite: false}, 'pagesWrite', true],
  ['doesn’t grant admin with another permission', {pagesWrite: true}, 'admin', false],
  ['grants nothing before the permissions are loaded', undefined, 'topicsCreate', false],
])('%s', async (_, rolePermissions, permission, expected) => {
  if (rolePermissions) client.setQueryData(CommunityStateQueryKey('run'), {rolePermissions})
  const {result} = await renderHook(() => useHasRolePermission({communityId: 'run', permission}), {
    wrapper: ({children}) => <QueryClientProvider client={client}>{children}</QueryClientProvider>,
  })
  expect(result.current).toBe(expected)
})
