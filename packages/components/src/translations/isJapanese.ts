import {TranslationEngine} from './TranslationEngine'

/** For what the catalogue can't tell: how dates are written, what a name begins with. */
export const isJapanese = () => TranslationEngine.language?.startsWith('ja') ?? false
