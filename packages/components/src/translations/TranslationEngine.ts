import {createInstance} from 'i18next'

/** The app's i18next instance. Has no texts before `startTranslations` is called. */
export const TranslationEngine = createInstance()
