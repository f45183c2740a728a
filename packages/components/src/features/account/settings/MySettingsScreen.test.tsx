import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {MySettingsScreen} from './MySettingsScreen'

const metrics = {
  frame: {x: 0, y: 0, width: 390, height: 844},
  insets: {top: 0, left: 0, right: 0, bottom: 0},
}

const mockRestart = jest.fn()
jest.mock('@/model/device/restartApp', () => ({restartApp: () => mockRestart()}))

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it('restarts the app after the cleared state has had time to be stored', async () => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(ActiveCommunityChanged('group'))
  await render(
    <Provider store={store}>
      <QueryClientProvider client={new QueryClient()}>
        <SafeAreaProvider initialMetrics={metrics}>
          <SnackbarProvider>
            <MySettingsScreen />
          </SnackbarProvider>
        </SafeAreaProvider>
      </QueryClientProvider>
    </Provider>,
  )
  await fireEvent.press(screen.getByText('Clear Cache'))
  expect(store.getState().communities.FIELD_ACTIVE_COMMUNITY_ID).toBe('')
  await act(() => jest.advanceTimersByTimeAsync(900))
  expect(mockRestart).not.toHaveBeenCalled()
  await act(() => jest.advanceTimersByTimeAsync(100))
  expect(mockRestart).toHaveBeenCalledTimes(1)
})
