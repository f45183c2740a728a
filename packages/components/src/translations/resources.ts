import english from './english.json'

type Texts = Record<string, Record<string, string | Record<string, string>>>

/** Every text of the app by language. Japanese loads when the engine first looks a text up in it. */
export const resources = {
  en: english,
  get ja(): Texts {
    return require('./japanese.json')
  },
}
