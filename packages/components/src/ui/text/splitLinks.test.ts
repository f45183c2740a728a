import {splitLinks} from './splitLinks'

it.each([
  ['no link', 'See you at 18:30. Bring water', []],
  [
    'a URL at the end of a sentence',
    'Map: https://zorvi.example/e/1?a=b.',
    ['https://zorvi.example/e/1?a=b'],
  ],
  ['a host name only', 'see example.com, ok?', ['http://example.com']],
  ['an e-mail address', 'ask mia@example.com', ['mailto:mia@example.com']],
  [
    'a URL between Japanese text',
    '詳細はhttps://zorvi.example/e/1をご覧ください。',
    ['https://zorvi.example/e/1'],
  ],
  [
    'Japanese within URLs',
    'https://zorvi.example/place/東京駅/@35.6?q=東京 https://zorvi.example/イベント',
    ['https://zorvi.example/place/東京駅/@35.6?q=東京', 'https://zorvi.example/イベント'],
  ],
  [
    'Japanese in every part of a URL',
    '→https://zorvi.example/お知らせ/?出口=南#集合場所',
    ['https://zorvi.example/お知らせ/?出口=南#集合場所'],
  ],
  [
    'files with Japanese names',
    '資料（https://a.jp/2027年度_会報.pdf）とhttps://a.jp/佐々木/申込書-1.DOCXをご覧ください。きまり.pdf',
    ['https://a.jp/2027年度_会報.pdf', 'https://a.jp/佐々木/申込書-1.DOCX'],
  ],
  [
    'a sentence about a file after a URL',
    'https://a.jp/listから申込書.pdfを、https://a.jp/から会報.pdfを、https://b.jpの会報.pdfを',
    ['https://a.jp/list', 'https://a.jp/', 'https://b.jp'],
  ],
  ['emoji and arrows', '📍a.com🙏 1️⃣b.com→c.com', ['http://a.com', 'http://b.com', 'http://c.com']],
  ['Japanese brackets', '地図（example.com）', ['http://example.com']],
])('%s', (_, text, links) => {
  const pieces = splitLinks(text)
  expect(pieces.flatMap(({link}) => link ?? [])).toEqual(links)
  expect(pieces.map(piece => piece.text).join('')).toBe(text)
})

it('links a beginning of a text only to addresses that the whole text has there', () => {
  const links = splitLinks('See a.com and b.co', 'See a.com and b.companies, or c.com')
  expect(links.flatMap(({link}) => link ?? [])).toEqual(['http://a.com'])
})
