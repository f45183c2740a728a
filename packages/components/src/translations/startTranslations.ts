import {initReactI18next} from 'react-i18next'
import {Addresses} from '@/config/settings'
import {DeviceLanguageDetector} from './DeviceLanguageDetector'
import {installPluralRules} from './pluralRules'
import {resources} from './resources'
import {isolateRightToLeft} from './rightToLeft'
import {TranslationEngine} from './TranslationEngine'

/**
 * Texts are available as soon as this returns, because the resources are bundled and the language
 * detector is synchronous.
 */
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
        escape: isolateRightToLeft,
      },
      react: {useSuspense: false},
      resources,
    })
}
