import type {TextKey, TextValues} from './textKeys'
import {TranslationEngine} from './TranslationEngine'

/** For code outside components; components use `useTranslation`. */
export const t = (key: TextKey, values?: TextValues): string =>
  TranslationEngine.t(key, {count: values?.count, replace: values})
