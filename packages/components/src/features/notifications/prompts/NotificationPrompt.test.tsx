import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import * as devicePermissions from '@/model/notifications/devicePermissions'
import {NotificationsService} from '@/model/notifications/NotificationsService'
import {softPromptDialog} from '@/model/notifications/prompts/softPromptDialog'
import {AppStateReducer} from '@/model/store/appStateSlice'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {NotificationPrompt} from './NotificationPrompt'

it('asks only when nothing lies over the screen, and then stays', async () => {
  const draw = (isOtherOpen: boolean) => (
    <PaperProvider>
      <NotificationPrompt />
      <ZorviModal visible={isOtherOpen} />
    </PaperProvider>
  )
  const {rerender} = await render(draw(true))
  await act(async () => softPromptDialog.set({context: 'FIRST_RUN', onAnswer: () => undefined}))
  expect(screen.queryByText('Turn on notifications')).toBeNull()
  await rerender(draw(false))
  await screen.findByText('Turn on notifications')
  await act(async () => softPromptDialog.set(undefined))
})

it.each([
  ['"Not now" gives a month of rest', 'Not now', false],
  ['what the system hears after "Allow" is for the system to keep', 'Allow', true],
])('%s', async (_, button, asksAgain) => {
  const stillAsks = {settings: {}, status: 'denied'}
  jest.spyOn(devicePermissions, 'checkNotificationPermission').mockResolvedValue(stillAsks)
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
