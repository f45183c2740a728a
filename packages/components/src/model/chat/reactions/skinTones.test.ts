import {
  applySymbolSkinTone,
  resolveSymbolTone,
  resolveTonelessSymbol,
  ToneWhitelist,
} from './skinTones'

it.each([
  ['thumbs up', '👍', '👍🏾'],
  ['a victory hand, without its emoji variation selector', '✌️', '✌🏾'],
  ['both people of a couple', '👩‍❤️‍👨', '👩🏾‍❤‍👨🏾'],
  ['no heart', '❤️', '❤️'],
  ['no people holding hands', '🧑‍🤝‍🧑', '🧑‍🤝‍🧑'],
])('applies a tone to %s', (_, symbol, toned) =>
  expect(applySymbolSkinTone({symbol, tone: 'brown'})).toBe(toned),
)

it('finds and removes the tone of a symbol', () => {
  expect(resolveSymbolTone('👍🏾')).toBe('brown')
  expect(resolveTonelessSymbol('👍🏾')).toBe('👍')
  expect(resolveSymbolTone('🔥')).toBe('none')
})

it('lists only standard emoji that support a skin tone', () => {
  expect(ToneWhitelist.size).toBe(323)
  const standard = new RegExp('^\\p{RGI_Emoji}$', 'v')
  expect([...ToneWhitelist].filter(symbol => !standard.test(symbol))).toEqual([])
})
