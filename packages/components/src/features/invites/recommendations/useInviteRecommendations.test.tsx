import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {rootReducer} from '@/model/root/rootReducer'
import {useInviteRecommendations} from './useInviteRecommendations'
import {useRemoveInviteRecommendationMutation} from './useRemoveInviteRecommendationMutation'

let mockRemoval = Promise.withResolvers<object>()
jest.mock('@/model/data/calls/FirebaseFunctionsCallable', () => ({
  FirebaseFunctionsCallable: async ({name}: {name: string}) =>
    name === 'api-remove'
      ? mockRemoval.promise
      : {data: {users: [{userId: 'ann'}, {userId: 'ben'}]}},
}))
jest.mock('@/model/invites/contacts/useContactsQuery', () => ({useContactsQuery: () => []}))
jest.mock('@/model/roles/useHasRolePermission', () => ({useHasRolePermission: () => true}))

it('hides a dismissed person also in a list that was loaded meanwhile, unless the back end refuses', async () => {
  jest.useFakeTimers()
  const client = createQueryClient()
  const store = configureStore({reducer: rootReducer})
  store.dispatch(UserSettingsChanged({contactsEnabled: true}))
  const {result} = await renderHook(
    () => ({
      list: useInviteRecommendations({communityId: 'run', context: 'test', enabled: true}),
      removal: useRemoveInviteRecommendationMutation(),
    }),
    {
      wrapper: ({children}: {children: ReactNode}) => (
        <Provider store={store}>
          <QueryClientProvider client={client}>{children}</QueryClientProvider>
        </Provider>
      ),
    },
  )
  const listUsers = async () => {
    await act(() => jest.advanceTimersByTimeAsync(5000))
    return result.current.list.inviteRecommendations.map(({userId}) => userId)
  }
  const dismiss = (userId: string) =>
    act(async () =>
      result.current.removal.mutate({communityId: 'run', type: 'inviteRecommendation', userId}),
    )
  expect(await listUsers()).toEqual(['ann', 'ben'])
  await dismiss('ann')
  await act(() => client.invalidateQueries())
  expect(await listUsers()).toEqual(['ben'])
  mockRemoval.resolve({})
  expect(await listUsers()).toEqual(['ben'])
  mockRemoval = Promise.withResolvers()
  await dismiss('ben')
  expect(await listUsers()).toEqual([])
  mockRemoval.reject(new FirebaseFunctionsError({code: 'permission-denied'}))
  expect(await listUsers()).toEqual(['ben'])
  client.clear()
})
