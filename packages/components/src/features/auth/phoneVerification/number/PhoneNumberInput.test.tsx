import {fireEvent, render, renderHook, screen} from '@testing-library/react-native'
import {useState} from 'react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {CountryDetailsByCode} from '@/model/auth/phoneVerification/number/countryTable'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {PhoneNumberInput} from './PhoneNumberInput'
import {useCountryMenuItems} from './useCountryMenuItems'

afterEach(() => TranslationEngine.changeLanguage('en'))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

const open = async (firstCountry: string) => {
  const onChangeText = jest.fn()
  function Form() {
    const [country, setCountry] = useState(firstCountry)
    const [digits, setDigits] = useState('')
    return (
      <PhoneNumberInput
        onChangeText={(formatted, bare, obfuscated) => {
          onChangeText(formatted, bare, obfuscated)
          setDigits(bare)
        }}
        selectedCountry={country}
        setSelectedCountry={setCountry}
        testID="number"
        value={digits}
      />
    )
  }
  await render(
    <SafeAreaProvider initialMetrics={metrics}>
      <Form />
    </SafeAreaProvider>,
  )
  return onChangeText
}

it.each([
  ['US', '2025550101', '(202) 555-0101', '2025550101'],
  ['US', '+1 202 555 0101', '(202) 555-0101', '2025550101'],
  ['US', '20255501019', '(202) 555-0101', '2025550101'],
  ['GB', '07911123456', '079 1112 3456', '07911123456'],
  ['JP', '+81 90-1234-5678', '9012345678', '9012345678'],
  ['_OTHER_', '+999 123', '999123', '999123'],
  ['US', '+44 20 7946 0018', '207 9460 018', '2079460018', 'GB'],
  ['US', '＋４９ 151 2345 6789', '15123456789', '15123456789', 'DE'],
  ['US', '+31 (0)6 12345678', '61 2345678', '612345678', 'NL'],
  ['GB', '+1 (202) 555-0101', '(202) 555-0101', '2025550101', 'US'],
  ['JP', '+1 242 555 0101', '5550101', '5550101', 'BS'],
  ['US', '+850 2 381 4321', '85023814321', '85023814321', '_OTHER_'],
  ['_OTHER_', '+44 20 7946 0018', '207 9460 018', '2079460018', 'GB'],
])('in %s, %s shows as %s', async (country, entered, formatted, digits, chosen = country) => {
  const onChangeText = await open(country)
  await fireEvent.changeText(screen.getByTestId('number'), entered)
  expect(onChangeText).toHaveBeenLastCalledWith(formatted, digits, formatted)
  expect(screen.getByTestId('number').props.value).toBe(formatted)
  expect(
    screen.getByText(`+${CountryDetailsByCode[chosen]?.countryCallingCode ?? ''}`),
  ).toBeTruthy()
})

it.each([
  ['US', '+31612345678', '61 2345678', 'NL'],
  ['US', '+353850123456', '850 123 456', 'IE'],
  ['ES', '00447400123456', '740 0123 456', 'GB'],
  ['NL', '0031612345678', '61 2345678', 'NL'],
  ['NL', '0612345678', '61 2345678', 'NL'],
  ['_OTHER_', '+8613800138000', '13800138000', 'CN'],
])('in %s, typing %s selects the country', async (country, typed, formatted, chosen) => {
  await open(country)
  const field = () => screen.getByTestId('number')
  for (const sign of typed) await fireEvent.changeText(field(), field().props.value + sign)
  expect(field().props.value).toBe(formatted)
  expect(screen.getByText(`+${CountryDetailsByCode[chosen]?.countryCallingCode}`)).toBeTruthy()
})

it.each([
  ['en', ['US', 'CA', 'AL']],
  ['ja', ['US', 'CA', 'IS']],
])('in %s, the country list starts with %j', async (language, expected) => {
  await TranslationEngine.changeLanguage(language)
  const {result} = await renderHook(() => useCountryMenuItems(jest.fn()))
  expect(result.current.slice(0, 3).map(({key}) => key)).toEqual(
    expected.map(code => `country-${code}`),
  )
})
