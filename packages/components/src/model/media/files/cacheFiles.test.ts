import {writeToCache} from './cacheFiles.native'

let finishWriting = () => {}
const mockWrite = jest.fn(
  () =>
    new Promise<void>(resolve => {
      finishWriting = resolve
    }),
)
jest.mock('expo-file-system', () => ({
  File: class {
    uri = 'file:///picture.png'
    write = mockWrite
  },
  Paths: {},
}))
jest.mock('@/model/device/randomUuid', () => ({randomUuid: () => 'any'}))

it('returns the file of a drawn picture once the picture is in it', async () => {
  const onReady = jest.fn()
  const file = writeToCache('data:image/png;base64,AAAA', '.png').then(onReady)
  await new Promise(setImmediate)
  expect(onReady).not.toHaveBeenCalled()
  finishWriting()
  await file
  expect(onReady).toHaveBeenCalledWith('file:///picture.png')
})
