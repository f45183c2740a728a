import type {MediaRecord} from './mediaRecords'
import {MediaUtils} from './MediaUtils'

const file = (name: string, contentType = 'image/jpeg') => ({
  contentType,
  dimensionsHeight: 3,
  dimensionsWidth: 4,
  url: name,
})
const all = {
  imageHighRes: file('high'),
  imageLowRes: file('low'),
  imageMediumRes: file('medium'),
  imageOriginalRes: file('original'),
}

it.each<[string, MediaRecord | undefined, number | undefined, string]>([
  ['a tile', all, 200, 'low'],
  ['a phone', all, 201, 'medium'],
  ['a phone, at most', all, 500, 'medium'],
  ['a tablet', all, 501, 'high'],
  ['any size', all, undefined, 'high'],
  ['a tile without its size', {imageHighRes: all.imageHighRes}, 150, 'high'],
  ['a phone without its size', {...all, imageMediumRes: undefined}, 300, 'high'],
  ['a tablet without its size', {...all, imageHighRes: undefined}, 600, ''],
  ['nothing', undefined, 100, ''],
])('%s gets its rendition', (_, media, size, url) => {
  expect(MediaUtils.GetBestImageMetadata(media, size)[0]).toBe(url)
})

it.each([
  [800, 400, 'low'],
  [801, 400, 'medium'],
  [400, 801, 'medium'],
  [undefined, 400, 'low'],
])(
  'a square with a piece of a photo of %s × %s is sharp',
  (dimensionsWidth, dimensionsHeight, url) => {
    const imageHighRes = {...all.imageHighRes, dimensionsHeight, dimensionsWidth}
    expect(MediaUtils.GetSquareUrl({...all, imageHighRes})).toBe(url)
  },
)

it('the stills of a video can be left out', () => {
  const video = {...all, video: file('video', 'video/quicktime')}
  expect(MediaUtils.GetBestImageMetadata(video, 100)).toEqual(['low', 4, 3, 'image/jpeg'])
  expect(MediaUtils.GetBestImageMetadata(video, 100, true)).toEqual(['', 0, 0, ''])
  expect(MediaUtils.IsVideo(video)).toBe(true)
  expect(MediaUtils.GetDownloadUrl(video)).toBe('video')
})
