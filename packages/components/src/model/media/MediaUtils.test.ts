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
  ['a phone at the upper limit', all, 500, 'medium'],
  ['a tablet', all, 501, 'high'],
  ['any size', all, undefined, 'high'],
  ['a tile if the low resolution is missing', {imageHighRes: all.imageHighRes}, 150, 'high'],
  ['a phone if the medium resolution is missing', {...all, imageMediumRes: undefined}, 300, 'high'],
  ['a tablet if the high resolution is missing', {...all, imageHighRes: undefined}, 600, ''],
  ['missing media', undefined, 100, ''],
])('chooses the image for %s', (_, media, size, url) => {
  expect(MediaUtils.GetBestImageMetadata(media, size)[0]).toBe(url)
})

it.each([
  [800, 400, 'low'],
  [801, 400, 'medium'],
  [400, 801, 'medium'],
  [undefined, 400, 'low'],
])('chooses the square thumbnail of a %s × %s photo', (dimensionsWidth, dimensionsHeight, url) => {
  const imageHighRes = {...all.imageHighRes, dimensionsHeight, dimensionsWidth}
  expect(MediaUtils.GetSquareUrl({...all, imageHighRes})).toBe(url)
})

it('can exclude the preview images of a video', () => {
  const video = {...all, video: file('video', 'video/quicktime')}
  expect(MediaUtils.GetBestImageMetadata(video, 100)).toEqual(['low', 4, 3, 'image/jpeg'])
  expect(MediaUtils.GetBestImageMetadata(video, 100, true)).toEqual(['', 0, 0, ''])
  expect(MediaUtils.IsVideo(video)).toBe(true)
  expect(MediaUtils.GetDownloadUrl(video)).toBe('video')
})
