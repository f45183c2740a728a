import type {Database} from '../database/Database.ts'
import type {Exchange} from '../http.ts'

/** What people are told: in English, and the same in Japanese. */
export type BilingualText = readonly [english: string, japanese: string]

const pathOf = (userId: string) => `languages/${userId}`

/** The app names its language with every call; the device that was used last decides. */
export function recordLanguage(database: Database, userId: string, locale: string) {
  const [language = ''] = locale.split('-')
  const path = pathOf(userId)
  if (language && database.read(path) !== language) database.write({[path]: language})
}

export const readsJapanese = (database: Database, userId: string) =>
  database.read(pathOf(userId)) === 'ja'

/** What somebody wrote themselves is no pair, and the same for all. */
export const inLanguage = (text: BilingualText | string, isJapanese: boolean) =>
  typeof text === 'string' ? text : text[isJapanese ? 1 : 0]

/** For pages that anybody may open: only the device tells what its reader reads. */
export const inDeviceLanguage = ({request}: Exchange, told: BilingualText) =>
  inLanguage(told, request.headers['accept-language']?.startsWith('ja') ?? false)
