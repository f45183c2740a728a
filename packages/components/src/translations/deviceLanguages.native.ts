import {getLocales} from 'expo-localization'

/** The user's preferred languages as BCP 47 tags, most preferred first. */
export const getDeviceLanguages = (): readonly string[] =>
  getLocales().map(locale => locale.languageTag)
