import {configureStore} from '@reduxjs/toolkit'
import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {QueryClientProvider} from '@tanstack/react-query'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {
  ESignatureLoaded,
  GroupsESignDocumentsLoaded,
  UserESignatureSummaryLoaded,
} from '@/model/content/waivers/waiversSlice'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {WaiverViewScreen} from './WaiverViewScreen'

const Stack = createNativeStackNavigator()

it('shows the waiver of its own group after a link has opened another group', async () => {
  const store = configureStore({reducer: rootReducer})
  const document = {body: 'Boats may tip over.', documentId: 'boats'}
  store.dispatch(
    GroupsESignDocumentsLoaded({communityId: 'paddlers', documents: {boats: document}}),
  )
  store.dispatch(UserESignatureSummaryLoaded({boats: {signatureId: 'mine'}}))
  store.dispatch(ESignatureLoaded({eSignature: {document}, signatureId: 'mine'}))
  store.dispatch(ActiveCommunityChanged('choir'))
  await render(
    <QueryClientProvider client={createQueryClient()}>
      <Provider store={store}>
        <NavigationContainer>
          <Stack.Navigator>
            <Stack.Screen
              component={WaiverViewScreen}
              initialParams={{communityId: 'paddlers'}}
              name="WaiverViewScreen"
            />
          </Stack.Navigator>
        </NavigationContainer>
      </Provider>
    </QueryClientProvider>,
  )
  expect(screen.getByText('Boats may tip over.')).toBeOnTheScreen()
})
