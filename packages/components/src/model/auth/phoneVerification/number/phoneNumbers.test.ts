import {CountryList} from './countryTable'
import {resolveDefaultCountry} from './defaultCountry'
import {normalizePhoneNumber} from './normalizePhoneNumber'
import {
  fieldMaskFor,
  internationalNumber,
  splitPhoneNumber,
  withoutCallingCode,
} from './phoneNumbers'

it('removes the calling code from international numbers of every country', () => {
  expect(CountryList).toHaveLength(149)
  for (const {countryCode} of CountryList) {
    const slots = fieldMaskFor(countryCode).filter(sign => sign instanceof RegExp).length
    const national = '2345678901234'.slice(0, Math.min(slots, 9))
    const international = internationalNumber(countryCode, national)
    expect(normalizePhoneNumber(international)).toMatch(/^\+[1-9]\d{9,14}$/)
    expect([countryCode, withoutCallingCode(international, countryCode)]).toEqual([
      countryCode,
      national,
    ])
  }
})

it.each([
  ['US', '+1 (202) 555-0101', '2025550101'],
  ['JP', '＋８１ 90-1234-5678', '9012345678'],
  ['BS', '+1 242 555 0101', '5550101'],
  ['FR', '+44 20 7946 0000', '442079460000'],
  ['CA', '1 416 555 0101', '14165550101'],
])('for country %s, reads %s as %s', (countryCode, text, digits) => {
  expect(withoutCallingCode(text, countryCode)).toBe(digits)
})

it.each([
  ['+14165550101', 'CA', '4165550101'],
  ['+819012345678', 'JP', '9012345678'],
  ['+590690001234', 'BL', '690001234'],
  ['+79123456789', 'US', '79123456789'],
  ['', 'US', ''],
])('splits %s', (stored, country, nationalNumber) => {
  expect(splitPhoneNumber(stored)).toEqual({country, nationalNumber})
})

it.each([
  ['ja-JP', 'JP'],
  ['en', 'US'],
  ['pt-BR', 'BR'],
  ['en-XX', 'US'],
  ['zh-Hant-TW', '_OTHER_'],
  ['en-constructor', 'US'],
])('for language %s, the default country is %s', (languageTag, country) => {
  expect(resolveDefaultCountry(languageTag).country).toBe(country)
})
