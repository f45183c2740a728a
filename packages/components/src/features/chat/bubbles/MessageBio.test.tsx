import {configureStore} from '@reduxjs/toolkit'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {startTranslations} from '@/translations/startTranslations'
import {MessageBio} from './MessageBio'

jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))
startTranslations()

const store = configureStore({
  reducer: {
    auth: () => ({activeUserId: 'me'}),
    userProfiles: () => ({userProfilesLoaded: {gone: false}}),
    userSettings: () => ({}),
  },
})

it.each([
  ['the author’s name', 'Ann', 'gone', 'Ann'],
  ['a deleted account if there is no profile', '', 'gone', 'Deleted account'],
  ['no name while the profile loads', '', 'new', ''],
])('shows %s above a message', async (_, userFullName, userId, expected) => {
  await render(
    <Provider store={store}>
      <MessageBio threadType="chatGroup" userFullName={userFullName} userId={userId} />
    </Provider>,
  )
  expect(screen.root).toHaveTextContent(expected)
})
