import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {useUserProfileDetailsQuery} from '@/model/members/profile/userProfileDetails'
import {useRemoveRoleMemberMutation} from './roleMutations'
import {useRoleAssignmentsQuery, useRoleDetailsQuery} from './roleQueries'

let mockHolders = ['ann', 'ben']
jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: async ({
    name,
    payload,
  }: {
    name: string
    payload: {type: string; userId?: string}
  }) => {
    if (name === 'api-remove') mockHolders = mockHolders.filter(id => id !== payload.userId)
    const holders = {memberUserIds: mockHolders}
    const roleIds = mockHolders.includes(payload.userId ?? '') ? ['hosts'] : []
    const answers: Record<string, object> = {
      roleAssignments: {hosts: holders},
      userProfileDetails: {roleIds},
    }
    return {data: answers[payload.type] ?? holders}
  },
}))

it('removing a role from a member updates the role’s sheet, the lists and the profile', async () => {
  const client = createQueryClient()
  const hosts = {communityId: 'run', roleId: 'hosts'}
  const {result} = await renderHook(
    () => ({
      all: useRoleAssignmentsQuery(hosts).data?.hosts?.memberUserIds,
      one: useRoleDetailsQuery(hosts).data?.memberUserIds,
      profile: useUserProfileDetailsQuery('run', 'ann').data?.roleIds,
      remove: useRemoveRoleMemberMutation('run').mutateAsync,
    }),
    {
      wrapper: ({children}) => (
        <QueryClientProvider client={client}>{children}</QueryClientProvider>
      ),
    },
  )
  await waitFor(() =>
    expect(result.current).toMatchObject({all: ['ann', 'ben'], profile: ['hosts']}),
  )
  await act(() => result.current.remove({roleId: 'hosts', type: 'roleMember', userId: 'ann'}))
  await waitFor(() =>
    expect(result.current).toMatchObject({all: ['ben'], one: ['ben'], profile: []}),
  )
  clearQueryCache(client)
})
