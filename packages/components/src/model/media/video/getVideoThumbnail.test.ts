import {createKeyedQueue} from '@/model/data/createKeyedQueue'
import {getVideoThumbnail} from './getVideoThumbnail'

const mockQueue = createKeyedQueue()
/** A phone with one video decoder, which takes 3 seconds for each video. */
jest.mock('./captureFirstFrame', () => ({
  captureFirstFrame: () =>
    mockQueue('decoder', async () => {
      await new Promise(resolve => {
        setTimeout(resolve, 3000)
      })
      return {base64: 'AAAA', height: 9, width: 16}
    }),
}))

it('gives each of many videos that were picked together a thumbnail', async () => {
  jest.useFakeTimers()
  const uris = Array.from({length: 8}, (_, index) => `file:///${index}.mp4`)
  const thumbnails = Promise.allSettled(uris.map(async uri => getVideoThumbnail({uri})))
  await jest.advanceTimersByTimeAsync(30_000)
  const results = await thumbnails
  expect(results.map(({status}) => status)).toEqual(uris.map(() => 'fulfilled'))
})
