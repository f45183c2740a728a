import {deleteFromCache, downloadToCache} from '@/model/media/files/cacheFiles'
import {savePhoto} from '@/model/media/files/savePhoto'
import {AppImageDownloader} from './AppImageDownloader'

jest.mock('@/model/media/files/cacheFiles', () => ({
  deleteFromCache: jest.fn(),
  downloadToCache: jest.fn(async () => 'file'),
}))
jest.mock('@/model/media/files/savePhoto', () => ({savePhoto: jest.fn()}))

it('gives an old photo without a type an extension, which phones need to save it', async () => {
  const downloader = new AppImageDownloader({logError: jest.fn(), logEvent: jest.fn()})
  await downloader.download('https://example.com/old', '')
  expect(downloadToCache).toHaveBeenCalledWith('https://example.com/old', '.jpg')
})

it('deletes the downloaded file if the photo library has no space for it', async () => {
  jest.mocked(savePhoto).mockRejectedValueOnce(new Error('full'))
  const downloader = new AppImageDownloader({logError: jest.fn(), logEvent: jest.fn()})
  const showFailure = jest.fn()
  await downloader.download('https://example.com/clip', 'video/mp4', undefined, showFailure)
  expect(showFailure).toHaveBeenCalled()
  expect(deleteFromCache).toHaveBeenCalledWith('file')
})
