import {isSupportedCountry} from './countryTable'
import {otherCountry} from './phoneNumbers'

const countryByLanguage: Partial<Record<string, string>> = {
  de: 'DE',
  en: 'US',
  es: 'ES',
  fr: 'FR',
  it: 'IT',
  ja: 'JP',
}

/** Guesses the country of the user's phone number from their language. */
export const resolveDefaultCountry = (languageTag: string) => {
  const [language = '', region = ''] = languageTag.split('-')
  const fallback = countryByLanguage[language] ?? otherCountry
  const isKnownRegion = isSupportedCountry(region)
  return {country: isKnownRegion ? region : fallback, isKnownRegion, language, region}
}
