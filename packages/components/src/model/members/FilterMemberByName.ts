import {NormalizeForSearch, toWordStart} from '@/translations/textHelpers'

/** One word finds people by any of their names, several find them by how the whole name begins. */
export const FilterMemberByName = (fullName: string, query: string) => {
  const name = NormalizeForSearch(fullName)
  const wanted = NormalizeForSearch(query)
  return wanted.includes(' ') ? name.startsWith(wanted) : ` ${name}`.includes(toWordStart(wanted))
}
