import {createNavigationContainerRef, NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {SendMessageButton} from './SendMessageButton'

const Stack = createNativeStackNavigator()
const navigationRef = createNavigationContainerRef<Record<'Other' | 'Profile', undefined>>()

jest.mock('@/model/members/profile/useDirectChatLookup', () => ({useDirectChatLookup: () => true}))
const mockCreateChat = jest.fn()
jest.mock('@/model/chat/conversations', () => ({
  FirebaseCreateDirectChat: () => mockCreateChat,
}))

it('opens a new chat only when the user is back on the profile', async () => {
  jest.useFakeTimers()
  const openChat = jest.fn()
  const store = configureStore({reducer: rootReducer})
  store.dispatch(SignedInAction('me'))
  store.dispatch(UserSettingsChanged({firstName: 'Kenji'}))
  await render(
    <Provider store={store}>
      <NavigationContainer ref={navigationRef}>
        <Stack.Navigator>
          <Stack.Screen name="Profile">
            {() => <SendMessageButton label="Chat" memberId="ann" onNavigate={openChat} />}
          </Stack.Screen>
          <Stack.Screen name="Other">{() => null}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  )
  mockCreateChat.mockImplementation(async () => {
    navigationRef.navigate('Other')
    return 'chat'
  })
  await fireEvent.press(screen.getByText('Chat'))
  await act(() => jest.advanceTimersByTimeAsync(3000))
  expect(openChat).not.toHaveBeenCalled()
  await act(async () => navigationRef.goBack())
  expect(openChat).toHaveBeenCalledWith('chat')
})
