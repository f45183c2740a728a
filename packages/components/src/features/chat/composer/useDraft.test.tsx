import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {SigningOutAction} from '@/model/auth/authActions'
import {ACTION_UPDATE_THREAD} from '@/model/chat/threadsActions'
import {selectThreadMessageDrafts} from '@/model/chat/threadsSelectors'
import {rootReducer} from '@/model/root/rootReducer'
import {onMovedToBackground} from '@/model/store/onMovedToBackground'
import {watchBackground} from '@/model/store/watchBackground'
import {nobody, useDraft} from './useDraft'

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
const storedIn = (store: ReturnType<typeof openStore>) =>
  selectThreadMessageDrafts(store.getState()).topic

it('keeps what somebody is writing as they leave, and nothing from the moment it is sent', async () => {
  const store = openStore()
  const first = await openComposer(store)
  await act(() => first.result.current.setDraft({mentions: nobody, text: 'Hello'}))
  await first.unmount()
  const second = await openComposer(store)
  expect(second.result.current.draft.text).toBe('Hello')
  await act(() => second.result.current.clearDraft())
  expect(storedIn(store)).toBe('')
})

it('leaves nothing for whoever signs in next on the device', async () => {
  const store = openStore()
  const {result, unmount} = await openComposer(store)
  await act(() => result.current.setDraft({mentions: nobody, text: 'My secret'}))
  store.dispatch(SigningOutAction())
  await unmount()
  expect(storedIn(store)).toBeUndefined()
})

it('is kept before the store is written, when the app may be closed', async () => {
  const store = openStore()
  const writeStore = jest.fn(() => storedIn(store))
  onMovedToBackground(writeStore)
  const {result} = await openComposer(store)
  await act(() => result.current.setDraft({mentions: nobody, text: 'On my w'}))
  const [[moveToBackground]] = jest.mocked(watchBackground).mock.calls
  await act(() => moveToBackground())
  expect(writeStore).toHaveReturnedWith('On my w')
})
