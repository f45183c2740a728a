import {CountryList} from './countryTable'
import {resolveDefaultCountry} from './defaultCountry'
import {normalizePhoneNumber} from './normalizePhoneNumber'
import {
  fieldMaskFor,
  internationalNumber,
  readForeignNumber,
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

/** Returns the number that is sent to the back end after entering the text in the phone number field. */
const readField = (text: string, selectedCountry: string) => {
  const {countryCode, nationalNumber} = readForeignNumber(text, selectedCountry) ?? {
    countryCode: selectedCountry,
    nationalNumber: withoutCallingCode(text, selectedCountry),
  }
  const slots = fieldMaskFor(countryCode).filter(sign => sign instanceof RegExp).length
  return normalizePhoneNumber(internationalNumber(countryCode, nationalNumber.slice(0, slots)))
}

it.each([
  ['AU', '0412 345 678', '+61 412 345 678'],
  ['BR', '(011) 96123-4567', '+55 11 96123-4567'],
  ['BS', '(242) 359-1234', '+1 242-359-1234'],
  ['CN', '131 2345 6789', '+86 131 2345 6789'],
  ['DE', '01512 3456789', '+49 1512 3456789'],
  ['ES', '612 34 56 78', '+34 612 34 56 78'],
  ['FR', '06 12 34 56 78', '+33 6 12 34 56 78'],
  ['GB', '07400 123456', '+44 7400 123456'],
  ['HU', '06 20 123 4567', '+36 20 123 4567'],
  ['IE', '085 012 3456', '+353 85 012 3456'],
  ['IT', '06 698 12345', '+39 06 698 12345'],
  ['JM', '1 (876) 210-1234', '+1 876-210-1234'],
  ['JP', '090-1234-5678', '+81 90-1234-5678'],
  ['LT', '8 612 34567', '+370 612 34567'],
  ['MX', '222 123 4567', '+52 222 123 4567'],
  ['NL', '06 12345678', '+31 6 12345678'],
  ['SG', '8123 4567', '+65 8123 4567'],
  ['US', '1 (201) 555-0123', '+1 201-555-0123'],
])('in %s, reads %s as %s', (countryCode, national, international) => {
  const [callingCode = ''] = international.split(' ')
  const writtenForms = [
    national,
    international,
    `${callingCode} ${national}`,
    international.replace(callingCode, `(${callingCode})`),
    international.replace('+', '00'),
    // iOS copies numbers from Contacts with invisible characters.
    `\u202d${international}\u202c`,
  ]
  expect(writtenForms.map(text => [text, readField(text, countryCode)])).toEqual(
    writtenForms.map(text => [text, international.replace(/[^+\d]/g, '')]),
  )
})

it.each([
  ['BR', '0 15 11 96123-4567', '+5511961234567'],
  ['BR', '55 11 96123-4567', '+5511961234567'],
  ['MX', '+52 1 222 123 4567', '+522221234567'],
  ['US', '0011 61 412 345 678', '+61412345678'],
])('in %s, reads %s, as older address books have it', (countryCode, text, number) =>
  expect(readField(text, countryCode)).toBe(number),
)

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
