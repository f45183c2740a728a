import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {SigningOutAction} from '@/model/auth/authActions'
import {ACTION_UPDATE_THREAD} from '@/model/chat/threadsActions'
import {selectThreadMessageDrafts} from '@/model/chat/threadsSelectors'
import {rootReducer} from '@/model/root/rootReducer'
import {onMovedToBackground} from '@/model/store/onMovedToBackground'
import {watchBackground} from '@/model/store/watchBackground'
import {noMentions, useDraft} from './useDraft'

jest.mock('@/model/store/watchBackground', () => ({watchBackground: jest.fn()}))

const openStore = () => {
  const store = configureStore({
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

it('does not store a draft after sign-out, where the next user could read it', async () => {
  const store = openStore()
  const {result, unmount} = await openComposer(store)
  await act(() => result.current.setDraft({mentions: noMentions, text: 'My secret'}))
  store.dispatch(SigningOutAction())
  await unmount()
  expect(readStoredDraft(store)).toBeUndefined()
})

it('stores the draft before the store is saved when the app moves to the background', async () => {
  const store = openStore()
  const writeStore = jest.fn(() => readStoredDraft(store))
  onMovedToBackground(writeStore)
  const {result} = await openComposer(store)
  await act(() => result.current.setDraft({mentions: noMentions, text: 'On my w'}))
  const [[moveToBackground]] = jest.mocked(watchBackground).mock.calls
  await act(() => moveToBackground())
  expect(writeStore).toHaveReturnedWith('On my w')
})
