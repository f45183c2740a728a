import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import * as devicePermissions from '@/model/notifications/devicePermissions'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {softPromptDialog} from '@/model/notifications/prompts/softPromptDialog'
import {AppStateReducer} from '@/model/store/appStateSlice'
import {BlackoutModal} from '@/ui/overlays/BlackoutModal'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {NotificationPrompt} from './NotificationPrompt'

it.each([
  ['modal box', ZorviModal],
  ['celebration', BlackoutModal],
])('opens once no %s is open, and then stays open', async (_, Other) => {
  const renderPrompt = (isOtherOpen: boolean) => (
    <PaperProvider>
      <NotificationPrompt />
      <Other onDismiss={() => undefined} visible={isOtherOpen} />
    </PaperProvider>
  )
  const {rerender} = await render(renderPrompt(true))
  await act(async () => softPromptDialog.set({context: 'FIRST_RUN', onAnswer: () => undefined}))
  // A dialog opens 100 ms after it was rendered.
  await act(() => new Promise(resolve => setTimeout(resolve, 150)))
  expect(screen.queryByText('Turn on notifications')).toBeNull()
  await rerender(renderPrompt(false))
  await screen.findByText('Turn on notifications')
  await act(async () => softPromptDialog.set(undefined))
})

it.each([
  ['doesn’t ask again after "Not now"', 'Not now', false],
  ['may ask again after "Allow" if the system denied the permission', 'Allow', true],
])('%s', async (_, button, asksAgain) => {
  const deniedPermission = {settings: {}, status: 'denied'}
  jest.spyOn(devicePermissions, 'checkNotificationPermission').mockResolvedValue(deniedPermission)
  jest.spyOn(devicePermissions, 'requestNotificationPermission').mockResolvedValue('denied')
  const {dispatch} = configureStore({reducer: {appState: AppStateReducer}})
  await render(
    <PaperProvider>
      <NotificationPrompt />
    </PaperProvider>,
  )
  await act(async () => {
    await dispatch(NotificationsService.requestPermissionsWithPrompt('GROUP_CHAT_SCREEN'))
  })
  await fireEvent.press(await screen.findByText(button))
  await act(async () => undefined)
  const isDue = await dispatch(NotificationsService.shouldRequestPermissions('GROUP_CHAT_SCREEN'))
  expect(isDue).toBe(asksAgain)
})
