import {
  applySymbolSkinTone,
  resolveSymbolTone,
  resolveTonelessSymbol,
  ToneWhitelist,
} from './skinTones'

it.each([
  ['thumbs up', '👍', '👍🏾'],
  ['a victory hand, losing its emoji style', '✌️', '✌🏾'],
  ['both persons of a couple', '👩‍❤️‍👨', '👩🏾‍❤‍👨🏾'],
  ['no heart', '❤️', '❤️'],
  ['no people holding hands', '🧑‍🤝‍🧑', '🧑‍🤝‍🧑'],
])('a tone colours %s', (_, symbol, toned) =>
  expect(applySymbolSkinTone({symbol, tone: 'brown'})).toBe(toned),
)

it('finds the tone of a symbol and takes it off', () => {
  expect(resolveSymbolTone('👍🏾')).toBe('brown')
  expect(resolveTonelessSymbol('👍🏾')).toBe('👍')
  expect(resolveSymbolTone('🔥')).toBe('none')
})

it('knows every emoji of the standard that comes in one skin tone for all its persons', () => {
  expect(ToneWhitelist.size).toBe(323)
  const standard = new RegExp('^\\p{RGI_Emoji}$', 'v')
  expect([...ToneWhitelist].filter(symbol => !standard.test(symbol))).toEqual([])
})
