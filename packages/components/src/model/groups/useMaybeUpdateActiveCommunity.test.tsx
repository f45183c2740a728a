import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {act, render} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {selectActiveCommunityId} from './communitiesSelectors'
import {ActiveCommunityChanged} from './groupsActions'
import {useMaybeUpdateActiveCommunity} from './useMaybeUpdateActiveCommunity'

const Stack = createNativeStackNavigator()
const navigationRef = createNavigationContainerRef<Record<'Members' | 'MySettings', undefined>>()

function MySettings() {
  useMaybeUpdateActiveCommunity('tea')
  return null
}

it('leaves the group that a link opened above the screen active until the user returns', async () => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  const activeGroup = () => selectActiveCommunityId(store.getState())
  await render(
    <Provider store={store}>
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen component={MySettings} name="MySettings" />
          <Stack.Screen name="Members">{() => null}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  )
  expect(activeGroup()).toBe('tea')
  await act(async () => {
    store.dispatch(ActiveCommunityChanged('choir'))
    navigationRef.navigate('Members')
  })
  expect(activeGroup()).toBe('choir')
  await act(async () => navigationRef.goBack())
  expect(activeGroup()).toBe('tea')
})
