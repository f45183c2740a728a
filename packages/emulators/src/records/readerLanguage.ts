import type {Database} from '../database/Database.ts'
import type {Exchange} from '../http.ts'

/** A text for users, in both languages. */
export type BilingualText = readonly [english: string, japanese: string]

const pathOf = (userId: string) => `languages/${userId}`

/**
 * The app sends its language with every call, so the most recently used device decides. Once a language is
 * known, requests for data don't count: an open page also sends them while nobody uses it.
 */
export function recordLanguage(
  database: Database,
  userId: string,
  locale: string,
  {isFetching = false} = {},
) {
  const [language = ''] = locale.split('-')
  const path = pathOf(userId)
  const known = database.read(path)
  if (language && language !== known && !(known && isFetching)) database.write({[path]: language})
}

export const readsJapanese = (database: Database, userId: string) =>
  database.read(pathOf(userId)) === 'ja'

/** Text written by users is a plain string, and the same in all languages. */
export const inLanguage = (text: BilingualText | string, isJapanese: boolean) =>
  typeof text === 'string' ? text : text[isJapanese ? 1 : 0]

/** For public pages, where only the browser's Accept-Language header is known. */
export const inDeviceLanguage = ({request}: Exchange, text: BilingualText) =>
  inLanguage(text, request.headers['accept-language']?.startsWith('ja') ?? false)
