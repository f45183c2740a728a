import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {rootReducer} from '@/model/root/rootReducer'
import {DirectChats} from './DirectChats'

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual<object>('@react-navigation/native'),
  useIsFocused: () => false,
}))
jest.mock('@/model/auth/settings/useZorviAdmin', () => ({useZorviAdmin: () => [false, false]}))
jest.mock('@/model/members/profile/useDirectChatLookup', () => ({useDirectChatLookup: jest.fn()}))
jest.mock('../rows/JoinedThread', () => ({JoinedThread: () => null}))
jest.mock('./usePrivateChats', () => ({
  usePrivateChats: () =>
    Array.from({length: 11}, (_, index) => ({name: 'Aiko', threadId: `${index}`})),
}))
jest.mock('./usePrivateChatPages', () => ({
  usePrivateChatPages: () => ({data: {}, failureCount: 0, isError: true}),
}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

it('lets the user repeat a search by name if older chats haven’t loaded', async () => {
  await render(
    <Provider store={configureStore({reducer: rootReducer})}>
      <SafeAreaProvider initialMetrics={metrics}>
        <PaperProvider>
          <DirectChats />
        </PaperProvider>
      </SafeAreaProvider>
    </Provider>,
  )
  await fireEvent.changeText(screen.getByTestId('Directs_Filter'), 'Ben')
  expect(screen.getByText('Try again')).toBeOnTheScreen()
})
