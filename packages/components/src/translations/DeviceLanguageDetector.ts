import type {LanguageDetectorAsyncModule} from 'i18next'
import {getDeviceLanguages} from './deviceLanguages'

const readLanguage = () => {
  try {
    return getDeviceLanguages()[0] || 'en-US'
  } catch {
    return 'en-US'
  }
}

/** Uses the device's language at each start; nothing is stored. */
export const DeviceLanguageDetector: LanguageDetectorAsyncModule = {
  async: true,
  cacheUserLanguage: () => {},
  callbackApi: true,
  detect: deliver => deliver(readLanguage()),
  init: () => {},
  type: 'languageDetector',
}
