import {configureStore} from '@reduxjs/toolkit'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import type {ThreadUpdate} from '@/model/chat/chatRecords'
import {startTranslations} from '@/translations/startTranslations'
import {ThreadUpdateText} from './ThreadUpdateText'

jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))
startTranslations()

const store = configureStore({
  reducer: {
    auth: () => ({activeUserId: 'me'}),
    userProfiles: () => ({
      FIELD_USER_PROFILES: {ann: {fullName: 'Ann'}},
      userProfilesLoaded: {gone: false},
    }),
  },
})

it.each<[ThreadUpdate['updateType'], string, string]>([
  ['title_updated', '', 'Title was updated'],
  ['member_added', 'ann', 'Ann joined'],
  ['member_removed', 'ann', 'Deleted account removed Ann'],
  ['member_removed', 'gone', 'Deleted account left'],
])('%s by a deleted account, about "%s": %s', async (updateType, updateTargetUserId, expected) => {
  const threadUpdate = {updateTargetUserId, updateTriggerUserId: 'gone', updateType}
  await render(
    <Provider store={store}>
      <ThreadUpdateText showTimestamp={false} threadId="chat" threadUpdate={threadUpdate} />
    </Provider>,
  )
  expect(screen.root).toHaveTextContent(expected)
})
