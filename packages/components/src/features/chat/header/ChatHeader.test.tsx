import {configureStore} from '@reduxjs/toolkit'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {rootReducer} from '@/model/root/rootReducer'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {ChatHeader} from './ChatHeader'

afterAll(() => TranslationEngine.changeLanguage('en'))

it.each([
  ['the translated name for users', 'run', 'Zorviサポート'],
  ['the user’s name for the support team', 'support', 'Ada'],
])('titles a support chat with %s', async (_, groupId, name) => {
  await TranslationEngine.changeLanguage('ja')
  const store = configureStore({reducer: rootReducer})
  store.dispatch(UserSettingsChanged({communities: {[groupId]: true}}))
  const thread = {name: 'Ada', threadId: 't1', threadType: 'support'}
  const chat = {...noChat, thread, threadId: 't1', threadType: 'support'}
  await render(
    <Provider store={store}>
      <ChatScreenContext value={chat}>
        <ChatHeader />
      </ChatScreenContext>
    </Provider>,
  )
  expect(screen.getByRole('heading')).toHaveTextContent(name)
})

const doNothing = () => undefined
const noChat = {
  communityId: '',
  getUploadThumbnail: doNothing,
  hasPermission: true,
  isAdmin: false,
  isLookupFailed: false,
  onBatchUploadMedia: async () => undefined,
  onUserPress: doNothing,
  retryLookup: doNothing,
  setUploadThumbnail: doNothing,
  threadSubType: '',
  userId: 'me',
}
