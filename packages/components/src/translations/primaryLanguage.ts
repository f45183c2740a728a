import {TranslationEngine} from './TranslationEngine'

/** The app's language without its region, as in "ja". */
export const primaryLanguage = () => TranslationEngine.language?.split('-')[0] ?? 'en'
