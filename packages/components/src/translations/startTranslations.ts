import {initReactI18next} from 'react-i18next'
import {Addresses} from '@/config/settings'
import {DeviceLanguageDetector} from './DeviceLanguageDetector'
import {installPluralRules} from './pluralRules'
import {resources} from './resources'
import {TranslationEngine} from './TranslationEngine'

/** Texts can be used as soon as this returns: they are in memory, and the detector answers at once. */
export const startTranslations = () => {
  installPluralRules()
  const engine = TranslationEngine
  void engine
    .use(DeviceLanguageDetector)
    .use(initReactI18next)
    .init({
      fallbackLng: 'en',
      initAsync: false,
      interpolation: {
        defaultVariables: {
          exampleEmail: Addresses.exampleEmail,
          exampleLink: Addresses.exampleLink,
          supportEmail: Addresses.support,
        },
        escapeValue: false,
      },
      react: {useSuspense: false},
      resources,
    })
}
