import {configureStore} from '@reduxjs/toolkit'
import {render, screen, userEvent, waitFor} from '@testing-library/react-native'
import {Portal} from 'react-native-paper'
import {Provider} from 'react-redux'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {SendState} from '@/model/store/sendState'
import {startTranslations} from '@/translations/startTranslations'
import {MediaGridMessage} from './MediaGridMessage'

startTranslations()

const url = 'file:///photo.jpg'
const message: MessageRecord = {
  createdAt: 1,
  key: 'm1',
  media: {
    sent: {contentType: 'image/jpeg', order: 1, url},
    stuck: {contentType: 'image/jpeg', order: 2, url},
  },
  ownerId: 'me',
}

it.each([
  ['after the app was closed during the upload of another one', {...message, isLocal: true}, 1],
  ['unless the message has arrived', message, 0],
] as const)('marks an uploaded photo as not sent %s', async (_, shown, count) => {
  const uploads = {sent: SendState.SUCCESS}
  const store = configureStore({
    reducer: {photos: () => ({}), ui: () => ({pendingUploadState: uploads})},
  })
  await render(
    <Provider store={store}>
      <Portal.Host>
        <MediaGridMessage isUser message={shown} onImageSelected={jest.fn()} />
      </Portal.Host>
    </Provider>,
  )
  await userEvent.press(screen.getAllByRole('button', {name: 'Photo'})[0]!)
  await waitFor(() => expect(screen.queryAllByText('Upload failed')).toHaveLength(count))
})
