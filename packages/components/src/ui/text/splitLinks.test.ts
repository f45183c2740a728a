import {splitLinks} from './splitLinks'

it.each([
  ['nothing to find', 'See you at 18:30. Bring water', []],
  [
    'an address at the end of a sentence',
    'Map: https://zorvi.example/e/1?a=b.',
    ['https://zorvi.example/e/1?a=b'],
  ],
  ['a bare host name', 'see example.com, ok?', ['http://example.com']],
  ['an e-mail address', 'ask mia@example.com', ['mailto:mia@example.com']],
  [
    'Japanese around an address',
    '詳細はhttps://zorvi.example/e/1をご覧ください。',
    ['https://zorvi.example/e/1'],
  ],
  ['Japanese brackets', '地図（example.com）', ['http://example.com']],
])('%s', (_, text, links) => {
  const pieces = splitLinks(text)
  expect(pieces.flatMap(({link}) => link ?? [])).toEqual(links)
  expect(pieces.map(piece => piece.text).join('')).toBe(text)
})
