import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import type * as ReactNative from 'react-native'
import {Provider} from 'react-redux'
import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import type {CelebrationProps} from './GroupCelebration'
import {NewGroupCongratulationsModal} from './NewGroupCongratulationsModal'

// The real modals load data from the back end. These show the celebrated id, and close at once.
function mockModal({id, onClosed, onPress, visible}: CelebrationProps & {id: string}) {
  const {Text} = jest.requireActual<typeof ReactNative>('react-native')
  return visible ? (
    <>
      <Text>{`celebrating ${id}`}</Text>
      <Text onPress={onClosed}>not now</Text>
      <Text
        onPress={() => {
          onPress()
          onClosed()
        }}
      >
        go
      </Text>
    </>
  ) : null
}
jest.mock('./PersonalInviteModal', () => ({
  PersonalInviteModal: (props: CelebrationProps & {inviteId: string}) =>
    mockModal({...props, id: props.inviteId}),
}))
jest.mock('./RecentlyJoinedGroupModal', () => ({
  RecentlyJoinedGroupModal: (props: CelebrationProps & {communityId: string}) =>
    mockModal({...props, id: props.communityId}),
}))

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const opened: string[] = []
const open = async (prefix: string) => {
  opened.length = 0
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(
    UserSettingsChanged({
      newGroupIds: {[`${prefix}-group`]: true},
      personalInviteIds: {[`${prefix}-1`]: true, [`${prefix}-2`]: true},
    }),
  )
  const navigation = partialNavigation({goToDeepLink: path => void opened.push(path)})
  await render(
    <Provider store={store}>
      <ZorviNavigationProvider value={navigation}>
        <NewGroupCongratulationsModal />
      </ZorviNavigationProvider>
    </Provider>,
  )
}
const press = (label: string) => fireEvent.press(screen.getByText(label))
const celebrated = () => screen.queryByText(/celebrating/)?.props.children

it('shows celebrations one at a time, invitations first, and each only once', async () => {
  await open('a')
  for (const id of ['a-1', 'a-2', 'a-group']) {
    expect(celebrated()).toBe(`celebrating ${id}`)
    await press('not now')
  }
  expect(celebrated()).toBeUndefined()
})

it('shows no celebrations for five minutes after the user opens an invitation', async () => {
  await open('b')
  await press('go')
  expect(opened).toEqual(['/invite/b-1'])
  await act(() => jest.advanceTimersByTimeAsync(299_000))
  expect(celebrated()).toBeUndefined()
  await act(() => jest.advanceTimersByTimeAsync(1000))
  expect(celebrated()).toBe('celebrating b-2')
})
