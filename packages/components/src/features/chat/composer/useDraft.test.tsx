import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {SigningOutAction} from '@/model/auth/authActions'
import {ACTION_STORE_MESSAGE_DRAFT, ACTION_UPDATE_THREAD} from '@/model/chat/threadsActions'
import {selectThreadMessageDrafts} from '@/model/chat/threadsSelectors'
import {rootReducer} from '@/model/root/rootReducer'
import {batchNotifications} from '@/model/store/batchNotifications'
import {onMovedToBackground} from '@/model/store/onMovedToBackground'
import {watchBackground} from '@/model/store/watchBackground'
import {noMentions, useDraft} from './useDraft'

jest.mock('@/model/store/watchBackground', () => ({watchBackground: jest.fn()}))

const openStore = () => {
  const store = configureStore({
    enhancers: getDefault => getDefault().concat(batchNotifications),
    middleware: getDefault => getDefault({immutableCheck: false, serializableCheck: false}),
    reducer: rootReducer,
  })
  store.dispatch(ACTION_UPDATE_THREAD({communityId: 'run', thread: {}, threadId: 'topic'}))
  return store
}
const openComposer = (store: ReturnType<typeof openStore>) =>
  renderHook(() => useDraft('topic'), {
    wrapper: ({children}) => <Provider store={store}>{children}</Provider>,
  })
const readStoredDraft = (store: ReturnType<typeof openStore>) =>
  selectThreadMessageDrafts(store.getState()).topic

it('stores the draft when the screen closes, and deletes it when it is sent', async () => {
  const store = openStore()
  const first = await openComposer(store)
  await act(() => first.result.current.setDraft({mentions: noMentions, text: 'Hello'}))
  await first.unmount()
  const second = await openComposer(store)
  expect(second.result.current.draft.text).toBe('Hello')
  await act(() => second.result.current.clearDraft())
  expect(readStoredDraft(store)).toBe('')
})

/** The store notifies its subscribers with a delay. */
const waitForNotification = () => act(() => new Promise<void>(resolve => setTimeout(resolve, 20)))

it('clears the text if it was sent from another screen of the conversation', async () => {
  const store = openStore()
  store.dispatch(ACTION_STORE_MESSAGE_DRAFT({message: 'See you at 8', threadId: 'topic'}))
  const below = await openComposer(store)
  const above = await openComposer(store)
  await act(() => above.result.current.clearDraft())
  await waitForNotification()
  expect(below.result.current.draft.text).toBe('')
  await below.unmount()
  expect(readStoredDraft(store)).toBe('')
})

it('does not store a draft after sign-out, where the next user could read it', async () => {
  const store = openStore()
  const {result, unmount} = await openComposer(store)
  await act(() => result.current.setDraft({mentions: noMentions, text: 'My secret'}))
  store.dispatch(SigningOutAction())
  await unmount()
  expect(readStoredDraft(store)).toBeUndefined()
})

it('stores the draft before the app moves to the background, and keeps what is typed afterwards', async () => {
  const store = openStore()
  const writeStore = jest.fn(() => readStoredDraft(store))
  onMovedToBackground(writeStore)
  // Another screen of the conversation is open below.
  await openComposer(store)
  const {result} = await openComposer(store)
  await act(() => result.current.setDraft({mentions: noMentions, text: 'On my w'}))
  const [[moveToBackground]] = jest.mocked(watchBackground).mock.calls
  await act(() => moveToBackground())
  expect(writeStore).toHaveReturnedWith('On my w')
  await act(() => result.current.setDraft({mentions: noMentions, text: 'On my way'}))
  await waitForNotification()
  expect(result.current.draft.text).toBe('On my way')
})
