import {downloadToCache} from '@/model/media/files/cacheFiles'
import {AppImageDownloader} from './AppImageDownloader'

jest.mock('@/model/media/files/cacheFiles', () => ({downloadToCache: jest.fn(async () => 'file')}))
jest.mock('@/model/media/files/savePhoto', () => ({savePhoto: jest.fn()}))

it('gives an old photo without a type an extension, which phones need to save it', async () => {
  const downloader = new AppImageDownloader({logError: jest.fn(), logEvent: jest.fn()})
  await downloader.download('https://example.com/old', '')
  expect(downloadToCache).toHaveBeenCalledWith('https://example.com/old', '.jpg')
})
