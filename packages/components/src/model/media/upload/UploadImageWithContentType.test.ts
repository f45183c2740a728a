import {configureStore} from '@reduxjs/toolkit'
import {CleanUpAllSharedListeners} from '@/model/data/database/Listeners'
import {FirebaseAuth} from '@/model/data/FirebaseAuth'
import {signInWithEmailAndPassword} from '@/model/data/firebaseClients'
import {startTestBackEnd} from '@/model/data/testBackEnd'
import {SendState} from '@/model/store/sendState'
import type {AppDispatch} from '@/model/store/thunk'
import {UiReducer} from '@/model/store/uiSlice'
import {UploadImageWithContentType, type UploadRequest} from './UploadImageWithContentType'

let backEnd: Awaited<ReturnType<typeof startTestBackEnd>>

beforeAll(async () => {
  backEnd = await startTestBackEnd()
  const account = {email: 'runner@zorvi.example', plainPassword: 'long enough'}
  backEnd.world.accounts.add(account)
  await signInWithEmailAndPassword(FirebaseAuth(), account.email, account.plainPassword)
})
afterAll(() => backEnd.stop())

const start = () => {
  const store = configureStore({reducer: {ui: UiReducer}})
  const logError = jest.fn()
  const seen: unknown[] = []
  store.subscribe(() => {
    const {pendingUploadProgress, pendingUploadState} = store.getState().ui
    seen.push(pendingUploadProgress?.m1 ?? pendingUploadState?.m1)
  })
  const dispatch: AppDispatch = store.dispatch
  const upload = (request: Partial<UploadRequest> = {}) =>
    dispatch(
      UploadImageWithContentType({
        contentType: 'image/png',
        fileName: 'm1.png',
        height: 2,
        localUri: `data:image/png;base64,${'AAAA'.repeat(1000)}`,
        logger: {logError},
        mediaId: 'm1',
        storagePath: 'avatars',
        width: 3,
        ...request,
      }),
    )
  return {logError, seen, upload}
}

it('uploads an image, reports progress and returns its URL', async () => {
  const {seen, upload} = start()
  const result = await upload()
  expect(result).toMatchObject({mediaId: 'm1', storagePath: 'avatars/m1.png', success: true})
  expect(seen).toEqual([SendState.STARTED, 1, SendState.SUCCESS])
  const stored = await fetch(result.success ? result.downloadUrl : '')
  expect(stored.headers.get('content-type')).toBe('image/png')
})

it.each([
  ['no file', {localUri: ''}, [SendState.ERROR]],
  ['a file that is gone', {localUri: 'blob:gone'}, [SendState.STARTED, SendState.ERROR]],
])('%s results in a failure and one logged error', async (_, request, states) => {
  const {logError, seen, upload} = start()
  expect(await upload(request)).toEqual({success: false})
  expect(seen).toEqual(states)
  expect(logError).toHaveBeenCalledTimes(1)
})

it('doesn’t store the error message of a remote picture that can’t be downloaded', async () => {
  const localUri = `${backEnd.world.storageOrigin}/v0/b/photos/o/gone.png?alt=media`
  expect(await start().upload({localUri})).toEqual({success: false})
})

it('signing out cancels the upload without logging an error', async () => {
  const {logError, seen, upload} = start()
  const running = upload()
  CleanUpAllSharedListeners()
  expect(await running).toEqual({success: false})
  expect(seen).toEqual([SendState.STARTED])
  expect(logError).not.toHaveBeenCalled()
})
