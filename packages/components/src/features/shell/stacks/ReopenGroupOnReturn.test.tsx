import {configureStore} from '@reduxjs/toolkit'
import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, render} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {ReopenGroupOnReturn} from './ReopenGroupOnReturn'

const Stack = createNativeStackNavigator()
const navigationRef = createNavigationContainerRef<Record<'Event' | 'Plans', undefined>>()

it("reopens the settings' group when the user returns from an event of another group", async () => {
  const store = configureStore({reducer: rootReducer})
  const activeGroup = () => selectActiveCommunityId(store.getState())
  store.dispatch(ActiveCommunityChanged('run'))
  await render(
    <Provider store={store}>
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen component={ReopenGroupOnReturn} name="Plans" />
          <Stack.Screen name="Event">{() => null}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  )
  await act(async () => {
    store.dispatch(ActiveCommunityChanged('garden'))
    navigationRef.navigate('Event')
  })
  expect(activeGroup()).toBe('garden')
  await act(async () => navigationRef.goBack())
  expect(activeGroup()).toBe('run')
})
