import {TranslationEngine} from './TranslationEngine'

/** For differences that translations can't express, such as date formats. */
export const isJapanese = () => TranslationEngine.language?.startsWith('ja') ?? false
