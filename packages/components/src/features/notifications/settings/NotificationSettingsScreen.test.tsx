import {configureStore} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {checkNotificationPermission} from '@/model/notifications/devicePermissions'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {NotificationSettingsScreen} from './NotificationSettingsScreen'

jest.mock('@/model/notifications/devicePermissions')
jest.mock('@/ui/layout/header/TitledScreen', () => ({
  TitledScreen: ({children}: {children: ReactNode}) => children,
}))

const report = (status: string) =>
  jest.mocked(checkNotificationPermission).mockResolvedValue({settings: {}, status})

it('notices at the next press that notifications were allowed while the page was open', async () => {
  const showSnackbar = jest.fn()
  report('blocked')
  await render(
    <Provider store={configureStore({reducer: rootReducer})}>
      <QueryClientProvider client={new QueryClient()}>
        <SnackbarDispatchContext value={showSnackbar}>
          <NotificationSettingsScreen />
        </SnackbarDispatchContext>
      </QueryClientProvider>
    </Provider>,
  )
  const press = async () => fireEvent.press(await screen.findByText(/Tap here/))
  await press()
  await waitFor(() => expect(showSnackbar).toHaveBeenCalledTimes(1))
  report('granted')
  await press()
  await waitFor(() => expect(screen.queryByText(/Tap here/)).toBeNull())
  expect(showSnackbar).toHaveBeenCalledTimes(1)
})
