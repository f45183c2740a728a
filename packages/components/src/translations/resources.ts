import english from './english.json'

type Texts = Record<string, Record<string, string | Record<string, string>>>

/**
 * The app's texts by language. The Japanese texts are loaded only when i18next first reads them.
 */
export const resources = {
  en: english,
  get ja(): Texts {
    return require('./japanese.json')
  },
}
