import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {type CommunityState, CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {TestId} from '@/ui/testIds/TestId'
import {ManageBenefitScreen} from './ManageBenefit'

const Stack = createNativeStackNavigator()

it('keeps what a leader has typed when another one deletes the benefit', async () => {
  const client = createQueryClient()
  const listBenefits = async (benefits: CommunityState['benefits']) => {
    client.setQueryData<CommunityState>(CommunityStateQueryKey('run'), {
      benefits,
      rolePermissions: {benefitsWrite: true},
    })
    // Queries notify their observers later.
    await new Promise(resolve => setTimeout(resolve, 0))
  }
  await listBenefits([{benefitId: 'shoes', name: 'Shoes', url: ''}])
  const store = configureStore({reducer: rootReducer})
  store.dispatch(ActiveCommunityChanged('run'))
  await render(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <SnackbarProvider>
          <NavigationContainer>
            <Stack.Navigator>
              <Stack.Screen
                component={ManageBenefitScreen}
                initialParams={{benefitId: 'shoes'}}
                name="ManageBenefitScreen"
              />
            </Stack.Navigator>
          </NavigationContainer>
        </SnackbarProvider>
      </Provider>
    </QueryClientProvider>,
  )
  const description = () => screen.getByTestId(TestId.EditBenefit_DescriptionInput)
  await fireEvent.changeText(description(), 'Ask for Ines at the counter.')
  await act(() => listBenefits([]))
  expect(description().props.value).toBe('Ask for Ines at the counter.')
})
