import {ImageCdn} from '@/config/settings'
import {imageCdnUri} from './imageCdn'

const settings = {...ImageCdn}
afterEach(() => Object.assign(ImageCdn, settings))

const useCdn = () =>
  Object.assign(ImageCdn, {
    downloadCdn: 'https://cdn.example',
    prefix: 'https://cdn',
    storageApi: 'https://api.example',
    storageApiCdn: 'https://cdn2.example',
    storageDownload: 'https://files.example',
  })

it.each([
  ['small', {height: 80, width: 80}, 'height=80&quality=50&width=80'],
  ['just above small', {height: 100, width: 99}, 'height=100&quality=65&width=99'],
  ['large', {height: 150, width: 300}, 'height=150&quality=85&width=300'],
  ['width only', {width: 66.6}, 'quality=85&width=66.6'],
  ['no size', {height: 0}, 'quality=85'],
  ['explicit quality', {height: 80, quality: 90, width: 80}, 'height=80&quality=90&width=80'],
])('requests a stored image from the CDN: %s', (_, size, query) => {
  useCdn()
  expect(imageCdnUri('https://files.example/o/a%2Fb.jpg?alt=media&token=t', size)).toBe(
    `https://cdn.example/o/a%2Fb.jpg?alt=media&token=t&${query}`,
  )
  expect(imageCdnUri('https://api.example/b.jpg', size)).toBe(`https://cdn2.example/b.jpg?${query}`)
})

it.each(['https://elsewhere.example/a.jpg?b=c', 'file:///a.jpg', 'data:image/png;base64,AA', ''])(
  'doesn\'t change "%s", nor any URL without a CDN',
  uri => {
    const stored = 'https://firebasestorage.googleapis.com/o/a.jpg?alt=media'
    expect(imageCdnUri(stored, {width: 50})).toBe(stored)
    expect(imageCdnUri(uri, {width: 50})).toBe(uri)
    useCdn()
    expect(imageCdnUri(uri, {width: 50})).toBe(uri)
  },
)
