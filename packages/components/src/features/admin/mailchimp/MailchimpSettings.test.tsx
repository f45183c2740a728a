import {configureStore} from '@reduxjs/toolkit'
import {focusManager, QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {MailchimpFirebase} from './MailchimpFirebase'
import {MailchimpSettings} from './MailchimpSettings'

jest.mock('@/model/navigation/useZorviNavigation')
const load = jest
  .spyOn(MailchimpFirebase, 'LoadMailchimpSettings')
  .mockReturnValue(async () => undefined)

it('keeps an unsaved key when the app regains focus', async () => {
  const communities = {FIELD_ACTIVE_COMMUNITY_ID: 'run'}
  const screen = await render(
    <QueryClientProvider client={new QueryClient()}>
      <Provider store={configureStore({reducer: () => ({communities})})}>
        <SnackbarDispatchContext value={jest.fn()}>
          <MailchimpSettings />
        </SnackbarDispatchContext>
      </Provider>
    </QueryClientProvider>,
  )
  const label = 'Mailchimp API key'
  await fireEvent.changeText(await screen.findByLabelText(label), 'typed')
  // If the settings were loaded again, this would stay pending and the field would disappear.
  load.mockReturnValue(() => new Promise(() => undefined))
  await act(async () => {
    focusManager.setFocused(false)
    focusManager.setFocused(true)
    await new Promise(resolve => setTimeout(resolve, 10))
  })
  expect(screen.getByLabelText(label).props.value).toBe('typed')
  focusManager.setFocused(undefined)
})
