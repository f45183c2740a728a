import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook, waitFor} from '@testing-library/react-native'
import {clearQueryCache, createQueryClient} from '../data/calls/queryClient'
import {useRemoveRoleMemberMutation} from './roleMutations'
import {useRoleAssignmentsQuery, useRoleDetailsQuery} from './roleQueries'

let mockHolders = ['ann', 'ben']
jest.mock('../data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: async ({
    name,
    payload,
  }: {
    name: string
    payload: {type: string; userId?: string}
  }) => {
    if (name === 'api-remove') mockHolders = mockHolders.filter(id => id !== payload.userId)
    const holders = {memberUserIds: mockHolders}
    return {data: payload.type === 'roleAssignments' ? {hosts: holders} : holders}
  },
}))

it('a role taken from somebody is one holder less in its sheet and in the lists behind it', async () => {
  const client = createQueryClient()
  const hosts = {communityId: 'run', roleId: 'hosts'}
  const {result} = await renderHook(
    () => ({
      all: useRoleAssignmentsQuery(hosts).data?.hosts?.memberUserIds,
      one: useRoleDetailsQuery(hosts).data?.memberUserIds,
      remove: useRemoveRoleMemberMutation('run').mutateAsync,
    }),
    {
      wrapper: ({children}) => (
        <QueryClientProvider client={client}>{children}</QueryClientProvider>
      ),
    },
  )
  await waitFor(() => expect(result.current.all).toEqual(['ann', 'ben']))
  await act(() => result.current.remove({roleId: 'hosts', type: 'roleMember', userId: 'ann'}))
  await waitFor(() => expect(result.current).toMatchObject({all: ['ben'], one: ['ben']}))
  clearQueryCache(client)
})
