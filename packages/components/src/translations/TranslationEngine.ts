import {createInstance} from 'i18next'

/** The process's one engine. It holds texts once `startTranslations` has run. */
export const TranslationEngine = createInstance()
