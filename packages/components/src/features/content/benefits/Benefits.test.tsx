import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {rootReducer} from '@/model/root/rootReducer'
import {InAppBadgesChanged} from '@/model/store/uiActions'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {Benefits} from './Benefits'

jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
jest.mock('@/model/analytics/counters', () => ({
  IncrementCommunityImpression: () => ({type: 'counted'}),
}))

const Stack = createNativeStackNavigator()

it('shows a new benefit once the tab’s badge counts it, even if the list was loaded shortly before', async () => {
  const shoes = {benefitId: 'shoes', name: 'Shoes'}
  const tea = {benefitId: 'tea', name: 'Tea'}
  jest.mocked(FirebaseFunctionsCallable).mockResolvedValue({data: {benefits: [shoes, tea]}})
  const client = createQueryClient()
  client.setQueryData(CommunityStateQueryKey('run'), {benefits: [shoes]})
  const store = configureStore({reducer: rootReducer})
  store.dispatch(ActiveCommunityChanged('run'))
  await render(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <SnackbarProvider>
          <NavigationContainer>
            <Stack.Navigator>
              <Stack.Screen component={Benefits} name="GroupSettingsScreen" />
            </Stack.Navigator>
          </NavigationContainer>
        </SnackbarProvider>
      </Provider>
    </QueryClientProvider>,
  )
  expect(screen.getByText('Shoes')).toBeOnTheScreen()
  expect(screen.queryByText('Tea')).toBeNull()
  const communityBottomNavBadges = {run: {benefits: 1}}
  await act(async () => store.dispatch(InAppBadgesChanged({communityBottomNavBadges})))
  expect(await screen.findByText('Tea')).toBeOnTheScreen()
})
