import {configureStore} from '@reduxjs/toolkit'
import {act, render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {
  ChatNotificationChannel,
  GeneralNotificationChannel,
  notificationChannelIds,
} from '@/model/notifications/notificationChannels'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {NotificationSettings} from './NotificationSettings'

/** Private chats have their own switch, and important notifications can't be turned off. */
const channelsWithoutSwitch: readonly string[] = [
  ChatNotificationChannel.NEW_PRIVATE_MESSAGE,
  GeneralNotificationChannel.MISCELLANEOUS_IMPORTANT,
]

it.each(notificationChannelIds.filter(id => !channelsWithoutSwitch.includes(id)))(
  'the channel %s has a switch',
  async channelId => {
    const store = configureStore({reducer: rootReducer})
    await render(
      <Provider store={store}>
        <SnackbarProvider>
          <NotificationSettings hasPermissions onShowPrompt={() => undefined} />
        </SnackbarProvider>
      </Provider>,
    )
    const off = () => screen.queryAllByRole('switch', {checked: false})
    expect(off()).toHaveLength(0)
    const notificationSettings = {[channelId]: {enabled: false}}
    await act(async () => store.dispatch(UserSettingsChanged({notificationSettings})))
    expect(off()).toHaveLength(1)
  },
)
