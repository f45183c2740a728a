import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {useClearPrivateInfoOfLeftGroups} from './useClearPrivateInfoOfLeftGroups'
import {PrivateInfoQueryKey} from './usePrivateInfoQuery'

const client = createQueryClient()
afterEach(() => clearQueryCache(client))

it('clears cached answers once the user neither belongs to a group nor asks to join it', async () => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(SignedInAction('me'))
  store.dispatch(
    UserSettingsChanged({communities: {run: true}, prospectiveCommunities: {cook: true}}),
  )
  for (const groupId of ['cook', 'run']) {
    client.setQueryData(PrivateInfoQueryKey(groupId, 'me'), {gender: 'x'})
  }
  const answeredIds = () =>
    ['cook', 'run'].filter(groupId => client.getQueryData(PrivateInfoQueryKey(groupId, 'me')))
  await renderHook(() => useClearPrivateInfoOfLeftGroups(), {
    wrapper: ({children}) => (
      <QueryClientProvider client={client}>
        <Provider store={store}>{children}</Provider>
      </QueryClientProvider>
    ),
  })
  const change = (settings: object) =>
    act(async () => store.dispatch(UserSettingsChanged(settings)))
  await change({communities: {cook: true, run: true}})
  expect(answeredIds()).toEqual(['cook', 'run'])
  await change({communities: {cook: true}})
  expect(answeredIds()).toEqual(['cook'])
})
